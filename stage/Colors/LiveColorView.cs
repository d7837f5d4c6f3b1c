/*
 * Holds three colours, a brightness and an intensity that timelines write. The group version
 * overrides each of them: a setter keeps the value as the group's own and then passes it to the
 * children. SetColor on a group goes to the children alone, so the group's own colours change only
 * through their properties.
 */
namespace DALU2.Live;

/// <summary>The colours of an older kind of stage element; usually read as <see cref="ShownColor"/>: colour × brightness × intensity.</summary>
public class LiveColorView : TimelineTarget
{
    public enum ColorType { Color = 0, AdditiveColor = 10, LightMapColor = 20 }

    [Authored] public virtual Color Color { get; set; } = Color.White;
    [Authored] public virtual Color AdditiveColor { get; set; } = Color.Black;
    [Authored] public virtual Color LightMapColor { get; set; } = Color.White;
    [Authored] public virtual float Brightness { get; set; } = 1;
    [Authored] public virtual float Intensity { get; set; } = 1;

    /// <summary>
    /// Alpha is scaled along with red, green and blue. A brightness of 2 and an intensity of .5
    /// cancel out.
    /// </summary>
    public Color ShownColor => Color.FromVector(Color.Vector * (Brightness * Intensity));

    public virtual Color GetColor(ColorType type) => type switch
    {
        ColorType.AdditiveColor => AdditiveColor,
        ColorType.LightMapColor => LightMapColor,
        _ => Color,
    };

    /// <summary>
    /// An unknown type changes nothing here, whereas GetColor answers it with Color.
    /// </summary>
    public virtual void SetColor(Color color, ColorType type)
    {
        switch (type)
        {
            case ColorType.Color: Color = color; break;
            case ColorType.AdditiveColor: AdditiveColor = color; break;
            case ColorType.LightMapColor: LightMapColor = color; break;
        }
    }
}

/// <summary>Passes on to others whatever is set here.</summary>
public sealed class LiveColorViewGroup : LiveColorView
{
    [Authored] List<LiveColorView> _childColorViews = [];
    /// <summary>
    /// The initial values of the base properties, such as white, go to the base's backing fields
    /// and not to these.
    /// </summary>
    Color color, additiveColor, lightMapColor;
    float brightness, intensity;

    public IReadOnlyList<LiveColorView> ChildColorViews => _childColorViews;

    public override Color Color { get => color; set => Pass(color = value, static (child, value) => child.Color = value); }

    public override Color AdditiveColor { get => additiveColor; set => Pass(additiveColor = value, static (child, value) => child.AdditiveColor = value); }

    public override Color LightMapColor { get => lightMapColor; set => Pass(lightMapColor = value, static (child, value) => child.LightMapColor = value); }

    public override float Brightness { get => brightness; set => Pass(brightness = value, static (child, value) => child.Brightness = value); }

    public override float Intensity { get => intensity; set => Pass(intensity = value, static (child, value) => child.Intensity = value); }

    /// <summary>
    /// A child may be a group itself and then passes the value further down, so a group must not
    /// contain itself, directly or through others.
    /// </summary>
    void Pass<T>(T value, Action<LiveColorView, T> set)
    {
        foreach (var child in _childColorViews) set(child, value);
    }

    public override void Rest()
    {
        base.Rest();
        // Children rest last, so their own state wins over anything the group's rest may pass
        // down.
        foreach (var child in _childColorViews) child.Rest();
    }

    /// <summary>For the children only: the group still answers with its own colour.</summary>
    public override void SetColor(Color color, ColorType type)
    {
        foreach (var child in _childColorViews) child.SetColor(color, type);
    }
}
