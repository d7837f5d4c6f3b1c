using DaluFramework;

namespace Vemlo;

/// <summary>What a finished program has brought.</summary>
public sealed class TrainingProgramResultModel
{
    TrainingProgramResultModel() { }

    public TrainingProgramResultModel(int currentProgramNum, int totalProgramCount) =>
        (CurrentProgramNum, TotalProgramCount) = (currentProgramNum, totalProgramCount);

    /// <summary>The coins gained; fewer than usual when the purse was nearly full.</summary>
    [field: Saved] public int GetMuscleCoinValue { get; private set; }
    /// <summary>What the rank's bar shows one after the other.</summary>
    [field: Saved] public RankProgress[] RankProgresses { get; private set; } = [];
    /// <summary>The programs of the whole day.</summary>
    [field: Saved] public int TotalProgramCount { get; private set; }
    /// <summary>Counted from 1.</summary>
    [field: Saved] public int CurrentProgramNum { get; private set; }
    [field: Saved] public TrainingRecord[] TrainingRecords { get; private set; } = [];
    /// <summary>Where the instructor stood in the picture that was taken, from 0 to 1.</summary>
    [field: Saved] public Vector2 ScreenShotCharacterViewportPosition { get; set; }

    /// <summary>Books the program: what was trained, coins and experience. The caller saves.</summary>
    /// <inheritdoc cref="TrainingProgram.SaveResult"/>
    public void Generate(TrainingProgram program, ProgramLayout? layout)
    {
        var data = GameData.Instance;
        TrainingRecords = program.TrainingModels is [{ TrainingAnimation.TrainingType: TrainingType.Stretch } stretch, ..]
            ? [RecordOf(program, stretch, 1, layout?.StretchDuration ?? 0)]
            : [.. program.TrainingModels.Select((model, slot) => layout == null ? RecordOf(program, model, 0, 0) : RecordOf(program, layout, slot))];
        foreach (var record in TrainingRecords) ProgressUserTrainingData(record);

        int coins = data.MuscleCoin;
        data.MuscleCoin = Math.Min(coins + GameConsts.MuscleCoinPerProgram, GameConsts.MaxMuscleCoin);
        GetMuscleCoinValue = data.MuscleCoin - coins;

        Count(data.TrainingData.InstructorTrainingCount, (int)program.CharacterId, 1);
        Count(data.TrainingData.MusicTrainingCount, program.MusicId, 1);
        RankProgresses = GainExperience(data);
    }

    /// <summary>Adds a record to what the player has done since the beginning.</summary>
    public void ProgressUserTrainingData(TrainingRecord record)
    {
        var counts = GameData.Instance.TrainingData;
        counts.TrainingTime += record.TrainingSeconds;
        Count(counts.TrainingAnimationCount, record.TrainingAnimationId, record.TrainingProgressCount);
        foreach (var part in record.BodyParts) Count(counts.BodyPartsTrainingCount, (int)part, 1);
    }

    /// <summary>A full bar that asks for nothing more.</summary>
    public static RankProgress MaxRankRankProgress(MuscleRankModel model)
    {
        int full = model.NextRankTotalExp - model.PrevRankTotalExp;
        return new() { Rank = model.MuscleRankId, BeforeValue = full, AfterValue = full };
    }

    static RankProgress[] GainExperience(GameData data)
    {
        var before = new MuscleRankModel(data);
        if (before.IsMaxRank) return [MaxRankRankProgress(before)];
        data.MuscleExp += GameConsts.MuscleExpPerProgram;
        var after = new MuscleRankModel(data);
        bool isRankUp = after.MuscleRankId > before.MuscleRankId;
        int required = before.NextRankTotalExp - before.PrevRankTotalExp;
        var first = new RankProgress
        {
            Rank = before.MuscleRankId,
            BeforeValue = before.MuscleExp - before.PrevRankTotalExp,
            AfterValue = isRankUp ? required : after.MuscleExp - after.PrevRankTotalExp,
            RequiredValueForRankUp = required,
        };
        if (!isRankUp) return [first];
        if (after.IsMaxRank) return [first, MaxRankRankProgress(after)];
        return
        [
            first,
            new()
            {
                Rank = after.MuscleRankId,
                AfterValue = after.MuscleExp - after.PrevRankTotalExp,
                RequiredValueForRankUp = after.NextRankTotalExp - after.PrevRankTotalExp,
            },
        ];
    }

    static TrainingRecord RecordOf(TrainingProgram program, ProgramLayout layout, int slot)
    {
        var exercise = layout.Exercises[slot];
        int seconds = (int)(layout.TrainingFinishSeconds[slot] - layout.TrainingStartSeconds[slot]);
        return RecordOf(program, exercise.Model, exercise.Row.TrainingRecordType switch
        {
            // What he only shows doesn't count.
            TrainingRecordType.Count => exercise.Row.RecordCountPerLoop
                * layout.ActualKeySeconds.Count(clip => clip.AnimationIndex == slot && clip.RawBeganIndex >= layout.Demos[slot].EndedIndex),
            TrainingRecordType.Time => seconds,
            _ => 0,
        }, seconds);
    }

    static TrainingRecord RecordOf(TrainingProgram program, TrainingModel model, int progress, float seconds) => new()
    {
        TrainingAnimationId = model.TrainingAnimation.Id,
        CharacterId = program.CharacterId,
        MusicId = program.MusicId,
        TrainingProgressCount = progress,
        BodyParts = [.. model.GetBodyParts()],
        TrainingSeconds = seconds,
    };

    static void Count<TId>(Dictionary<TId, int> counts, TId id, int more) where TId : notnull =>
        counts[id] = counts.GetValueOrDefault(id) + more;

    /// <summary>One step of the rank's bar, in experience since the rank began.</summary>
    public sealed class RankProgress
    {
        [Saved] public long Rank;
        [Saved] public int BeforeValue;
        [Saved] public int AfterValue;
        /// <summary>0 at the maximum rank.</summary>
        [Saved] public int RequiredValueForRankUp;
    }

    /// <summary>What was done of one exercise.</summary>
    public sealed class TrainingRecord
    {
        [Saved] public long TrainingAnimationId;
        [Saved] public long CharacterId;
        [Saved] public long MusicId;
        /// <summary>Repetitions or seconds, as the exercise is counted.</summary>
        [Saved] public int TrainingProgressCount;
        [Saved] public TrainingProgramBodyParts[] BodyParts = [];
        [Saved] public float TrainingSeconds;
    }
}
