namespace Tavit.Legacy;

/// <summary>The way of a camera that belongs to an animation.</summary>
public sealed class CharaCameraAnimation : AnimationBase
{
    const float UsualFieldOfView = 27;

    AnimationChannelVector3 positionChannel = new();
    AnimationChannelQuaternion rotationChannel = new();
    AnimationChannelFloat rollChannel = new(), fieldOfViewChannel = new();

    public bool IsValid => fieldOfViewChannel.KeyFrameCount > 0;

    public Vector3 GetPositionAtTime(float time) => positionChannel.GetInterpedValueAtTime(time, frameCount, frameRate, default);

    public Quaternion GetRotationAtTime(float time) => rotationChannel.GetInterpedValueAtTime(time, frameCount, frameRate, Quaternion.Identity);

    /// <summary>Degrees about the view.</summary>
    public float GetRollAtTime(float time) => rollChannel.GetInterpedValueAtTime(time, frameCount, frameRate, 0);

    /// <summary>Vertical, in degrees.</summary>
    public float GetFieldOfViewAtTime(float time) => fieldOfViewChannel.GetInterpedValueAtTime(time, frameCount, frameRate, UsualFieldOfView);

    internal override bool LoadFromSerializedAnimation(SerializedAnimationData document)
    {
        if (document.cameraAnimation is not { } block || !block.Is("HM_CameraAnim", 1, 2)) return false;
        SetFrameCountAndRate(block.length, block.frameRate);
        if (block.values is not [{ values: var data }, ..]) return true;
        positionChannel = new(Keys(data.positionFrames, data.position, 3, static v => new Vector3(v[0], v[1], v[2])));
        rotationChannel = new(Keys(data.rotationFrames, data.rotation, 6, static v => Turn.Look(new(v[0], v[1], v[2]), new Vector3(v[3], v[4], v[5]))));
        rollChannel = new(Keys(data.rollFrames, data.roll, 1, static v => v[0]));
        fieldOfViewChannel = new(Keys(data.fieldOfViewFrames, data.fieldOfView, 1, static v => v[0]));
        return true;
    }

    /// <summary>None when there aren't as many values as frames.</summary>
    static IEnumerable<KeyFrame<T>> Keys<T>(int[] frames, float[] numbers, int numbersPerKey, Func<float[], T> read) =>
        numbers.Length / numbersPerKey == frames.Length
            ? frames.Zip(numbers.Chunk(numbersPerKey), (frame, values) => new KeyFrame<T>(frame, read(values)))
            : [];

    internal override bool LoadFromLegacyString(AnimData texts)
    {
        var entries = LegacyAnimationLoading.SplitEntries(texts.CameraString);
        if (!this.ParseHeader(entries, "PXN_CameraAnim")) return false;
        positionChannel = new(entries.ReadKeyFrames("position", ObjectBuilder.DequeueVector3));
        rotationChannel = new(entries.ReadKeyFrames("rotation", static entries => Turn.Look(entries.DequeueVector3(), entries.DequeueVector3())));
        fieldOfViewChannel = new(entries.ReadKeyFrames("fieldOfView", ObjectBuilder.DequeueFloat));
        return true;
    }
}
