namespace Vemlo;

/// <summary>An instructor as the player's companion: on the home screen, on the stamp card, through the day.</summary>
/// <param name="UnlockMuscleRank">The rank from which the trainer can be chosen.</param>
/// <param name="Description">Line breaks are written as the two characters "\n".</param>
[MasterTable("trainers")]
public sealed record Trainer(
    long Id = 0,
    long CharacterId = 0,
    int UnlockMuscleRank = 0,
    string? Description = null,
    string? Motion = null,
    string? AudioPath = null,
    string? TrainingStartMotion = null)
{
    public string GetName() => MasterManager.Instance.Database.CharacterTable.FindById((int)CharacterId).Name ?? "";
}
