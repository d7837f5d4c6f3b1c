/*
 * Builds a database of filler rows in memory and makes it the game's content. Facts fills the
 * tables through Rows, whose numbers begin at 1, while Instructor spreads rows over ten character
 * ids. Ship packs those bytes with a beat list for each song in them, replaces the resources with
 * the pack and only then initializes the MasterManager.
 */
using Vemlo;

namespace Bench.App;

/// <summary>A game with as many rows as the real one, though they say nothing.</summary>
static class FullGame
{
    /// <summary>
    /// Some numbers must agree with code elsewhere. Songs 1 to 20 keep their row number, but rows
    /// 21 and 22 become 1001 and 1002. Row 38 is the last TrainingAnimation and the only one with 3
    /// as its second value; the beats in Ship name it as their stretch.
    /// </summary>
    public static byte[] Facts() => new DatabaseBuilder()
        .Append(Rows(84, i => new Award(i, $"賞{i}", $"賞\\n{i}", $"トレーニングした日が{i}日になる", 1, 1, null, i, i)))
        .Append(Rows(10, i => new Character(
            Instructor(i), $"名前{i}", $"なまえ{i}", "音声合成", "となりで走り、となりで実況する。", 250, $"cast/{i}", "Name", i)))
        .Append(Rows(156, i => new HomeTalk(
            i, Instructor(i), i % 10, 10, false, "名前", $"{i}日目です！　計算も好調！", "wave", $"v_{i}_{i:x8}")))
        .Append(Rows(999, i => new MuscleRank(i, i * 200)))
        .Append(Rows(22, i => new Music(i < 21 ? i : 980 + i, $"曲{i}", "名前", false, false, 100, i, i >= 21, 150)))
        .Append(Rows(40, i => new Talk(i, i % 5, Instructor(i), "HomePresenter")))
        .Append(Rows(62, i => new TalkAnimation(i, $"動き{i}", $"motion_{i}", true, "", $"motions/{i}")))
        .Append(Rows(700, i => new TalkParagraph(
            i, i / 18, Speaker: "名前", Message: $"質問その{i}。今、どれくらい動きたい？", Motion: "wave", AudioPath: $"v_{i}_{i:x8}")))
        .Append(Rows(4, i => new Trainer(i, Instructor(i), i, "静かにしたい日は、小声で実況。", "wave", $"v_{i}", "start")))
        .Append(Rows(38, i => new TrainingAnimation(
            i, i == 38 ? 3 : i % 4 == 0 ? 2 : 1, "", $"motions/{i}", 0, 4, 4, $"運動{i}", "足は肩幅にひらく", true, true, true, 1,
            i % 5 == 0, i % 5 == 1, i % 5 == 2, i % 5 == 3, i % 5 == 4 || i % 3 == 0, false, false, 3, TrainingRecordType.Count, 1)))
        .Append(Rows(1974, i => new Voice(i, Instructor(i), 5, i / 10, i % 3, $"v_{i}_{i:x8}", "wave")))
        .Build();

    /// <summary>Ships the facts and the beats of all songs.</summary>
    public static void Ship()
    {
        var pack = new AssetPack();
        byte[] facts = Facts();
        pack.Add(MasterManager.ResourcesPath, AssetType.Bytes, facts);
        // 300 keys half a second apart, from 0 to 149.5. The invariant culture keeps the decimal
        // point in any system language.
        string keys = string.Join(' ', Enumerable.Range(0, 300).Select(i => FormattableString.Invariant($"{i * .5}")));
        foreach (var music in new MemoryDatabase(facts).MusicTable.All)
        {
            string beats = $"""<BeatKeyAsset KeySeconds="{keys}" DemoEndIndexes="12 90 170 240" StretchTrainingAnimationId="38"/>""";
            pack.AddMarkup(BeatKeyAsset.ResourcesPath(music.Id), beats);
        }
        Resources.Replace(pack);
        MasterManager.Instance.Initialize();
    }

    /// <summary>
    /// Row 1 gets 51 and row 10 gets 15. The ten ids differ, so ten characters in a row never share
    /// one.
    /// </summary>
    static int Instructor(int i) => new[] { 15, 51, 9, 24, 6, 7, 8, 10, 11, 12 }[i % 10];

    static IEnumerable<T> Rows<T>(int count, Func<int, T> make) => Enumerable.Range(1, count).Select(make);
}
