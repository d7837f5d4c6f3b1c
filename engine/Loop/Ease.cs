namespace Engine;

/// <summary>How a movement spends its time.</summary>
public enum Ease
{
    OutQuad, Linear, InQuad, InOutQuad, InOutSine, OutCirc, OutCubic,
    /// <summary>Shoots over its goal and settles.</summary>
    OutBack,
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
        Ease.InOutSine => .5f - .5f * MathF.Cos(MathF.PI * t),
        Ease.OutCirc => MathF.Sqrt(1 - (t - 1) * (t - 1)),
        Ease.OutCubic => 1 - (1 - t) * (1 - t) * (1 - t),
        Ease.OutBack => 1 + (Overshoot + 1) * MathF.Pow(t - 1, 3) + Overshoot * (t - 1) * (t - 1),
        _ => throw new ArgumentOutOfRangeException(nameof(ease)),
    };
}
