namespace DaluFramework;

/// <summary>A window that slides up over a background that fades in.</summary>
public abstract class DialogView : ModalView
{
    /// <summary>How opaque the background is while a dialog stands.</summary>
    protected const float AppearedAlpha = .9f;

    [Authored] protected UICamera _backgroundCamera = null!;
    [Authored] protected UICamera _windowCamera = null!;
    /// <summary>Dialogs that appear in a way of their own may do without these two.</summary>
    [Authored] protected Graphic? _background;
    [Authored] protected RectTransform? _window;

    public override LayerDepth DepthUpperBound => _windowCamera.Depth;

    public override LayerDepth DepthLowerBound
    {
        set
        {
            _backgroundCamera.Depth = value;
            _windowCamera.Depth = value + 1;
        }
    }

    /// <summary>Hides the view until it appears.</summary>
    protected void Initialize() => Object.Active = false;

    public override async Task AppearAsync()
    {
        Object.Active = true;
        await Task.WhenAll(ViewEffectFunction.DoSlideUpAsync(_window!), FadeEffectFunction.DoFadeAsync(_background!, 0, AppearedAlpha, .3f));
    }

    public override async Task DisappearAsync()
    {
        var place = _window!.LocalPosition;
        await Task.WhenAll(ViewEffectFunction.DoSlideDownAsync(_window), FadeEffectFunction.DoFadeAsync(_background!, AppearedAlpha, 0, .2f));
        Object.Active = false;
        // It may be shown again.
        _window.LocalPosition = place;
    }
}
