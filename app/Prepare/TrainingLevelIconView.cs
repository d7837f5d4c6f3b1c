namespace Vemlo;

/// <summary>A part of the body and how hard it is trained.</summary>
public sealed class TrainingLevelIconView : View
{
    static readonly string[] Levels = ["なし", "よわめ", "ふつう", "つよめ"];

    [Authored] Image _trainingPartsImage = null!;
    [Authored] Text _trainingPriority = null!;
    /// <summary>Arms, legs, belly, back and trunk.</summary>
    [Authored] Sprite[] _trainingPartsSprites = [];

    public void SetImage(TrainingProgramBodyParts parts, TrainingPartDifficulty difficulty)
    {
        _trainingPartsImage.Sprite = _trainingPartsSprites[parts - TrainingProgramBodyParts.Arm];
        _trainingPriority.Value = Levels[(int)difficulty];
    }
}
