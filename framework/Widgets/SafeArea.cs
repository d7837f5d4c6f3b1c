namespace DaluFramework;

/// <summary>Fits a rectangle to the part of the screen that nothing covers. In a window that is all of it.</summary>
public sealed class SafeArea : Component
{
    [Authored] bool _stretchVertically;
    [Authored] bool _stretchHorizontally;

    public bool StretchVertically { get => _stretchVertically; set => _stretchVertically = value; }

    public bool StretchHorizontally { get => _stretchHorizontally; set => _stretchHorizontally = value; }

    protected override void OnEnabled() => ApplySafeArea();

    public void ApplySafeArea()
    {
        var rect = (RectTransform)Transform;
        (rect.AnchorMin, rect.AnchorMax, rect.AnchoredPosition, rect.SizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero, Vector2.Zero);
    }
}
