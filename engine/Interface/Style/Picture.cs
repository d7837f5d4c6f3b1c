using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>
/// An encoded picture (PNG, WebP, JPEG). Small ones are scaled once to the size in which they are shown; large ones would leave no room in the
/// atlas, so the graphics card gets them whole.
/// </summary>
public sealed class Picture : Sprite
{
    /// <summary>Pixels on the screen.</summary>
    const float LargeArea = 500 * 500;
    readonly ReadOnlyMemory<byte> encoded;
    readonly WeakReference<SKImage> decoded = new(null!);
    readonly WeakReference<OwnTexture> seen = new(null!);
    /// <summary>Shares of the picture, from the upper left corner.</summary>
    Rect seenArea;

    /// <exception cref="InvalidDataException">The bytes are no picture.</exception>
    public Picture(ReadOnlyMemory<byte> encoded, string name)
    {
        using var data = SKData.CreateCopy(encoded.Span);
        using var codec = SKCodec.Create(data) ?? throw new InvalidDataException($"\"{name}\" is no picture.");
        (this.encoded, Name, Width, Height) = (encoded, name, codec.Info.Width, codec.Info.Height);
    }

    public int Width { get; }

    public int Height { get; }

    internal override void Draw(Brush brush, Rect area, in SpriteUse use)
    {
        if (area.Width <= 0 || area.Height <= 0) return;
        if (use is { Share: 1, Radius: 0 } && use.Slices == default && area.Width * area.Height * brush.Scale * brush.Scale > LargeArea)
        {
            var texture = FindSeen();
            Vector2 corner = area.Min + seenArea.Min * area.Size, size = seenArea.Size * area.Size;
            brush.Picture(texture, new(corner.X, corner.Y, size.X, size.Y), use.Tint, TextureFit.Stretch);
            return;
        }
        brush.Drawing(KeyOf(use.Radius, use.Slices), area, use.Tint, (this, use.Radius, use.Slices), Paint, use.Share);
    }

    /// <summary>What an image of this size will ask for, unless it is a large one.</summary>
    internal SizedDrawing<(Picture, float, Vector4)> DrawingFor(Vector2 size, float radius, Vector4 slices) =>
        SizedDrawing<(Picture, float, Vector4)>.Of(KeyOf(radius, slices), size, Canvas.Scale, (this, radius, slices), Paint);

    object KeyOf(float radius, Vector4 slices) => DrawingKey.Of((this, radius, slices));

    static void Paint(SKCanvas canvas, Vector2 size, (Picture Picture, float Radius, Vector4 Slices) of)
    {
        var room = new SKRect(0, 0, size.X, size.Y);
        if (of.Radius > 0) canvas.ClipRoundRect(new SKRoundRect(room, of.Radius), antialias: true);
        of.Picture.Draw(canvas, room, of.Slices);
    }

    void Draw(SKCanvas canvas, SKRect room, Vector4 slices)
    {
        var image = Decode();
        using var paint = new SKPaint { IsAntialias = true };
        var middle = new SKRectI((int)slices.X, (int)slices.Y, Width - (int)slices.Z, Height - (int)slices.W);
        if (slices != default) canvas.DrawImageNinePatch(image, middle, room, SKFilterMode.Linear, paint);
        else canvas.DrawImage(image, room, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
    }

    /// <summary>Decodes a large picture ahead, beside the game. It is ready for as long as the result is kept.</summary>
    public Task<object> PrepareAsync() => Task.Run(object () => FindSeen());

    /// <summary>Cut-out figures have wide clear margins, which would cost the card as much time as the figure.</summary>
    OwnTexture FindSeen()
    {
        lock (seen)
        {
            if (seen.TryGetTarget(out var texture)) return texture;
            texture = new(CutOut()) { HasAlpha = true };
            seen.SetTarget(texture);
            return texture;
        }
    }

    Texture CutOut()
    {
        using var data = SKData.CreateCopy(encoded.Span);
        using var bitmap = SKBitmap.Decode(data, new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        var pixels = MemoryMarshal.Cast<byte, uint>(bitmap.GetPixelSpan());
        int top = Math.Max(0, pixels.IndexOfAnyExcept(0u) / Width - 1), bottom = Math.Min(Height, pixels.LastIndexOfAnyExcept(0u) / Width + 2);
        int left = Width - 1, right = 1;
        for (int y = top; y < bottom; y++)
        {
            var row = pixels.Slice(y * Width, Width);
            int first = row.IndexOfAnyExcept(0u);
            // One clear pixel around it makes the edge smooth.
            if (first >= 0) (left, right) = (Math.Clamp(first - 1, 0, left), Math.Clamp(row.LastIndexOfAnyExcept(0u) + 2, right, Width));
        }
        int width = Math.Max(1, right - left), height = bottom - top;
        var rows = new uint[width * height];
        for (int y = 0; y < height; y++) pixels.Slice((top + y) * Width + left, width).CopyTo(rows.AsSpan(y * width));
        seenArea = new((float)left / Width, (float)top / Height, (float)width / Width, (float)height / Height);
        return new(width, height, TextureFormat.Rgba8, MemoryMarshal.AsBytes<uint>(rows)) { Name = Name };
    }

    internal SKImage Decode()
    {
        if (decoded.TryGetTarget(out var image)) return image;
        using var data = SKData.CreateCopy(encoded.Span);
        image = SKImage.FromEncodedData(data).ToRasterImage(true);
        decoded.SetTarget(image);
        return image;
    }
}
