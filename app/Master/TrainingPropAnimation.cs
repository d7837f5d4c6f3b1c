namespace Vemlo;

/// <summary>How a prop moves along with an exercise.</summary>
[MasterTable("training_prop_animations")]
public sealed record TrainingPropAnimation(
    long Id = 0,
    long TrainingAnimationId = 0,
    long PropId = 0,
    string? AnimationClipName = null,
    string? AssetAddress = null);
