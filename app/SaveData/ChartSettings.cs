namespace Vemlo;

/// <summary>How much training a day brings.</summary>
public enum TrainingDifficulty
{
    Easy = 0,
    Normal = 1,
    Hard = 2,
}

/// <summary>How often exercises that get the heart going take the place of training.</summary>
public enum ExerciseFrequency
{
    None = 0,
    Low = 1,
    /// <summary>As the songs suggest.</summary>
    Middle = 2,
    High = 3,
    All = 4,
}

/// <summary>How much a part of the body is trained.</summary>
public enum TrainingPartDifficulty
{
    None = 0,
    Easy = 1,
    Normal = 2,
    Hard = 3,
}

/// <summary>On leaves out what needs a large room.</summary>
public enum TrainingChartSmallRoomMode
{
    Off = 0,
    On = 1,
}

/// <summary>From which instructors a new menu draws.</summary>
public enum InstructorBatchSetting
{
    Auto = 0,
    Favorite = 1,
    Fixed = 2,
}

/// <summary>Which songs a new menu takes.</summary>
public enum MusicBatchSetting
{
    Auto = 0,
    Favorite = 1,
}

/// <summary>How the player found the last training.</summary>
public enum MuscleLoad
{
    None = 0,
    Easy = 1,
    Normal = 2,
    Hard = 3,
}
