namespace Vemlo;

/// <summary>An exercise.</summary>
/// <param name="AssetAddress">A stretch is one clip with this address. Others add "_1", "_2" and "_3" for start, loop and end,
/// and before that "_l" or "_r" when they are done side by side.</param>
/// <param name="LoopLengthMagnification">Beat keys per repetition.</param>
/// <param name="SelectionWeight">How readily a menu chooses it.</param>
/// <param name="IsSeparation">Done for the left and the right side, one after the other.</param>
/// <param name="DescriptionVoiceCount">How many lines explain it.</param>
/// <param name="RecordCountPerLoop">Repetitions booked for each loop.</param>
/// <param name="TrainingCountReversed">Counted down instead of up.</param>
[MasterTable("training_animations")]
public sealed record TrainingAnimation(
    long Id = 0,
    int TrainingTypeId = 0,
    string? AnimationClipName = null,
    string? AssetAddress = null,
    float StartOffsetSeconds = 0,
    int LoopLengthMagnification = 0,
    int EndLoopLengthMagnification = 0,
    string? Name = null,
    string? Description = null,
    bool Easy = false,
    bool Normal = false,
    bool Hard = false,
    float SelectionWeight = 0,
    bool Arm = false,
    bool Leg = false,
    bool Abs = false,
    bool Spine = false,
    bool Trunk = false,
    bool IsSeparation = false,
    bool LargeSpaceRequired = false,
    int DescriptionVoiceCount = 0,
    TrainingRecordType TrainingRecordType = TrainingRecordType.None,
    int RecordCountPerLoop = 0,
    TrainingCountType TrainingCountType = TrainingCountType.Normal,
    bool TrainingCountReversed = false)
{
    public TrainingType TrainingType => (TrainingType)TrainingTypeId;

    /// <summary>Whether the exercise works a part of the body.</summary>
    public bool FillParts(TrainingProgramBodyParts parts) => parts switch
    {
        TrainingProgramBodyParts.Arm => Arm,
        TrainingProgramBodyParts.Leg => Leg,
        TrainingProgramBodyParts.Abs => Abs,
        TrainingProgramBodyParts.Spine => Spine,
        TrainingProgramBodyParts.Trunk => Trunk,
        _ => false,
    };
}

public enum TrainingType
{
    /// <summary>Works parts of the body.</summary>
    Training = 1,
    /// <summary>Gets the heart going.</summary>
    Exercise = 2,
    Stretch = 3,
}

public enum TrainingRecordType
{
    None = 0,
    /// <summary>By repetitions.</summary>
    Count = 1,
    /// <summary>By seconds.</summary>
    Time = 2,
}

/// <summary>The words that are called out with the repetitions.</summary>
public enum TrainingCountType
{
    Normal = 0,
    Stretch = 1,
    Up = 2,
    Out = 3,
}
