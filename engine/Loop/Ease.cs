namespace Engine;

/// <summary>How a movement spends its time.</summary>
public enum Ease
{
    OutQuad, Linear, InQuad, InOutQuad, InOutSine, OutCirc, OutCubic, InQuart, OutQuart, InOutQuart, InSine, OutSine,
    /// <summary>Shoots over its goal and settles.</summary>
    OutBack,
    /// <summary>Soft at both ends; times outside of 0 to 1 count as the nearest end.</summary>
    SmoothStep,
    /// <summary>Creeps out of its place and into the other one, and is quick between them.</summary>
    SlowInOut,
}

public static class Easing
{
    const float Overshoot = 1.4f;

    /// <summary>The share of the way at a share of the time.</summary>
    public static float At(this Ease ease, float t) => ease switch
    {
        Ease.Linear => t,
        Ease.InQuad => t * t,
        Ease.OutQuad => 1 - (1 - t) * (1 - t),
        Ease.InOutQuad => t < .5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t),
        Ease.InQuart => t * t * t * t,
        Ease.OutQuart => 1 - MathF.Pow(1 - t, 4),
        Ease.InOutQuart => t < .5f ? 8 * t * t * t * t : 1 - 8 * MathF.Pow(1 - t, 4),
        Ease.InSine => 1 - MathF.Cos(MathF.PI / 2 * t),
        Ease.OutSine => MathF.Sin(MathF.PI / 2 * t),
        Ease.InOutSine => .5f - .5f * MathF.Cos(MathF.PI * t),
        Ease.OutCirc => MathF.Sqrt(1 - (t - 1) * (t - 1)),
        Ease.OutCubic => 1 - (1 - t) * (1 - t) * (1 - t),
        Ease.OutBack => 1 + (Overshoot + 1) * MathF.Pow(t - 1, 3) + Overshoot * (t - 1) * (t - 1),
        Ease.SmoothStep => Math.Clamp(t, 0, 1) is var x ? x * x * (3 - 2 * x) : 0,
        Ease.SlowInOut => MathF.Atan(20 * (t - .5f)) * .33987534f + .5f,
        _ => throw new ArgumentOutOfRangeException(nameof(ease)),
    };
}
