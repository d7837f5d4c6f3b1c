using static Gallery.HurriedGame;

namespace Gallery;

/// <summary>
/// A day's training as a player sees it who puts the mouse away after the start and takes it again when the day is summed up.
/// </summary>
static class WholeDay
{
    /// <summary>What hands-free mode leads through; what lies above others comes first.</summary>
    static readonly (Func<bool> Stands, string Name)[] Screens =
    [
        (Stands<TrainingAllClearAnimationDialogView>, "all clear"), (Stands<MuscleRankUpAnimationView>, "rank up"),
        (Stands<TrainingResultDialogView>, "step clear"), (Stands<TrainingStartView>, "start"), (Stands<TrainingPlayView>, "program"),
        (Stands<TalkPlayMessageView>, "talk"),
    ];

    /// <param name="pictures">A folder for a picture of every screen.</param>
    public static void Play(string pictures)
    {
        var game = new HurriedGame(pictures);
        game.ComeHome();
        game.TapUntil(() => Shows("トレーニング"), "閉じる", "いいえ");
        game.Keep("home");
        game.WaitFor(() => !Window.KeepsScreenOn);
        GameData.Instance.IsHandsFreeMode = true;
        game.TapUntil(Stands<TalkPlayView>, "トレーニング");
        game.TapUntil(Stands<TrainingPrepareView>);
        game.Keep("menu");
        game.TapUntil(Stands<TrainingAttentionDialogView>, "スタート");
        game.Keep("caution");
        game.TapUntil(Stands<TrainingStartView>, "わかった！");
        PutMouseAway(game);
        // Whoever closes the game now isn't reminded of what he has done today.
        game.WaitFor(() => PushNotificationManager.Instance.Reminders.All(reminder => IsAfterToday(reminder.Time)));
        game.TapUntil(Stands<TrainingAllResultDialogView>);
        game.Keep("summary");
        game.TapUntil(Stands<TrainingScreenShotView>, "シェア");
        game.Keep("picture to share");
        game.WaitFor(() => Shows("つぎへ"));
        // However often he shares it, it is one day.
        game.TapUntil(Stands<TrainingScreenShotView>, "シェア");
        game.WaitFor(() => Shows("つぎへ"));
        game.TapUntil(Stands<TrainingResultStampDialogView>, "つぎへ");
        game.Keep("stamp");
        // A full card leads to the choice of the next companion.
        game.TapUntil(Stands<HomeView>, "閉じる", "今日はちょうどよかった", "ちょうど", "はい", "いっしょに始める！");
        game.TapUntil(() => Shows("ショップ"), "いいえ");
        game.Keep("home again");
        game.WaitFor(() => DALU2.BgmHandlerSwitcher.Instance.CurrentBgmHandler is DALU2.NormalBgmHandler { CurrentBgmName: TrainingRootNavigatedPresenter.DefaultBgmName });
        // Whoever comes from another room isn't asked again.
        game.TapUntil(() => Shows("楽曲"), "ショップ");
        game.Press("Escape");
        game.WaitFor(() => Shows("ショップ"));
        game.Pass(2);
        game.WaitFor(() => Shows("ショップ"));
        // He leaves the game open, and finds the next day's training there.
        var tomorrow = WallClock.Now.AddDays(1);
        WallClock.Set(() => tomorrow);
        game.WaitFor(() => Shows("トレーニング"));
        game.Keep("next morning");
    }

    static bool IsAfterToday(DateTime time) => GameDataUtil.NormalizeDateTime(time) > GameDataUtil.NormalizeDateTime(WallClock.Now);

    /// <summary>Nobody touches anything until the day's last program has been celebrated and its result is talked about.</summary>
    static void PutMouseAway(HurriedGame game)
    {
        string? seen = null;
        for (bool isClear = false; !isClear || seen != "talk"; isClear |= seen == "all clear")
        {
            game.WaitFor(() => Screen() is { } now && now != seen, $"the screen after \"{seen}\"");
            seen = Screen();
            game.Keep(seen!);
        }

        static string? Screen() => Screens.FirstOrDefault(screen => screen.Stands()).Name;
    }
}
