namespace Vemlo;

/// <summary>How exercises are chosen for a menu.</summary>
public sealed class TrainingSelectionSettingAsset : DataAsset
{
    public const string AssetPath = "Training/TrainingSelectionSettingAsset";

    /// <summary>From 0 to 1: how much oftener a part of the body comes when more exercises work it.</summary>
    [Authored] public float TrainingPartsAnimationVarietyFactor;
    /// <summary>From 0 to 1: how far the chances of all exercises are evened out.</summary>
    [Authored] public float TrainingAnimationProbabilityAverageFactor;
    [Authored] public float TrainingLegWeightMultiplier = 1;
    [Authored] public float TrainingAbsWeightMultiplier = 1;
    /// <summary>How much the player's wishes for the parts of his body count.</summary>
    [Authored] public float TrainingPartsUserSettingMultiplier = 1;
    /// <summary>How much rarer exercises are that also work parts the player wants to spare.</summary>
    [Authored] public float TrainingAnimationHateFactor;

    [Authored] public int EasyExerciseFrequencyLowFlipCount = 1;
    [Authored] public int NormalExerciseFrequencyLowFlipCount = 1;
    [Authored] public int HardExerciseFrequencyLowFlipCount = 2;
    [Authored] public int EasyExerciseFrequencyHighFlipCount = 2;
    [Authored] public int NormalExerciseFrequencyHighFlipCount = 2;
    [Authored] public int HardExerciseFrequencyHighFlipCount = 3;

    /// <summary>For how many programs an exercise isn't repeated.</summary>
    [Authored] public int NoSameAnimationPastProgramCount = 2;

    public static TrainingSelectionSettingAsset LoadAsset() => Resources.Load<TrainingSelectionSettingAsset>(AssetPath) ?? new();

    /// <summary>In how many programs an exercise gives way to training.</summary>
    public int GetExerciseFrequencyLowFlipCount(TrainingDifficulty difficulty) => difficulty switch
    {
        TrainingDifficulty.Easy => EasyExerciseFrequencyLowFlipCount,
        TrainingDifficulty.Normal => NormalExerciseFrequencyLowFlipCount,
        TrainingDifficulty.Hard => HardExerciseFrequencyLowFlipCount,
        _ => 0,
    };

    /// <summary>In how many programs training gives way to an exercise.</summary>
    public int GetExerciseFrequencyHighFlipCount(TrainingDifficulty difficulty) => difficulty switch
    {
        TrainingDifficulty.Easy => EasyExerciseFrequencyHighFlipCount,
        TrainingDifficulty.Normal => NormalExerciseFrequencyHighFlipCount,
        TrainingDifficulty.Hard => HardExerciseFrequencyHighFlipCount,
        _ => 0,
    };
}
