using Engine;

namespace Tavit;

/// <summary>A target that always has the size of something else: of what a camera draws into, or of the screen.</summary>
public sealed class AutoRenderTarget(TextureFormat format) : IDisposable
{
    /// <summary>The current texture; none before it was first asked for.</summary>
    public RenderTexture? RenderTarget { get; private set; }

    /// <returns>None while there is nothing to follow, as for a minimised window.</returns>
    public RenderTexture? AcquireRenderTexture(Camera? camera)
    {
        var screen = Screen.Area;
        var (width, height) = camera?.Target is { } target ? (target.Width, target.Height) : (screen.Width, screen.Height);
        if (width < 1 || height < 1) return null;
        if (RenderTarget?.Width == width && RenderTarget.Height == height) return RenderTarget;
        RenderTarget?.Dispose();
        return RenderTarget = new(width, height, format, depth: true);
    }

    public void Dispose() => RenderTarget?.Dispose();
}
