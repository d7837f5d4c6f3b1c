/*
 * Shows a wall of panels in one colour, two picture layers on its inside, and, apart from the
 * wall, an image with a second picture over it. The panel view owns the PanelWall; the colour view
 * and the screen view reach it through Wall, so all three work on the same object. The screen view
 * makes no material of its own but writes into the wall's inside material in each late update.
 */
using DALU2.Live.ColorV2;

namespace DALU2.Live;

[Runs(Late = LateOrder.Screens)]
public sealed class StudioStagePanelView : TimelineTarget, IPanelWall
{
    [Authored] PanelWall _wall = new();
    [Authored] ColorObject _color = null!;

    public PanelWall Wall => _wall;

    public override void Rest()
    {
        base.Rest();
        _wall.Rest();
    }

    protected override void OnLateUpdate() => _wall.Show(_color.GetLinearColor());
}

public sealed class StudioStagePanelColorView : PanelColorView
{
    [Authored] StudioStagePanelView? _panelView;

    protected override PanelWall? Wall => _panelView?.Wall;
}

/// <summary>Two layers on the inside of the panels.</summary>
public sealed class StudioStagePanelScreenView : LayeredScreenView
{
    static readonly SlotRules Rules = new(SlotCells.Tiled, SlotBlending.Keywords, Premultiplied.ForPma) { Idle = ScreenBlendMode.Alpha };

    [Authored] StudioStagePanelView _panelView = null!;

    /// <summary>
    /// The length decides how many layers are drawn: ShowLayers stops after two, and FindUnheeded
    /// reports settings on a third.
    /// </summary>
    protected override SlotRules[] Slots { get; } = [Rules, Rules];

    /// <summary>
    /// "is var" matches always and only gives base.Colors a name, so that it is worked out once.
    /// "with" replaces the two colours and keeps the rest, such as Limit.
    /// </summary>
    protected override ScreenColors Colors =>
        base.Colors is var colors ? colors with { Color = ScreenSlot.Premultiply(colors.Color), Additive = ScreenSlot.Premultiply(colors.Additive) } : default;

    public void UpdateView()
    {
        var target = _panelView.Wall.InsideMaterial;
        ShowLayers(target);
        Colors.WriteTo(target);
    }

    protected override void OnLateUpdate() => UpdateView();
}

public sealed class StudioStagePanelSettingTimelineTrack() : Track<StudioStagePanelView>("Panel");

public sealed class StudioStagePanelSettingTimelineClip : PanelSettingClip;

/// <summary>A picture that a shadow or a light may fall on.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class ShadowedImageView : Component
{
    static readonly SlotRules Rules = new(SlotCells.AsSet, SlotBlending.None, Premultiplied.Never);

    [Authored] UvAnimationLayer _uvAnimationLayer = null!;
    [Authored] TextureLayer _textureLayer = null!;
    [Authored] Renderer _renderer = null!;
    Material? material;

    protected override void OnLateUpdate()
    {
        // The renderer is asked for its material only once; later frames write into the same one.
        material ??= _renderer.OwnMaterial(0);
        // The first slot keeps its last picture while its layer is empty, whereas the second is
        // cleared, so that what lay over the image goes away with its layer.
        if (_uvAnimationLayer.HasValue) ScreenSlot.Number(1).Show(material, _uvAnimationLayer.GetPicture(), in Rules);
        if (_textureLayer.HasValue) ScreenSlot.Number(2).Show(material, _textureLayer.GetPicture(), in Rules);
        else ScreenSlot.Number(2).Clear(material, in Rules);
    }
}
