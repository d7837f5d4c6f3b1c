namespace Content.Motions;

/// <summary>Reads poses from a finished clip, as the game will show them.</summary>
sealed class ClipPlayer
{
    readonly AnimationClip clip;
    readonly PoseTrack?[] turns = new PoseTrack?[Skeleton.Bones.Count];
    readonly PoseTrack hips;

    public ClipPlayer(AnimationClip clip)
    {
        this.clip = clip;
        for (int i = 0; i < turns.Length; i++)
            turns[i] = clip.Poses.FirstOrDefault(t => t.Path == Skeleton.Bones[i].Path && t.Rotations.Length > 0);
        string path = Skeleton.Get("Hips").Path;
        hips = clip.Poses.First(t => t.Path == path && t.Positions.Length > 0);
    }

    public SkeletonPose At(float seconds) => new(Sample(hips.Positions, hips.Rate * seconds, Vector3.Lerp),
        [.. turns.Select(t => t == null ? Quaternion.Identity : Sample(t.Rotations, t.Rate * seconds, Quaternion.Lerp))]);

    /// <summary>How strongly a part of the face shows an expression.</summary>
    public float Shape(string renderer, string shape, float seconds) => clip.Values
        .First(v => v.Path.EndsWith(renderer) && v.Property == "blendShape." + shape).Curve.Evaluate(seconds);

    static T Sample<T>(T[] samples, float place, Func<T, T, float, T> between)
    {
        int i = (int)place;
        return i >= samples.Length - 1 ? samples[^1] : between(samples[i], samples[i + 1], place - i);
    }
}
