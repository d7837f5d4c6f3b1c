namespace Engine;

/// <summary>
/// A second picture of the canvas' size for things that fade as a whole. Each lies where it is shown, so one sheet serves all that don't overlap.
/// </summary>
sealed class FadeSheet
{
    readonly List<Rect> taken = [];
    RenderTexture texture;
    bool isStale;

    public FadeSheet() => Shown = new(texture = NewTexture()) { HasAlpha = true };

    public OwnTexture Shown { get; private set; }

    public QuadRuns Quads { get; } = new();

    public void Clear()
    {
        taken.Clear();
        Quads.Clear();
        isStale = true;
        if (texture.Width == Width && texture.Height == Height) return;
        texture.Dispose();
        Shown = new(texture = NewTexture()) { HasAlpha = true };
    }

    public bool HasRoom(Rect area)
    {
        foreach (var other in taken)
            if (other.Cut(area) is { Width: > 0, Height: > 0 }) return false;
        return true;
    }

    public void Add(QuadRuns quads, Rect area)
    {
        taken.Add(area);
        Quads.Add(quads);
        isStale = true;
    }

    /// <summary>Draws what has changed and leaves the target as it was.</summary>
    public void Draw(Texture atlas)
    {
        if (Quads.Count == 0 || !isStale && !Quads.HasOwnTextures) return;
        isStale = false;
        var before = Pipeline.Target;
        Pipeline.SetTarget(texture);
        Pipeline.Clear(Color.Clear, depth: false);
        Quads.Draw(atlas);
        if (before != null) Pipeline.SetTarget(before); else Screen.MakeTarget();
    }

    static int Width => (int)MathF.Round(Canvas.Width * Canvas.Scale);

    static int Height => (int)MathF.Round(Canvas.Height * Canvas.Scale);

    static RenderTexture NewTexture() => new(Width, Height, TextureFormat.Rgba8) { Name = "Interface fades" };
}
