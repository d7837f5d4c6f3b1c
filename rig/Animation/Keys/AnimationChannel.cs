namespace Tavit;

/// <param name="Frame">Counted from the beginning of the animation.</param>
public readonly record struct KeyFrame<T>(int Frame, T Value);

public static class AnimationChannel
{
    /// <summary>The last of loose keys that was passed; before the first one there is only the default.</summary>
    public static T GetValueAtFrame<T>(this IReadOnlyList<KeyFrame<T>> keyFrames, int frame, int frameCount, CurveWrap wrapMode, T defaultValue)
    {
        if (wrapMode == CurveWrap.ClampForever) frame = Math.Min(frame, frameCount);
        if (wrapMode == CurveWrap.Loop && frameCount != 0) frame %= frameCount;
        var value = defaultValue;
        for (int i = 0; i < keyFrames.Count && keyFrames[i].Frame <= frame; i++) value = keyFrames[i].Value;
        return value;
    }
}

/// <summary>One value of an animation, with keys at whole frames in their order.</summary>
/// <param name="between">What lies between two keys, 0 to 1 of the way.</param>
public abstract class AnimationChannel<T>(IEnumerable<KeyFrame<T>> keys, Func<T, T, float, T> between)
{
    readonly KeyFrame<T>[] keyFrames = [.. keys];

    public int KeyFrameCount => keyFrames.Length;

    /// <summary>The value of the last key that was passed. The first one counts from the beginning.</summary>
    public T GetValueAtFrame(int frame, int totalFrameCount, CurveWrap wrapMode, T defaultValue)
    {
        if (wrapMode == CurveWrap.Loop && totalFrameCount != 0) frame %= totalFrameCount;
        return KeyFrameCount == 0 ? defaultValue : keyFrames[GetPrecedingKeyFrameIndex(frame)].Value;
    }

    /// <summary>The same at a time; but a key that is alone counts from its frame on.</summary>
    public T GetSnappedValueAtTime(float time, int totalFrameCount, float frameRate, T defaultValue)
    {
        int frame = (int)MathF.Floor(FrameAt(time, totalFrameCount, frameRate));
        return KeyFrameCount == 1 ? keyFrames.GetValueAtFrame(frame, 0, default, defaultValue) : GetValueAtFrame(frame, 0, default, defaultValue);
    }

    /// <summary>On the way from key to key. The way to a key that is alone begins at the default; after the last key nothing moves.</summary>
    public T GetInterpedValueAtTime(float time, int totalFrameCount, float frameRate, T defaultValue)
    {
        if (KeyFrameCount == 0) return defaultValue;
        float frame = FrameAt(time, totalFrameCount, frameRate);
        int index = GetPrecedingKeyFrameIndex((int)MathF.Floor(frame));
        var (from, to) = (keyFrames[index], keyFrames[Math.Min(index + 1, KeyFrameCount - 1)]);
        if (KeyFrameCount == 1 && frame < from.Frame) from = new(0, defaultValue);
        return between(from.Value, to.Value, Math.Clamp((frame - from.Frame) / Math.Max(to.Frame - from.Frame, 1), 0, 1));
    }

    /// <summary>After its end an animation begins anew, but not while the body's clip may still be at its own end.</summary>
    static float FrameAt(float time, int totalFrameCount, float frameRate) =>
        time * frameRate is var frame && totalFrameCount > 0 && MathF.Abs(frame) > totalFrameCount + AnimationBase.LengthTolerance * frameRate
            ? frame % totalFrameCount : frame;

    int GetPrecedingKeyFrameIndex(int frame)
    {
        int index = 0;
        while (index + 1 < KeyFrameCount && keyFrames[index + 1].Frame <= frame) index++;
        return index;
    }
}

public sealed class AnimationChannelInt(params IEnumerable<KeyFrame<int>> keys) : AnimationChannel<int>(keys, static (from, _, _) => from);

public sealed class AnimationChannelFloat(params IEnumerable<KeyFrame<float>> keys) : AnimationChannel<float>(keys, float.Lerp);

public sealed class AnimationChannelVector3(params IEnumerable<KeyFrame<Vector3>> keys) : AnimationChannel<Vector3>(keys, Vector3.Lerp);

public sealed class AnimationChannelQuaternion(params IEnumerable<KeyFrame<Quaternion>> keys) : AnimationChannel<Quaternion>(keys, Quaternion.Lerp);
