namespace DALU2.Live;

/// <summary>What a screen does to all that it shows: light is multiplied by one colour, and another one is added. Both are linear.</summary>
public readonly record struct ScreenColors(Color Color, Color Additive, float Multiplier = 1)
{
    static readonly PropertyId ColorId = "_Color", AdditiveId = "_AdditiveColor", MultiplierId = "_ColorMultiplier", LimitId = "_ColorLimit";

    /// <summary>It is never brighter; none leaves that to the shader.</summary>
    public float? Limit { get; init; }

    /// <summary>For a screen through which the stage can be seen. What is added shines as brightly there.</summary>
    public ScreenColors OnGlass => this with { Color = ScreenSlot.Premultiply(Color) };

    public void WriteTo(ScreenTarget target)
    {
        target.Set(ColorId, Color.Vector);
        target.Set(AdditiveId, Additive.Vector);
        target.Set(MultiplierId, Multiplier);
        if (Limit is { } limit) target.Set(LimitId, limit);
    }
}
