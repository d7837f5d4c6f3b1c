namespace Engine;

/// <summary>A key of a curve. An infinite tangent holds the value until the next key.</summary>
/// <remarks>With <see cref="WeightedMode"/> the tangents' lengths count too, as shares of the distance between two keys.</remarks>
public record struct CurveKey(float Time, float Value, float InTangent = 0, float OutTangent = 0,
    WeightedMode WeightedMode = WeightedMode.None, float InWeight = 1 / 3f, float OutWeight = 1 / 3f);

[Flags]
public enum WeightedMode { None = 0, In = 1, Out = 2, Both = 3 }

/// <summary>What a curve does before its first and after its last key.</summary>
public enum CurveWrap { Clamp = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 }

/// <summary>Values over time, joined by cubic curves through the keys' tangents.</summary>
public sealed class Curve
{
    readonly CurveKey[] keys;

    public Curve(params IEnumerable<CurveKey> keys) => this.keys = [.. keys.OrderBy(k => k.Time)];

    public CurveWrap PreWrap { get; init; }
    public CurveWrap PostWrap { get; init; }

    public ReadOnlySpan<CurveKey> Keys => keys;

    public float Length => keys.Length == 0 ? 0 : keys[^1].Time;

    public static Curve Constant(float start, float end, float value) => new(new CurveKey(start, value), new CurveKey(end, value));

    public static Curve Linear(float startTime, float startValue, float endTime, float endValue)
    {
        float slope = (endValue - startValue) / (endTime - startTime);
        return new(new CurveKey(startTime, startValue, slope, slope), new CurveKey(endTime, endValue, slope, slope));
    }

    public float Evaluate(float time)
    {
        if (keys.Length == 0) return 0;
        time = Wrap(time);
        if (time <= keys[0].Time) return keys[0].Value;
        if (time >= keys[^1].Time) return keys[^1].Value;
        int low = 0, high = keys.Length - 1;
        while (high - low > 1)
        {
            int middle = (low + high) / 2;
            if (keys[middle].Time <= time) low = middle; else high = middle;
        }
        return Between(in keys[low], in keys[high], time);
    }

    float Wrap(float time)
    {
        float start = keys[0].Time, length = keys[^1].Time - start;
        var wrap = time < start ? PreWrap : time > start + length ? PostWrap : CurveWrap.Clamp;
        if (length <= 0 || wrap is not (CurveWrap.Loop or CurveWrap.PingPong)) return time;
        float rounds = (time - start) / length, whole = MathF.Floor(rounds), part = rounds - whole;
        return start + length * (wrap == CurveWrap.PingPong && (long)whole % 2 != 0 ? 1 - part : part);
    }

    static float Between(in CurveKey a, in CurveKey b, float time)
    {
        if (float.IsInfinity(a.OutTangent) || float.IsInfinity(b.InTangent)) return a.Value;
        float length = b.Time - a.Time, t = (time - a.Time) / length;
        bool weighted = (a.WeightedMode & WeightedMode.Out) != 0 || (b.WeightedMode & WeightedMode.In) != 0;
        return weighted ? Weighted(in a, in b, length, t) : Hermite(a.Value, a.OutTangent * length, b.Value, b.InTangent * length, t);
    }

    static float Hermite(float from, float fromSlope, float to, float toSlope, float t)
    {
        float t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * from + (t3 - 2 * t2 + t) * fromSlope + (3 * t2 - 2 * t3) * to + (t3 - t2) * toSlope;
    }

    /// <summary>A Bézier curve whose handles reach as far as the weights say: its parameter has to be searched for.</summary>
    static float Weighted(in CurveKey a, in CurveKey b, float length, float t)
    {
        float outWeight = (a.WeightedMode & WeightedMode.Out) != 0 ? a.OutWeight : 1 / 3f;
        float inWeight = (b.WeightedMode & WeightedMode.In) != 0 ? b.InWeight : 1 / 3f;
        float low = 0, high = 1, u = t;
        for (int i = 0; i < 24; i++)
        {
            if (Bezier(0, outWeight, 1 - inWeight, 1, u) < t) low = u; else high = u;
            u = (low + high) / 2;
        }
        return Bezier(a.Value, a.Value + a.OutTangent * outWeight * length, b.Value - b.InTangent * inWeight * length, b.Value, u);
    }

    static float Bezier(float a, float b, float c, float d, float u)
    {
        float v = 1 - u;
        return v * v * v * a + 3 * v * v * u * b + 3 * v * u * u * c + u * u * u * d;
    }
}
