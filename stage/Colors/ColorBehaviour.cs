namespace DALU2.Live.ColorV2;

/// <summary>Something on the stage that has a colour.</summary>
public abstract class ColorBehaviour : TimelineTarget
{
    /// <summary>As on screen.</summary>
    public abstract Color GetGammaColor();

    public virtual Color GetLinearColor() => GetGammaColor().ToLinear();
}

/// <summary>Gets colour objects one by one, to change them.</summary>
public interface IColorObjectApplier
{
    void Apply(ColorObject colorObject);

    /// <param name="index">Its place among <paramref name="count"/>.</param>
    void ApplyWithIndex(ColorObject colorObject, int index, int count);
}

/// <summary>One colour object or many, to be changed together.</summary>
public abstract class ColorObjectTarget : ColorBehaviour
{
    public abstract void ApplyWithIndex(IColorObjectApplier applier);

    public abstract void Apply(IColorObjectApplier applier);
}
