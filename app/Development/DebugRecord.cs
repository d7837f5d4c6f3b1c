/*
 * Rows that alter the saved game for trying things out. Most go through Change, which marks the
 * record as touched, applies the alteration to GameData, saves it and answers with a summary. The
 * chart and CheckAwards bypass Change and so call RecordAside.Touch themselves. The mark keeps
 * RecordAside.Keep from overwriting the copy that was set aside, until PutBack restores that copy
 * and removes the mark.
 */
namespace Vemlo;

/// <summary>Brings the player's record into any state. His own was set aside when the scene opened.</summary>
public static class DebugRecord
{
    /// <summary>
    /// The upper limits that Within enforces. 100,000 hours are stored as 360,000,000 seconds.
    /// </summary>
    const int MostDays = 3650, MostHours = 100_000;

    public static readonly DebugRow[] Rows =
    [
        new("Put the player's own record back", null, _ => RecordAside.PutBack() ? "It is as it was." : "There is none to put back."),
        new("Trained on the last days until today: days, companion", "3 1", typed => AddDays(typed[0], typed[1])),
        new("Let all days be longer ago: days", "1", typed => PushDays(typed[0])),
        new("Let today be a day of the present card: 1 to 10", "9", typed => Change(data => SetDay(data, typed[0]))),
        new("Coins", "1000", typed => Change(data => data.MuscleCoin = typed[0])),
        new("Rank", "10", typed => Change(_ => GameDataUtil.DebugSetMuscleRank(typed[0]))),
        new("Hours of training", "100", typed => Change(data => data.TrainingData.TrainingTime = Within(typed[0], MostHours) * 3600.0)),
        new("Shared results", "10", typed => Change(data => data.ShareCount = typed[0])),
        new("Programs with an instructor (0: with each), how many", "0 10",
            typed => Count(data => data.InstructorTrainingCount, MasterManager.Instance.Database.CharacterTable.All.Select(row => row.Id), typed)),
        new("Programs to a song (0: to each), how many", "0 10",
            typed => Count(data => data.MusicTrainingCount, MasterManager.Instance.Database.MusicTable.All.Select(row => row.Id), typed)),
        new("Exercises for a part of the body (0: for each), how many", "0 10",
            typed => Count(data => data.BodyPartsTrainingCount,
                Enum.GetValues<TrainingProgramBodyParts>().Where(part => part != 0).Select(part => (int)part), typed)),
        new("Let every award be due", null, _ => Change(_ => GameDataUtil.DebugAllAward())),
        new("Awards that are due", null, _ => CheckAwards()),
        new("The chart", null, async _ =>
        {
            // Marked before the dialog opens, since it is handed the live GameData.
            RecordAside.Touch();
            await DialogPresenter.ShowAndDisposeAsync(TrainingMenuDialogPresenter.LoadAsync(GameData.Instance));
            return "";
        }),
        new("Draw menus and count what they hold: how many", "100", typed => MenuTally.Of(Within(typed[0], 1000))),
    ];

    /// <summary>
    /// Touch comes first: if the change throws halfway, the record already counts as altered and
    /// the copy set aside isn't replaced by it. In that case Save isn't reached. GameData.Instance
    /// is fetched at each call because PutBack reloads the data.
    /// </summary>
    static string Change(Action<GameData> change)
    {
        RecordAside.Touch();
        var data = GameData.Instance;
        change(data);
        data.Save();
        return FormattableString.Invariant(
            $"{GameDataUtil.GetAllStampCount()} days, {GameDataUtil.GetAllTrainingContinuedCount()} in a row; {data.MuscleCoin} coins.");
    }

    /// <summary>
    /// A day can only be set on a card, so a record without one first gets a card with companion 1.
    /// </summary>
    static void SetDay(GameData data, int day)
    {
        if (data.StampCardDatas.Count == 0) GameDataUtil.AddStampCard(1);
        GameDataUtil.DebugSetDayCount(day);
    }

    /// <summary>
    /// Both ends are allowed. It returns the number so that it can stand inside an expression;
    /// otherwise its exception's message becomes the answer.
    /// </summary>
    static int Within(int number, int most) =>
        number >= 0 && number <= most ? number : throw new ArgumentOutOfRangeException(nameof(number), $"From 0 to {most}.");

    /// <summary>
    /// The number is checked outside Change, so a refused one leaves the record unmarked.
    /// </summary>
    static string PushDays(int days)
    {
        Within(days, MostDays);
        return Change(data =>
        {
            GameDataUtil.DebugPushDays(days, skipCurrent: false);
            // The menu's date moves by the same number of days as the stamps. Without a menu there
            // is nothing to move.
            data.TrainingMenu?.DebugPushDateKey(days);
        });
    }

    /// <summary>Whatever was stamped before is that much longer ago, so that no day has two stamps.</summary>
    public static string AddDays(int days, int trainer)
    {
        Within(days, MostDays);
        if (!MasterManager.Instance.Database.TrainerTable.All.Any(row => row.Id == trainer))
            throw new KeyNotFoundException($"There is no companion {trainer}.");
        return Change(data =>
        {
            // Makes room for the new stamps. With 3 days, a stamp of today moves to three days
            // ago, and the loop then stamps two days ago, yesterday and today.
            GameDataUtil.DebugPushDays(days, skipCurrent: false);
            if (data.StampCardDatas.Count == 0) GameDataUtil.AddStampCard(trainer);
            // The oldest day comes first, so that stamps are added in order of time. 0 days add
            // none.
            for (int ago = days - 1; ago >= 0; ago--)
            {
                // The last card of the record may have been full before the loop began. The check
                // after the stamp opens the next card as soon as one fills, so the loop also ends
                // with room for another stamp.
                if (data.StampCardDatas[^1].IsCompleted) GameDataUtil.AddStampCard(trainer);
                GameDataUtil.AddStampedDateTime(WallClock.Now.AddDays(-ago));
                if (data.StampCardDatas[^1].IsCompleted) GameDataUtil.AddStampCard(trainer);
            }
        });
    }

    /// <summary>
    /// Sets counters rather than adding to them: "0 10" makes each id's count 10, and "5 10" only
    /// that of id 5. The caller picks the dictionary through counts and the permitted ids through
    /// all.
    /// </summary>
    static string Count<TId>(Func<TrainingData, Dictionary<TId, int>> counts, IEnumerable<TId> all, int[] typed) where TId : struct, IConvertible
    {
        int only = typed[0];
        TId[] chosen = [.. all.Where(id => only == 0 || id.ToInt32(null) == only)];
        // Checked before Change, so an unknown id leaves the record untouched.
        if (chosen.Length == 0) throw new KeyNotFoundException($"There is no {only}.");
        return Change(data =>
        {
            // The indexer also creates the entry for an id that had no count yet.
            foreach (var id in chosen) counts(data.TrainingData)[id] = typed[1];
        });
    }

    /// <summary>They count as earned, but are only kept with the next change: after a restart they can be announced.</summary>
    static string CheckAwards()
    {
        RecordAside.Touch();
        // With isApply the awards found are applied to the model, not merely listed.
        var awards = GameData.Instance.AwardModel.CheckAllNewAchievement(isApply: true);
        return $"以下の{awards.Count}個のアワードバッジを獲得しました。\n{string.Join(",\n", awards.Select(award => $"{award.Id}: {award.Name}"))}";
    }
}
