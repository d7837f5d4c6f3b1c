namespace Vemlo;

/// <summary>The clips of an exercise. A stretch is one clip; all others have a start, a loop and an end, some for each side.</summary>
public sealed class TrainingAnimationModel(TrainingAnimation trainingAnimation) : RowAssets<AnimationClip>(AddressesOf(trainingAnimation))
{
    public TrainingAnimation TrainingAnimation => trainingAnimation;

    public AnimationClip? StretchAnimationClip => IsStretch ? this[0] : null;

    /// <summary>One, or the left and the right side's.</summary>
    public AnimationClip[] StartAnimationClips => Clips(0);

    public AnimationClip[] LoopAnimationClips => Clips(1);

    public AnimationClip[] EndAnimationClips => Clips(2);

    bool IsStretch => trainingAnimation.TrainingType == TrainingType.Stretch;

    AnimationClip[] Clips(int part)
    {
        if (IsStretch || this[part] is not { } first) return [];
        return trainingAnimation.IsSeparation ? [first, this[part + 3]!] : [first];
    }

    static string[] AddressesOf(TrainingAnimation row)
    {
        string stem = row.AssetAddress!;
        if (row.TrainingType == TrainingType.Stretch) return [stem];
        return row.IsSeparation ? [$"{stem}_l_1", $"{stem}_l_2", $"{stem}_l_3", $"{stem}_r_1", $"{stem}_r_2", $"{stem}_r_3"]
            : [$"{stem}_1", $"{stem}_2", $"{stem}_3"];
    }
}

/// <summary>How a prop moves along with an exercise.</summary>
public sealed class TrainingPropAnimationModel(TrainingPropAnimation row)
    : RowAssets<AnimationClip>($"{row.AssetAddress}_1", $"{row.AssetAddress}_2", $"{row.AssetAddress}_3")
{
    public TrainingPropAnimation TrainingPropAnimation => row;

    public AnimationClip? StartAnimationClip => this[0];

    public AnimationClip? LoopAnimationClip => this[1];

    public AnimationClip? EndAnimationClip => this[2];
}
