/*
 * Fills the statistics page with the player's name, companion and counted totals. Both the first
 * fill and a settings change go through Refresh, which empties the list and rebuilds it from the
 * current GameData. Rows yields the label and value pairs lazily in display order, and the view
 * adds one row for each. An empty label marks a detail under the heading above; its text is a
 * name, a full-width space and a number, and the row view splits it at the last such space.
 */
using System.Globalization;

namespace Vemlo;

/// <summary>Everything that the game has counted since the player's first day.</summary>
public sealed class RecordStatusPresenter : RecordNavigatedPresenter<RecordStatusView>
{
    protected override Task FillAsync()
    {
        Refresh();
        return Task.CompletedTask;
    }

    protected override void OnSettingsChanged() => Refresh();

    /// <summary>
    /// Clears before adding, since AddRow only appends and a second call would otherwise double the
    /// list.
    /// </summary>
    void Refresh()
    {
        var data = GameData.Instance;
        View.SetUserName(data.Name);
        // Without a companion the picture and colour are left as they are.
        if (data.CurrentCharacter is { } companion) View.SetCompanion(companion);
        View.ClearRows();
        foreach (var (label, value) in Rows()) View.AddRow(label, value);
    }

    public static string TrainingCountUnit(TrainingRecordType recordType) => recordType == TrainingRecordType.Time ? "秒" : "回";

    /// <summary>Labels and values. Those that belong to a heading above have no label of their own.</summary>
    public static IEnumerable<(string Label, string Value)> Rows()
    {
        var data = GameData.Instance;
        var (counts, database) = (data.TrainingData, MasterManager.Instance.Database);
        StampCardData[] full = [.. data.StampCardDatas.Where(card => card.IsCompleted)];
        // Counted in seconds and rounded to whole milliseconds: 90061.5 becomes 25 hours, 1 minute
        // and a rest that isn't shown.
        var time = TimeSpan.FromMilliseconds(Math.Round(counts.TrainingTime * 1000));

        yield return ("筋肉ランク", Text($"{new MuscleRankModel(data).MuscleRankId}"));
        // TotalHours, not Hours, so that 25 hours read as 25 and not as 1 after a full day.
        yield return ("総運動時間", Text($"{(int)time.TotalHours}時間{time.Minutes}分"));
        yield return ("運動日数", Text($"{GameDataUtil.GetAllStampCount()}日 (現在{GameDataUtil.GetAllTrainingContinuedCount()}日連続)"));
        yield return ("スタンプカード枚数", Text($"{full.Length}枚"));
        // Trainers without a full card are listed too, with 0.
        foreach (var trainer in database.TrainerTable.All)
            yield return ("", Text($"{NameOf(trainer.CharacterId)}　{full.Count(card => card.TrainerId == trainer.Id)}枚"));
        yield return ("シェア回数", Text($"{data.ShareCount}回"));
        yield return ("各メニューを行った回数", "");
        foreach (var exercise in database.TrainingAnimationTable.All)
        {
            // An exercise that came to the game later was never counted.
            int count = counts.TrainingAnimationCount.GetValueOrDefault(exercise.Id);
            yield return ("", Text($"{exercise.Name}　{count}{TrainingCountUnit(exercise.TrainingRecordType)}"));
        }
        yield return ("インストラクター別曲数", "");
        // Whoever has left the game has no name any more.
        foreach (var (id, count) in counts.InstructorTrainingCount.Where(entry => database.CharacterTable.TryFindById(entry.Key, out _))
            .OrderByDescending(entry => entry.Value)
            .ThenBy(entry => database.CharacterTable.FindById(entry.Key).OrderNum))
            yield return ("", Text($"{NameOf(id)}　{count}曲"));

        // FindById is used without a check, so the instructor rows filter out unknown ids before
        // they get here.
        string NameOf(long character) => database.CharacterTable.FindById((int)character).Name ?? "";
        static string Text(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);
    }
}
