/*
 * Lights a wall through three materials of one shader, made on first use and shared by all who
 * write to the wall. A PanelSettingClip finds the wall through IPanelWall: its shine and light
 * direction go into the materials at once, while Alpha and RenderMode are only stored until the
 * next Show turns them into colour, queue and blending. PanelColorView paints into an array of its
 * own and sends it whole, so colours set singly need ApplyPanelColors afterwards.
 */
namespace DALU2.Live;

/// <summary>A wall of 27 × 12 panels of coloured glass, with a front, a back and sides.</summary>
public sealed class PanelWall
{
    public enum RenderModeType { TransparentZWriteOff = 0, TransparentZWriteOn = 1, Opaque = 2 }

    public const int TotalPanelWidth = 27, TotalPanelHeight = 12;
    const int OneMinusSourceAlpha = 10;
    static readonly PropertyId SpecularColor = "_SpecularColor", SpecularAdditiveColor = "_SpecularAdditiveColor", SpecularPower = "_SpecularPower",
        LightDirection = "_LightDirection", CellTex = "_CellTex", PanelColors = "_PanelColors", AllPanelColor = "_AllPanelColor", ZWrite = "_ZWrite",
        DstBlend = "_DstBlend";

    [Authored] Shader _shader = null!;
    [Authored] Renderer _insideMeshRenderer = null!, _outsideMeshRenderer = null!, _lateralMeshRenderer = null!;
    [Authored] Texture? _cellTexture, _lateralCellTexture;
    [Authored] public RenderModeType RenderMode;
    [Authored] public float Alpha = 1;
    Material[] materials = [];

    /// <summary>Inside, outside, sides.</summary>
    Material[] Materials
    {
        get
        {
            if (materials.Length > 0) return materials;
            Renderer[] renderers = [_insideMeshRenderer, _outsideMeshRenderer, _lateralMeshRenderer];
            // One for each renderer, though the shader is the same, since the faces differ in
            // queue and the sides in cell texture.
            materials = [.. renderers.Select(_ => new Material(_shader))];
            foreach (var (renderer, material) in renderers.Zip(materials))
            {
                material.Keywords["SPECULAR"] = true;
                renderer.ShowMaterial(material);
            }
            materials[0].Set(CellTex, _cellTexture);
            materials[1].Set(CellTex, _cellTexture);
            materials[2].Set(CellTex, _lateralCellTexture);
            return materials;
        }
    }

    /// <summary>The face on which pictures are shown.</summary>
    public Material InsideMaterial => Materials[0];

    /// <param name="colors">One for each panel, row by row from below.</param>
    public void SetPanelColors(ReadOnlySpan<Color> colors)
    {
        foreach (var material in Materials) material.SetArray(PanelColors, colors);
    }

    public void SetSpecular(Color color, Color additiveColor, float power)
    {
        foreach (var material in Materials)
        {
            material.Set(SpecularColor, color);
            material.Set(SpecularAdditiveColor, additiveColor);
            material.Set(SpecularPower, power);
        }
    }

    /// <summary>It shines as its shader has it.</summary>
    public void Rest()
    {
        // Reads the field and not the property, so that a wall without materials does not get them
        // just to be reset. Panel colours, Alpha and RenderMode stay as they are.
        foreach (var material in materials)
            foreach (var id in new[] { SpecularColor, SpecularAdditiveColor, SpecularPower, LightDirection }) material.Remove(id);
    }

    public void SetLightDirection(Vector3 direction)
    {
        foreach (var material in Materials) material.Set(LightDirection, direction);
    }

    /// <param name="light">Linear.</param>
    public void Show(Color light)
    {
        // What is drawn first lies behind: sides, inside, outside.
        var (writesDepth, blend, inside, outside, sides) = RenderMode switch
        {
            RenderModeType.TransparentZWriteOff => (0, OneMinusSourceAlpha, 2901, 2902, 2900),
            RenderModeType.TransparentZWriteOn => (1, OneMinusSourceAlpha, 2100, 2102, 2101),
            _ => (1, 0, 2000, 2000, 2000),
        };
        (Materials[0].Queue, Materials[1].Queue, Materials[2].Queue) = (inside, outside, sides);
        foreach (var material in Materials)
        {
            // Alpha weakens the light as well as the cover, in Opaque mode too: light of 2 at an
            // Alpha of .25 is written as .5.
            material.Set(AllPanelColor, new Vector4(light.R * Alpha, light.G * Alpha, light.B * Alpha, Alpha));
            material.Set(ZWrite, writesDepth);
            material.Set(DstBlend, blend);
        }
    }
}

public interface IPanelWall
{
    PanelWall Wall { get; }
}

/// <summary>Colours for single panels: a grid, or bands that run up or down.</summary>
[Runs(Late = LateOrder.Screens)]
public abstract class PanelColorView : Component
{
    public enum AnimationType { None = 0, Grid = 10, ScrollBottomToTop = 20, ScrollTopToBottom = 21 }

    const int Width = PanelWall.TotalPanelWidth, Height = PanelWall.TotalPanelHeight;

    /// <summary>
    /// Row by row from below, as the shader's array is filled: the panel at x = 2, y = 1 is at 2 +
    /// 27 × 1 = 29.
    /// </summary>
    readonly Color[] panelColors = new Color[Width * Height];

    protected abstract PanelWall? Wall { get; }

    /// <param name="x">From the left.</param>
    /// <param name="y">From below.</param>
    public static int GetIndex(int x, int y) => x + Width * y;

    /// <param name="scrollSize">Rows that one colour covers.</param>
    /// <param name="panelOffset">Rows by which the bands have moved.</param>
    public void SetColorAnimation(AnimationType type, IReadOnlyList<Color> colors, float scrollSize = 1, bool loop = true, float panelOffset = 0)
    {
        // None leaves the panels as they were last painted; it does not clear them.
        if (type == AnimationType.Grid) SetColorGrid(colors);
        else if (type != AnimationType.None) ScrollVertical(colors, scrollSize, loop, panelOffset, type == AnimationType.ScrollTopToBottom);
    }

    /// <summary>Each row begins one colour later than the one below.</summary>
    public void SetColorGrid(IReadOnlyList<Color> colors)
    {
        // Without colours the remainder below would divide by zero; the wall keeps what it shows.
        if (colors.Count == 0) return;
        for (int y = 0; y < Height; y++)
            for (int x = 0; x < Width; x++) SetPanelColor(colors[(x + y) % colors.Count], x, y);
        ApplyPanelColors();
    }

    /// <inheritdoc cref="SetColorAnimation"/>
    /// <param name="reverse">From top to bottom.</param>
    public void ScrollVertical(IReadOnlyList<Color> colors, float scrollSize, bool loop, float panelOffset, bool reverse)
    {
        if (colors.Count == 0) return;
        for (int y = 0; y < Height; y++)
        {
            // Panels whose row plus offset is the same share a band. Counted from above, a growing
            // offset therefore moves the bands up: at offset 1 the row y = 1 gets 11 + 1 = 12,
            // which y = 0 had at offset 0. Counted from below they move down.
            var color = colors[Band(reverse ? y : Height - y, colors.Count, scrollSize, loop, panelOffset)];
            for (int x = 0; x < Width; x++) SetPanelColor(color, x, y);
        }
        ApplyPanelColors();
    }

    /// <summary>
    /// Finds the colour for a row as a share of the whole run of bands. With two colours, a
    /// scrollSize of 1 and loop, row 11 gives 5.5 + .001, of which .501 is left; times 2 × .999
    /// that is just over 1, so the second colour.
    /// </summary>
    static int Band(int row, int count, float scrollSize, bool loop, float panelOffset)
    {
        // The small addition makes up for the .999 below; without it a row exactly on the edge of
        // a band would fall into the one before.
        float place = (row + panelOffset) / (count * scrollSize) + .001f;
        // Without loop, rows beyond either end keep the first or last colour.
        place = loop ? place - MathF.Floor(place) : Math.Clamp(place, 0, 1);
        // A place of 1 would otherwise give an index equal to count, one past the last colour;
        // with two colours it gives 1.998, cut to 1.
        return (int)(place * count * .999f);
    }

    /// <summary>Seen after <see cref="ApplyPanelColors"/>.</summary>
    public void SetPanelColor(Color color, int x, int y) => panelColors[GetIndex(x, y)] = color;

    /// <summary>
    /// Without a wall nothing is sent, but the array keeps its colours for the next call.
    /// </summary>
    public void ApplyPanelColors() => Wall?.SetPanelColors(panelColors);

    public void ClearPanelColors()
    {
        Array.Fill(panelColors, Color.White);
        ApplyPanelColors();
    }

    /// <summary>
    /// Whatever was painted before enabling is overwritten with white.
    /// </summary>
    protected override void OnEnabled() => ClearPanelColors();
}

/// <summary>Light on the panels of either generation.</summary>
public abstract class PanelSettingClip : TellingClip<IPanelWall>
{
    [Authored] public PanelWall.RenderModeType RenderMode;
    [Authored] public float Alpha = .5f;
    [Authored] public Color SpecularColor = new(4, 4, 4), SpecularAdditiveColor = new(.2f, .2f, .2f);
    [Authored] public float SpecularPower = 6;
    /// <summary>In half turns about the upright, and quarter turns up or down.</summary>
    [Authored] public Vector2 LightDirection;

    protected sealed override void Tell(IPanelWall target, in TimelineFrame frame)
    {
        // Both are fields that the wall reads only in Show, so they are seen once its owner has
        // called that again.
        var wall = target.Wall;
        (wall.Alpha, wall.RenderMode) = (Alpha, RenderMode);
        wall.SetSpecular(SpecularColor, SpecularAdditiveColor, SpecularPower);
        // At (0, 0) the direction stays +Z; an X of .5 turns it by 90 degrees about the upright.
        wall.SetLightDirection(Vector3.Transform(Vector3.UnitZ, Turn.About(Vector3.UnitY, LightDirection.X * 180)
            * Turn.About(Vector3.UnitX, LightDirection.Y * 90)));
    }
}
