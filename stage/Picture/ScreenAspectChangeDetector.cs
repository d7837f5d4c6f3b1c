namespace DALU2.Live;

/// <summary>Tells when the player gave the window another size.</summary>
public sealed class ScreenAspectChangeDetector : Component
{
    int width, height;

    /// <summary>Gets width ÷ height.</summary>
    public Action<float>? OnChangeScreenAspect { get; set; }

    /// <summary>Changes count from now on.</summary>
    public void Initialize() => (width, height) = (Screen.Area.Width, Screen.Area.Height);

    protected override void OnUpdate()
    {
        var screen = Screen.Area;
        // A minimised window has no shape.
        if (screen.IsEmpty || screen.Width == width && screen.Height == height) return;
        Initialize();
        OnChangeScreenAspect?.Invoke((float)width / height);
    }
}
