namespace DALU2.Live;

/// <summary>
/// An older kind of screen: it shows one film or one picture, in the colours of a colour view. Not every kind shows both.
/// </summary>
[Runs(Late = LateOrder.Screens)]
public abstract class LiveScreenViewBase : LiveColorView
{
    protected static readonly SlotRules Plain = new(SlotCells.AsSet, SlotBlending.None, Premultiplied.Always),
        Tiled = new(SlotCells.Tiled, SlotBlending.None, Premultiplied.Never);

    const string EnableGrid = "ENABLE_GRID", LightMap = "_LIGHT_MAP";
    static readonly PropertyId GridTex = "_GridTex", GridTexSt = "_GridTex_ST",
        MinLightMapBlendRate = "_MinLightMapBlendRate", LightMapBlendRate = "_LightMapBlendRate";

    bool hasComplained;

    [Authored] public float Alpha { get; set; } = 1;

    /// <summary>How much of the light that plays on the floor is seen on it.</summary>
    [Authored] public float FloorEffectBlendRate { get; set; } = 1;

    /// <summary>However brightly it shines, performers have shadows on it.</summary>
    [Authored] public bool ForceDisplayCharacterShadow { get; set; }

    protected virtual bool ShowsFilms => true;

    protected virtual bool ShowsPictures => false;

    protected LayerSetting? Shown { get; private set; }

    protected virtual ScreenColors Colors => new(Color.ToLinear() with { A = Alpha }, AdditiveColor.ToLinear(), Brightness * Intensity);

    /// <summary>Takes the place of what was shown before. What this kind can't show is said once and changes nothing.</summary>
    public void Show(LayerSetting? content)
    {
        if (content is null || (content is TextureMovieSetting ? ShowsFilms : ShowsPictures)) Shown = content;
        else if (!hasComplained)
        {
            hasComplained = true;
            Log.Error($"{this} can't show a {content.GetType().Name}.");
        }
    }

    public override void Rest()
    {
        base.Rest();
        Shown = null;
    }

    protected LayerPicture? GetPicture() => Shown is { HasContent: true } content ? content.GetPicture(Color.White) : null;

    /// <summary>One layer, or none, in the screen's colours.</summary>
    protected void Show(Material target, int number, in LayerPicture? picture, in SlotRules rules)
    {
        if (picture is { } shown) ScreenSlot.Number(number).Show(target, in shown, in rules);
        else ScreenSlot.Number(number).Clear(target, in rules);
        Colors.WriteTo(target);
    }

    /// <param name="lamp">Of which the surface is made; none is a plain one.</param>
    /// <param name="tiling">Lamps across and up, and how far they are moved.</param>
    protected static void ShowGrid(Material target, Texture? lamp, Vector4 tiling)
    {
        target.Keywords[EnableGrid] = lamp != null;
        target.Set(GridTex, lamp);
        target.Set(GridTexSt, tiling);
    }

    /// <summary>How much of the stage's light is seen on the surface.</summary>
    /// <param name="least">Where its own picture shines.</param>
    /// <param name="most">Where that is dark.</param>
    protected static void ShowLightMap(Material target, float least, float most)
    {
        target.Keywords[LightMap] = least > 0 || most > 0;
        target.Set(MinLightMapBlendRate, least);
        target.Set(LightMapBlendRate, most);
    }
}

/// <summary>Holds only a brightness, for whatever wants to read it.</summary>
public sealed class LiveScreenColorView : TimelineTarget
{
    [Authored] public Color Color { get; set; } = Color.White;
    [Authored] public Color AdditiveColor { get; set; } = Color.Black;
    [Authored] public float ColorIntensity { get; set; } = 1;
    [Authored] public float Brightness { get; set; } = 1;
    public float ColorIntensityMultiplier { get; set; } = 1;
    public float StageEffectBlendRate { get; set; } = 1;
}
