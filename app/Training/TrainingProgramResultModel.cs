namespace Vemlo;

/// <summary>What a finished program has brought.</summary>
public sealed class TrainingProgramResultModel
{
    TrainingProgramResultModel() { }

    public TrainingProgramResultModel(int currentProgramNum, int totalProgramCount) =>
        (CurrentProgramNum, TotalProgramCount) = (currentProgramNum, totalProgramCount);

    /// <summary>The coins gained; fewer than usual when the purse was nearly full.</summary>
    [field: Saved] public int GetMuscleCoinValue { get; init; }
    /// <summary>What the rank's bar shows one after the other.</summary>
    [field: Saved] public RankProgress[] RankProgresses { get; init; } = [];
    /// <summary>The programs of the whole day.</summary>
    [field: Saved] public int TotalProgramCount { get; }
    /// <summary>Counted from 1.</summary>
    [field: Saved] public int CurrentProgramNum { get; }
    [field: Saved] public TrainingRecord[] TrainingRecords { get; init; } = [];
    /// <summary>Where the instructor stood in the picture that was taken, from 0 to 1.</summary>
    [field: Saved] public Vector2 ScreenShotCharacterViewportPosition { get; set; }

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
