namespace DALU2.Live;

/// <summary>
/// Tells when the player gave the window another size, once it has stood still for a moment: while the window's edge is dragged, every frame
/// would need new textures.
/// </summary>
public sealed class ScreenAspectChangeDetector : Component
{
    /// <summary>Frames.</summary>
    const int Patience = 10;

    (int Width, int Height) told, seen;
    int calmFrames;

    static (int Width, int Height) Size => (Screen.Area.Width, Screen.Area.Height);

    /// <summary>Gets width ÷ height.</summary>
    public Action<float>? OnChangeScreenAspect { get; set; }

    /// <summary>Changes count from now on.</summary>
    public void Initialize() => told = seen = Size;

    protected override void OnUpdate()
    {
        if (Size != seen) (seen, calmFrames) = (Size, 0);
        // A minimised window has no shape.
        if (seen == told || seen.Height == 0 || ++calmFrames < Patience) return;
        Initialize();
        OnChangeScreenAspect?.Invoke((float)told.Width / told.Height);
    }
}
