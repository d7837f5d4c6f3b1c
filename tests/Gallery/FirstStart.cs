using static Gallery.HurriedGame;

namespace Gallery;

/// <summary>
/// The first minute of a new player whose connection fails and who doesn't want to download anything, at first. When all is here, he looks at the
/// question whether it should be deleted.
/// </summary>
static class FirstStart
{
    const string Again = "タップしてもう一度";

    public static void Play(string pictures)
    {
        var game = new HurriedGame(pictures);
        game.TapUntil(() => Shows(Again), "閉じる");
        game.Keep("failed");
        game.TapUntil(() => Shows("いいえ"), "閉じる", Again);
        game.TapUntil(() => Shows(Again), "いいえ");
        game.TapUntil(() => Shows("はい"), Again);
        game.TapUntil(() => !Shows("はい"), "はい");
        // One more tap might already be the one that starts.
        game.WaitFor(() => Shows("タップしてスタート"));
        game.TapUntil(() => Shows("閉じる"), "キャッシュ削除");
        game.Keep("question");
        game.TapUntil(() => !Shows("閉じる"), "閉じる");
        game.TapUntil(Stands<TalkPlayView>, "はい", "閉じる", Again);
        game.Keep("opening talk");
    }
}
