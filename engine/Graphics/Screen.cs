using SkiaSharp;

namespace Engine;

/// <summary>
/// The part of the window that shows the game. Windows narrower than 4:3 or wider than 19.5:9 keep bars: nothing is ever distorted.
/// </summary>
public static class Screen
{
    const float Narrowest = 4f / 3, Widest = 19.5f / 9;

    static Material? show;

    /// <summary>Fills the bars, and what nothing covers.</summary>
    public static Color Ground { get; set; } = Color.Black;

    /// <summary>Draws the interface, with <see cref="QuadBatch{TCorner}"/>, into a picture whose colours are as seen on screen.</summary>
    public static event Action? Drawing;

    /// <summary>The picture's place in the window, in pixels from the upper left corner. Empty while the window is minimised.</summary>
    public static SKRectI Area => Fit(Game.Window?.Width ?? 1334, Game.Window?.Height ?? 750);

    /// <summary>The largest part of a window that has one of the shapes the game is made for.</summary>
    public static SKRectI Fit(int width, int height)
    {
        if (width < 1 || height < 1) return SKRectI.Empty;
        int fittingWidth = Math.Min(width, (int)MathF.Round(height * Widest));
        int fittingHeight = Math.Min(height, (int)MathF.Round(width / Narrowest));
        return SKRectI.Create((width - fittingWidth) / 2, (height - fittingHeight) / 2, fittingWidth, fittingHeight);
    }

    /// <summary>The whole picture as it is now, without bars.</summary>
    /// <exception cref="InvalidOperationException">The window is minimised.</exception>
    public static SKBitmap Capture()
    {
        var area = Area;
        if (area.IsEmpty) throw new InvalidOperationException("A minimised window shows no picture.");
        var picture = RenderTexturePool.Rent(area.Width, area.Height, TextureFormat.Rgba8);
        Pipeline.SetTarget(picture);
        DrawContent();
        var pixels = picture.Read();
        RenderTexturePool.Return(picture);
        return pixels;
    }

    /// <summary>The whole window shows its ground at once.</summary>
    internal static void Cover(Window window)
    {
        MakeTarget();
        Pipeline.Clear(Ground, depth: false);
        window.Show();
    }

    internal static void Draw()
    {
        MakeTarget();
        DrawContent();
    }

    /// <summary>Draws go to the window from now on.</summary>
    internal static void MakeTarget()
    {
        var area = Area;
        Pipeline.SetWindow(area.Left, Game.Window!.Height - area.Bottom, area.Width, area.Height);
    }

    static void DrawContent()
    {
        Pipeline.Clear(Ground, depth: false);
        foreach (var camera in Rendering.Cameras)
            if (camera is { IsActive: true, IsOnScreen: true, Target: { IsDisposed: false } picture }) Show(picture);
        Drawing?.Invoke();
    }

    static void Show(RenderTexture picture) =>
        Engine.Drawing.FullScreen(picture, show ??= new(Shader.Find("Show")), pass: picture.GivesOnlyLight ? 1 : 0);
}
