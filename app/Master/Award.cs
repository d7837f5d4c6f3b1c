namespace Vemlo;

/// <summary>An award, earned when the saved record meets its condition.</summary>
/// <param name="NameWithFormat">The name as the award list shows it.</param>
/// <param name="Description">The condition in words.</param>
/// <param name="TypeId">An <see cref="AwardType"/>.</param>
/// <param name="CategoryId">An <see cref="AwardCategoryType"/>: the tab of the award list.</param>
/// <param name="TargetId">What is counted: a body part or an instructor's character. Most kinds need none.</param>
/// <param name="Value">The count to reach; hours for <see cref="AwardType.TrainingTime"/>.</param>
[MasterTable("awards")]
public sealed record Award(
    long Id = 0,
    string? Name = null,
    string? NameWithFormat = null,
    string? Description = null,
    int TypeId = 0,
    int CategoryId = 0,
    int? TargetId = null,
    int? Value = null,
    int OrderNum = 0);

public enum AwardType
{
    None = 0,
    TrainingDays = 1,
    TrainingContinuous = 2,
    TrainingTime = 3,
    InstructorComplete = 4,
    SongComplete = 5,
    TrainerStampCardCount = 6,
    BodyPartTrainingCount = 7,
    ShareCount = 8,
    InstructorTrainingCount = 9,
}

public enum AwardCategoryType
{
    None = 0,
    Training = 1,
    Instructor = 2,
    Trainer = 3,
}
