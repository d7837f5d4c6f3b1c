namespace Vemlo;

/// <summary>A scripted conversation; its lines are the <see cref="TalkParagraph"/>s with its id.</summary>
/// <param name="TalkTypeId">A <see cref="TalkType"/>: the occasion.</param>
/// <param name="FinishLocator">The class of the page that follows.</param>
[MasterTable("talks")]
public sealed record Talk(long Id = 0, int TalkTypeId = 0, long CharacterId = 0, string? FinishLocator = null);

public enum TalkType
{
    TrainingResult = 1,
    TrainingResultCharacterSelected = 2,
    LastResultNextDay = 3,
    TrainingPrepare = 4,
    TrainingProgramResult = 5,
    Tutorial = 1000,
    TutorialAfterCharacterSelected = 1001,
}
