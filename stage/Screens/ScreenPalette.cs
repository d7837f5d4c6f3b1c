using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>
/// The table in which drawings look up a show's colours, unless they bring one of their own: from ground to first and second colour, and from
/// the lower edge of a screen to the upper.
/// </summary>
[Runs(Late = LateOrder.LayerSettings)]
public sealed class ScreenPalette : Component
{
    const int Width = 5, Height = 2;
    static readonly PropertyId[] Tables = ["_Tex1Lut", "_Tex2Lut", "_Tex3Lut"];

    [Authored] ColorBehaviour? _ground, _first, _second;

    readonly Texture table = new(Width, Height) { Name = "Palette" };
    (Color, Color, Color) shown;

    protected override void OnEnabled()
    {
        foreach (var id in Tables) Shader.Globals.Set(id, table);
    }

    protected override void OnLateUpdate()
    {
        if (_ground == null || _first == null || _second == null) return;
        var colors = (Ground: _ground.GetGammaColor(), First: _first.GetGammaColor(), Second: _second.GetGammaColor());
        if (colors == shown) return;
        shown = colors;
        Color low = colors.Ground, high = Color.Lerp(low, colors.First, .35f);
        // Between two tones the edge is as wide as one of the drawing's pixels.
        Span<uint> pixels = [high.Packed, high.Packed, colors.First.Packed, colors.Second.Packed, colors.Second.Packed,
            low.Packed, low.Packed, colors.First.Packed, colors.Second.Packed, colors.Second.Packed];
        table.Update(0, 0, Width, Height, System.Runtime.InteropServices.MemoryMarshal.AsBytes(pixels));
    }

    protected override void OnDisabled()
    {
        foreach (var id in Tables) Shader.Globals.Remove(id);
    }

    protected override void OnDestroyed() => table.Dispose();
}
