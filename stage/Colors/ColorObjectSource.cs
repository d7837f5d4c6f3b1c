/*
 * Multiplies the authored colour by the lightness once, on start, and stores it as the plain
 * colour of each object that the target hands back through Apply.
 */
namespace DALU2.Live.ColorV2;

/// <summary>Paints colour objects once, when the stage begins.</summary>
public sealed class ColorObjectSource : Component, IColorObjectApplier
{
    [Authored] ColorObjectTarget? _target;
    [Authored] Color _color = Color.White;
    [Authored] float _lightness = 1;

    protected override void OnStarted() => _target?.Apply(this);

    public void Apply(ColorObject colorObject)
    {
        // Lightness scales red, green and blue, but not alpha.
        colorObject.SetGammaColor(new(_color.R * _lightness, _color.G * _lightness, _color.B * _lightness, _color.A));
        colorObject.Remember();
    }

    public void ApplyWithIndex(ColorObject colorObject, int index, int count) => Apply(colorObject);
}
