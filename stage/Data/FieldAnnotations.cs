namespace DALU2;

/// <summary>One switch for each axis.</summary>
public readonly record struct Vector3Bool(bool x, bool y, bool z);

/// <summary>For tools that show a field as a slider whose steps grow with its value.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class LogRangeAttribute(float min, float max, float exponent) : Attribute
{
    /// <summary>Steps can't grow from nothing.</summary>
    const float Least = 1e-6f;

    public float Min { get; } = MathF.Max(min, Least);

    public float Max { get; } = max;

    public float Exponent { get; } = exponent;
}

/// <summary>For tools that show a colour as a ball to be turned.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class TrackballAttribute(TrackballAttribute.Mode mode) : Attribute
{
    public enum Mode { None = 0, Lift = 1, Gamma = 2, Gain = 3 }

    public readonly Mode mode = mode;
}

/// <summary>The text is a sprite's path, as in "EffectAtlas/Beam". Tools tell when there is none of that name.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class SpriteNameAttribute : Attribute;

/// <summary>The same for the name of a whole atlas.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class SpriteAtlasNameAttribute : Attribute;

/// <summary>For tools that show two numbers as a point in a field, which may begin anew at its edges.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class Vector2RangeAttribute(float xMin, float yMin, float xMax, float yMax, bool repeatX = false, bool repeatY = false,
    bool showNumberFields = true) : Attribute
{
    public Rect Range { get; } = new(xMin, yMin, xMax - xMin, yMax - yMin);

    public bool RepeatX { get; } = repeatX;

    public bool RepeatY { get; } = repeatY;

    public bool ShowNumberFields { get; } = showNumberFields;
}
