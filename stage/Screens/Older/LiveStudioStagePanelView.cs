/*
 * Gives a panel wall this view's colour as light in each late update, and offers the wall to
 * others through IPanelWall. Two companions point at the same view: one paints single panels and
 * does nothing while it has no view, the other draws pictures as layer 1 into the wall's inside
 * material.
 */
namespace DALU2.Live;

[Runs(Late = LateOrder.Screens)]
public sealed class LiveStudioStagePanelView : LiveColorView, IPanelWall
{
    [Authored] PanelWall _wall = new();

    public PanelWall Wall => _wall;

    public override void Rest()
    {
        base.Rest();
        _wall.Rest();
    }

    protected override void OnLateUpdate()
    {
        var (color, light) = (Color.ToLinear(), Intensity * Brightness);
        // The colour's own alpha is dropped here; how opaque the wall is comes from its Alpha.
        _wall.Show(new(color.R * light, color.G * light, color.B * light));
    }
}

public sealed class LiveStudioStagePanelColorView : PanelColorView
{
    [Authored] LiveStudioStagePanelView? _panelView;

    protected override PanelWall? Wall => _panelView?.Wall;
}

public sealed class LiveStudioStagePanelScreenView : LiveScreenViewBase
{
    [Authored] LiveStudioStagePanelView _panelView = null!;

    protected override bool ShowsPictures => true;

    /// <summary>All light fades with the screen: it lies over that of the panels.</summary>
    protected override ScreenColors Colors =>
        base.Colors with { Color = Color.ToLinear().Times(Alpha) with { A = Alpha }, Additive = AdditiveColor.ToLinear().Times(Alpha) with { A = 0 } };

    protected override void OnLateUpdate() => Show(_panelView.Wall.InsideMaterial, 1, GetPicture(), in Tiled);
}
