namespace Engine;

/// <summary>
/// The one area that all screens are laid out on: the <see cref="Screen"/>'s part of the window, always 750 units high and, following the
/// window, 1000 to 1625 wide. Its middle is the interface's origin; y grows upwards.
/// </summary>
public static class Canvas
{
    public const float Height = 750;

    static (int Width, int Height) pixels = (1334, 750);

    public static float Width { get; private set; } = 1334;

    /// <summary>Pixels per unit.</summary>
    public static float Scale { get; private set; } = 1;

    /// <summary>Its upper left corner in the window.</summary>
    internal static Vector2 Corner => new(Screen.Area.Left, Screen.Area.Top);

    /// <summary>Takes over the size of the picture that shows the canvas.</summary>
    public static void Fit(int width, int height)
    {
        if (width <= 0 || height <= 0 || pixels == (width, height)) return;
        pixels = (width, height);
        Scale = height / Height;
        Width = width / Scale;
        Interface.Refit();
    }

    /// <summary>From window pixels to interface units.</summary>
    public static Vector2 FromPixels(Vector2 pixel)
    {
        var point = (pixel - Corner) / Scale;
        return new(point.X - Width / 2, Height / 2 - point.Y);
    }

    public static Vector2 ToPixels(Vector2 point) => Corner + new Vector2(point.X + Width / 2, Height / 2 - point.Y) * Scale;
}
