namespace Tavit;

/// <summary>
/// A target that always has the size of something else: of what a camera draws into, or of the screen; half of it where things are drawn
/// coarsely. It may also be told one.
/// </summary>
public sealed class AutoRenderTarget(TextureFormat format) : IDisposable
{
    [Authored] bool useScreenDimensions = true;
    /// <summary>Count only when the size follows nothing.</summary>
    [Authored] int textureWidth = 2048, textureHeight = 2048;
    [Authored] TextureFormat textureFormat = format;

    public AutoRenderTarget() : this(TextureFormat.Color) { }

    public AutoRenderTarget(int width, int height, TextureFormat format = TextureFormat.Color) : this(format) =>
        (useScreenDimensions, textureWidth, textureHeight) = (false, width, height);

    /// <summary>For what the player looks at itself: all of the size everywhere.</summary>
    [Authored] public bool IsAlwaysFine { get; init; }

    /// <summary>The current texture; none before it was first asked for.</summary>
    public RenderTexture? RenderTarget { get; private set; }

    /// <returns>None while there is nothing to follow, as for a minimised window.</returns>
    public RenderTexture? AcquireRenderTexture(Camera? camera)
    {
        var (width, height) = GetSize(camera);
        if (width < 1 || height < 1) return null;
        RenderTarget ??= new(width, height, textureFormat, depth: true);
        RenderTarget.Resize(width, height);
        return RenderTarget;
    }

    (int Width, int Height) GetSize(Camera? camera)
    {
        if (!useScreenDimensions) return (textureWidth, textureHeight);
        var (width, height) = camera?.Target is { } target ? (target.Width, target.Height) : (Screen.Area.Width, Screen.Area.Height);
        return Renderer.DrawsCoarsely && !IsAlwaysFine ? (width / 2, height / 2) : (width, height);
    }

    public void Dispose() => RenderTarget?.Dispose();
}
