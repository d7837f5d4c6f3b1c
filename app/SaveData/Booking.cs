using RankProgress = Vemlo.TrainingProgramResultModel.RankProgress;
using TrainingRecord = Vemlo.TrainingProgramResultModel.TrainingRecord;

namespace Vemlo;

/// <summary>What a training adds to the player's record: the only place that gives experience, coins and the stamp of the day.</summary>
/// <remarks>Nothing here saves.</remarks>
public static class Booking
{
    /// <summary>Counts what was done in the menu's current program, and rewards it.</summary>
    /// <param name="layout">How the program was played.</param>
    public static void BookProgram(GameData data, ProgramLayout layout)
    {
        var menu = data.TrainingMenu!;
        var program = menu.CurrentProgram;
        TrainingRecord[] records = layout.IsStretch
            ? [RecordOf(program, 0, 1, layout.StretchDuration)]
            : [.. program.TrainingModels.Select((_, slot) => RecordOf(program, slot, layout))];
        foreach (var record in records) ProgressUserTrainingData(data.TrainingData, record);
        Count(data.TrainingData.InstructorTrainingCount, (int)program.CharacterId, 1);
        Count(data.TrainingData.MusicTrainingCount, program.MusicId, 1);
        program.SaveResult(new(menu.CurrentProgramNum, menu.Programs.Count)
        {
            TrainingRecords = records,
            GetMuscleCoinValue = PayCoins(data),
            RankProgresses = GainExperience(data),
        });
    }

    /// <summary>Stamps the menu's day, unless it has its stamp.</summary>
    /// <returns>Whether the record has changed.</returns>
    public static bool CloseDay(TrainingMenu menu)
    {
        if (menu.DateKey == GameDataUtil.GetLastTrainingDateKey()) return false;
        GameDataUtil.AddStampedDateTime(menu.IsTodayMenu ? WallClock.Now : GameDataUtil.GetDateTimeFromDateKey(menu.DateKey));
        GameDataUtil.OutputLog();
        return true;
    }

    static void ProgressUserTrainingData(TrainingData counts, TrainingRecord record)
    {
        counts.TrainingTime += record.TrainingSeconds;
        Count(counts.TrainingAnimationCount, record.TrainingAnimationId, record.TrainingProgressCount);
        foreach (var part in record.BodyParts) Count(counts.BodyPartsTrainingCount, (int)part, 1);
    }

    /// <returns>What the purse had room for.</returns>
    static int PayCoins(GameData data)
    {
        int before = data.MuscleCoin;
        data.MuscleCoin = Math.Min(before + GameConsts.MuscleCoinPerProgram, GameConsts.MaxMuscleCoin);
        return data.MuscleCoin - before;
    }

    /// <returns>What the rank's bar shows one after the other.</returns>
    static RankProgress[] GainExperience(GameData data)
    {
        var before = new MuscleRankModel(data);
        if (before.IsMaxRank) return [MaxRankRankProgress(before)];
        data.MuscleExp += GameConsts.MuscleExpPerProgram;
        var after = new MuscleRankModel(data);
        int start = before.MuscleExp - before.PrevRankTotalExp, required = before.NextRankTotalExp - before.PrevRankTotalExp;
        if (after.MuscleRankId == before.MuscleRankId) return [Progress(before, start, after.MuscleExp - after.PrevRankTotalExp, required)];
        return
        [
            Progress(before, start, required, required),
            after.IsMaxRank ? MaxRankRankProgress(after)
                : Progress(after, 0, after.MuscleExp - after.PrevRankTotalExp, after.NextRankTotalExp - after.PrevRankTotalExp),
        ];
    }

    /// <summary>A full bar that asks for nothing more.</summary>
    static RankProgress MaxRankRankProgress(MuscleRankModel rank)
    {
        int full = rank.NextRankTotalExp - rank.PrevRankTotalExp;
        return Progress(rank, full, full, 0);
    }

    static RankProgress Progress(MuscleRankModel rank, int before, int after, int required) =>
        new() { Rank = rank.MuscleRankId, BeforeValue = before, AfterValue = after, RequiredValueForRankUp = required };

    static TrainingRecord RecordOf(TrainingProgram program, int slot, ProgramLayout layout)
    {
        var exercise = program.TrainingModels[slot].TrainingAnimation;
        int seconds = (int)(layout.TrainingFinishSeconds[slot] - layout.TrainingStartSeconds[slot]);
        return RecordOf(program, slot, exercise.TrainingRecordType switch
        {
            // What the instructor only shows doesn't count.
            TrainingRecordType.Count => exercise.RecordCountPerLoop
                * layout.ActualKeySeconds.Count(clip => clip.AnimationIndex == slot && clip.RawBeganIndex >= layout.Demos[slot].EndedIndex),
            TrainingRecordType.Time => seconds,
            _ => 0,
        }, seconds);
    }

    static TrainingRecord RecordOf(TrainingProgram program, int slot, int progress, float seconds) => new()
    {
        TrainingAnimationId = program.TrainingModels[slot].TrainingAnimation.Id,
        CharacterId = program.CharacterId,
        MusicId = program.MusicId,
        TrainingProgressCount = progress,
        BodyParts = [.. program.TrainingModels[slot].GetBodyParts()],
        TrainingSeconds = seconds,
    };

    /// <summary>Something that came to the game later has no entry yet.</summary>
    static void Count<TId>(Dictionary<TId, int> counts, TId id, int more) where TId : notnull =>
        counts[id] = counts.GetValueOrDefault(id) + more;
}
