namespace DALU2.Live;

/// <summary>Where a list of values stands at a moment of the song, for each of several lamps. The same moment always gives the same place.</summary>
public static class LiveLightObjectAnimationUtil
{
    /// <summary>Keeps a clip's end, and turning points, just before the next entry.</summary>
    const float AlmostOne = .999f;

    public static LightObjectAnimationOutput ComputeAnimationTime(LightObjectAnimation animation, in LightObjectAnimationInput input)
    {
        bool isForward = animation.Speed >= 0;
        switch (animation.AdjustType)
        {
            case LightObjectAnimationAdjustType.None:
                return default;
            case LightObjectAnimationAdjustType.Beat:
                float measures = input.RhythmManager?.SceneTimeToMeasure(input.Time) ?? 0;
                return ApplyBlendTypeRepeat(animation, in input, ApplyLag(animation, in input, measures * animation.Speed));
            case LightObjectAnimationAdjustType.Clip:
                float rate = isForward ? input.ClipRate : 1 - input.ClipRate;
                return ApplyBlendTypeClip(animation, in input, ApplyLag(animation, in input, rate * (input.DataCount - 1) * AlmostOne));
            case LightObjectAnimationAdjustType.Manual:
                float place = ApplyLag(animation, in input, isForward ? input.Time : 1 - input.Time);
                return ApplyBlendTypeClip(animation, in input, Math.Clamp(place, 0, Math.Max(input.DataCount - 1, 0)));
            default:
                return ApplyBlendTypeRepeat(animation, in input, ApplyLag(animation, in input, input.Time * animation.Speed));
        }
    }

    public static float ApplyLag(LightObjectAnimation animation, in LightObjectAnimationInput input, float rhythmTime)
    {
        float time = rhythmTime - animation.Lag;
        if (animation.IsScroll) time -= animation.ScrollLag * input.LightObjectIndex;
        return animation.IsPingPong ? ThereAndBack(animation, in input, time) : time;
    }

    /// <summary>Up the list, a rest at its end that is shorter for members that came later, and back.</summary>
    static float ThereAndBack(LightObjectAnimation animation, in LightObjectAnimationInput input, float time)
    {
        int last = input.DataCount - 1;
        float lag = animation.PingPongLag, period = 2 * lag * (input.LightObjectCount - 1) + 2 * last;
        if (period <= 0) return -AlmostOne;
        float start = (Part(time) * period - lag * input.LightObjectIndex) / period, at = period * Part(start);
        // A view by itself, and the odd one of a row of pairs, count as one more than there are.
        float rest = 2 * lag * Math.Max(input.LightObjectCount - 1 - input.LightObjectIndex, 0);
        if (animation.BlendType is LightObjectAnimationBlendType.None || IsEmission(animation.BlendType)) rest++;
        float place = at < last ? at : at < last + rest ? last : at < 2 * last + rest ? 2 * last + rest - at : 0;
        return place - AlmostOne;
    }

    /// <summary>For time that goes on: the list begins again and again. A value is reached with the next whole number.</summary>
    public static LightObjectAnimationOutput ApplyBlendTypeRepeat(LightObjectAnimation animation, in LightObjectAnimationInput input, float rhythmTime)
    {
        if (!TryBlend(animation, in input, rhythmTime, isRepeating: true, out int entry, out float rate)) return new(rhythmTime, 0, 0);
        int count = animation.ResetLoopEnd ? input.DataCount - 1 : input.DataCount;
        return new(rhythmTime, (entry % count + count) % count, rate);
    }

    /// <summary>For time that ends: the list is run through once.</summary>
    public static LightObjectAnimationOutput ApplyBlendTypeClip(LightObjectAnimation animation, in LightObjectAnimationInput input, float rhythmTime)
    {
        if (!TryBlend(animation, in input, rhythmTime, isRepeating: false, out int entry, out float rate)) return new(rhythmTime, 0, 0);
        entry %= input.DataCount;
        return entry < 0 ? new(rhythmTime, 0, 0) : new(rhythmTime, entry, rate);
    }

    /// <returns>False when there is nothing to pass between.</returns>
    static bool TryBlend(LightObjectAnimation animation, in LightObjectAnimationInput input, float time, bool isRepeating, out int entry, out float rate)
    {
        (entry, rate) = (0, 0);
        if (input.DataCount < 2) return false;
        var blend = animation.BlendType;
        int whole = Floor(time);
        if (IsEmission(blend) || blend == LightObjectAnimationBlendType.Custom && isRepeating)
        {
            // Each pair of entries has two units of time.
            float pairs = time * .5f, part = Part(pairs);
            entry = 2 * Floor(pairs);
            if (blend == LightObjectAnimationBlendType.Custom) return TryCurve(animation, part, out rate);
            float faded = part * (blend == LightObjectAnimationBlendType.Emission ? 1 : blend == LightObjectAnimationBlendType.Emission2 ? 1.5f : 2);
            rate = Math.Clamp(isRepeating ? 1 - faded : faded, 0, 1);
            return true;
        }
        entry = isRepeating ? whole + 1 : whole;
        if (blend == LightObjectAnimationBlendType.Custom) return TryCurve(animation, Part(time), out rate);
        if (EaseOf(blend) is { } ease) rate = ease.At(Part(time));
        return true;
    }

    static bool TryCurve(LightObjectAnimation animation, float part, out float rate)
    {
        rate = Math.Clamp(animation.CustomBlendCurve?.Evaluate(part) ?? 0, 0, 1);
        return animation.CustomBlendCurve != null;
    }

    static bool IsEmission(LightObjectAnimationBlendType blend) =>
        blend is LightObjectAnimationBlendType.Emission or LightObjectAnimationBlendType.Emission2 or LightObjectAnimationBlendType.Emission3;

    static Ease? EaseOf(LightObjectAnimationBlendType blend) => blend switch
    {
        LightObjectAnimationBlendType.Linear => Ease.Linear,
        LightObjectAnimationBlendType.QuadIn => Ease.InQuad,
        LightObjectAnimationBlendType.QuadOut => Ease.OutQuad,
        LightObjectAnimationBlendType.QuadInOut => Ease.InOutQuad,
        LightObjectAnimationBlendType.QuartIn => Ease.InQuart,
        LightObjectAnimationBlendType.QuartOut => Ease.OutQuart,
        LightObjectAnimationBlendType.QuartInOut => Ease.InOutQuart,
        LightObjectAnimationBlendType.SineIn => Ease.InSine,
        LightObjectAnimationBlendType.SineOut => Ease.OutSine,
        LightObjectAnimationBlendType.SineInOut => Ease.InOutSine,
        _ => null,
    };

    /// <summary>Where a row of colours lies that moves along the thing that shows it; 0 for a single colour.</summary>
    /// <param name="flowColor">Evenly; otherwise from colour to colour.</param>
    public static float ComputeGradationRate(float rhythmTime, int dataCount, bool isLoop, bool flowColor)
    {
        if (isLoop) return (flowColor ? rhythmTime : MathF.Floor(rhythmTime)) / dataCount;
        if (dataCount < 2) return 0;
        return flowColor ? rhythmTime / (dataCount - 1) : MathF.Floor(dataCount * rhythmTime / (dataCount - 1)) / dataCount;
    }

    static float Part(float time) => time - MathF.Floor(time);

    static int Floor(float time) => (int)MathF.Floor(time);
}
