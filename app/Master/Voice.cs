namespace Vemlo;

/// <summary>A spoken line, found by its category and two numbers whose meaning depends on the category.</summary>
/// <param name="CategoryId">A <see cref="VoiceCategory"/>.</param>
/// <param name="CategoryValue1">The group within the category, such as the exercise that is explained.</param>
/// <param name="CategoryValue2">The line within its group.</param>
[MasterTable("voices")]
public sealed record Voice(
    long Id = 0,
    long CharacterId = 0,
    int CategoryId = 0,
    int CategoryValue1 = 0,
    int CategoryValue2 = 0,
    string? AudioPath = null,
    string? Motion = null);

public enum VoiceCategory
{
    Title = 1,
    TrainingPrepare = 2,
    Training = 3,
    TrainingCount = 4,
    TrainingLecture = 5,
    CommonTimingCount = 6,
    Call = 7,
    ProgramResult = 8,
    Stretch = 9,
}
