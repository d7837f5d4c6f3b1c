using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>A screen of the stage.</summary>
[Runs(Late = LateOrder.Screens)]
public abstract class ScreenViewBase : TimelineTarget
{
    /// <summary>Which of the properties below have an effect on this kind of screen.</summary>
    public virtual ScreenViewCaps Caps => ScreenViewCaps.None;

    /// <summary>Lines between its lamps; screens without a grid ignore it.</summary>
    /// <param name="division">Lamps over its height.</param>
    public virtual void SetGrid(bool isEnabled, int division) { }

    /// <summary>How bright it may be.</summary>
    public virtual void SetColorLimit(float value) { }
}

/// <summary>A screen with a colour of its own over everything that it shows.</summary>
public abstract class ColoredScreenView : ScreenViewBase
{
    [Authored] ColorObject? _color, _additiveColor;
    [Authored] float _colorLimit = 2;

    public override ScreenViewCaps Caps => ScreenViewCaps.ColorLimit;

    public sealed override void SetColorLimit(float value) => _colorLimit = value;

    protected virtual ScreenColors Colors => new(_color?.GetLinearColorWithoutMultiplier() ?? Color.White,
        _additiveColor?.GetLinearColorWithoutMultiplier() ?? Color.Black, _color?.GetLinearColorMultiplier() ?? 1) { Limit = _colorLimit };

    protected static void Show(ScreenTarget target, int number, IScreenLayer? content, in SlotRules rules, Camera? projector = null)
    {
        if (content == null) ScreenSlot.Number(number).Clear(target, in rules);
        else ScreenSlot.Number(number).Show(target, content.GetPicture(), in rules, projector);
    }
}

/// <summary>
/// A screen with up to three layers that lie over each other. In each of them a film goes before a picture, and a picture before a camera.
/// </summary>
public abstract class LayeredScreenView : ColoredScreenView
{
    [Authored] TextureMovieLayer? _textureMovieLayer1, _textureMovieLayer2, _textureMovieLayer3;
    [Authored] UvAnimationLayer? _uvAnimationLayer1, _uvAnimationLayer2, _uvAnimationLayer3;
    [Authored] CameraScreenLayer? _cameraLayer1, _cameraLayer2, _cameraLayer3;

    /// <summary>How its layers are drawn, from the lowest.</summary>
    protected abstract SlotRules[] Slots { get; }

    /// <summary>What one of the layers shows; none when it is empty.</summary>
    protected IScreenLayer? Content(int number) => number switch
    {
        1 => First(_textureMovieLayer1, _uvAnimationLayer1, _cameraLayer1),
        2 => First(_textureMovieLayer2, _uvAnimationLayer2, _cameraLayer2),
        _ => First(_textureMovieLayer3, _uvAnimationLayer3, _cameraLayer3),
    };

    static IScreenLayer? First(TextureMovieLayer? film, UvAnimationLayer? picture, CameraScreenLayer? camera) =>
        film is { HasValue: true } ? film : picture is { HasValue: true } ? picture : camera is { HasValue: true } ? camera : null;

    protected void ShowLayers(ScreenTarget target, Camera?[]? projectors = null)
    {
        var slots = Slots;
        for (int i = 0; i < slots.Length; i++) Show(target, i + 1, Content(i + 1), in slots[i], projectors?[i]);
    }

    /// <summary>What authors want of its layers in vain.</summary>
    public IEnumerable<string> FindUnheeded()
    {
        var slots = Slots;
        LayerSetting?[][] layers =
        [
            [_textureMovieLayer1?.Setting, _uvAnimationLayer1?.Setting, _cameraLayer1?.Setting],
            [_textureMovieLayer2?.Setting, _uvAnimationLayer2?.Setting, _cameraLayer2?.Setting],
            [_textureMovieLayer3?.Setting, _uvAnimationLayer3?.Setting, _cameraLayer3?.Setting],
        ];
        for (int i = 0; i < layers.Length; i++)
            foreach (var setting in layers[i].OfType<LayerSetting>())
                if (i >= slots.Length) yield return $"has no layer {i + 1}";
                else if (setting.FindUnheeded(in slots[i]) is var unheeded && Convert.ToInt32(unheeded, null) != 0)
                    yield return $"can't do this on layer {i + 1}: {unheeded}";
    }
}

/// <summary>A screen that draws all of its layers at once, in a material of its own on one or several surfaces.</summary>
public abstract class MixingScreenView : LayeredScreenView
{
    const string EnableGrid = "ENABLE_GRID";
    static readonly PropertyId GridTex = "_GridTex", GridTexSt = "_GridTex_ST";

    [Authored] Shader _shader = null!;
    [Authored] Texture? _gridTexture;
    [Authored] List<Renderer> _screenRenderers = [];
    /// <summary>Width ÷ height.</summary>
    [Authored] float _aspectRatio = 1;
    [Authored] bool _gridEnabled = true;
    [Authored] int _gridDivision = 32;
    Material? material;

    protected IReadOnlyList<Renderer> Surfaces => _screenRenderers;

    /// <summary>Made when it is first asked for, and shown by all surfaces.</summary>
    protected Material Material
    {
        get
        {
            if (material != null) return material;
            material = new(_shader);
            foreach (var renderer in _screenRenderers) renderer.ShowMaterial(material);
            return material;
        }
    }

    public sealed override ScreenViewCaps Caps => ScreenViewCaps.Grid | ScreenViewCaps.ColorLimit;

    public sealed override void SetGrid(bool isEnabled, int division) => (_gridEnabled, _gridDivision) = (isEnabled, division);

    public virtual void UpdateView()
    {
        ShowLayers(Material);
        Colors.WriteTo(Material);
        Material.Keywords[EnableGrid] = _gridEnabled;
        if (_gridTexture != null) Material.Set(GridTex, _gridTexture);
        Material.Set(GridTexSt, new Vector4(_aspectRatio * _gridDivision, _gridDivision, 0, 0));
    }

    protected override void OnLateUpdate() => UpdateView();
}

/// <summary>A wall with three layers.</summary>
public sealed class StandardScreenView : MixingScreenView
{
    static readonly SlotRules Ground = new(SlotCells.AsSet, SlotBlending.None, Premultiplied.Always),
        Over = new(SlotCells.AsSet, SlotBlending.Keywords, Premultiplied.ForPma) { Idle = ScreenBlendMode.Alpha };

    protected override SlotRules[] Slots { get; } = [Ground, Over, Over];
}

/// <summary>Two layers through which the stage behind them can be seen.</summary>
public sealed class TransparentScreenView : MixingScreenView
{
    static readonly SlotRules Over = new(SlotCells.AsSet, SlotBlending.Keywords, Premultiplied.ForPma) { Idle = ScreenBlendMode.Alpha };

    protected override SlotRules[] Slots { get; } = [Over, Over];

    protected override ScreenColors Colors => base.Colors.OnGlass;
}
