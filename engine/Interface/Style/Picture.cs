using SkiaSharp;

namespace Engine;

/// <summary>An encoded picture (PNG, WebP, JPEG). It is scaled once to the size in which it is shown.</summary>
public sealed class Picture : Sprite
{
    readonly ReadOnlyMemory<byte> encoded;
    readonly WeakReference<SKImage> decoded = new(null!);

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
        brush.Drawing((this, use.Radius, use.Slices), area, use.Tint, (Picture: this, use.Radius, use.Slices), static (canvas, size, of) =>
        {
            var room = new SKRect(0, 0, size.X, size.Y);
            if (of.Radius > 0) canvas.ClipRoundRect(new SKRoundRect(room, of.Radius), antialias: true);
            of.Picture.Draw(canvas, room, of.Slices);
        }, use.Share);
    }

    void Draw(SKCanvas canvas, SKRect room, Vector4 slices)
    {
        var image = Decode();
        using var paint = new SKPaint { IsAntialias = true };
        var middle = new SKRectI((int)slices.X, (int)slices.Y, Width - (int)slices.Z, Height - (int)slices.W);
        if (slices != default) canvas.DrawImageNinePatch(image, middle, room, SKFilterMode.Linear, paint);
        else canvas.DrawImage(image, room, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
    }

    SKImage Decode()
    {
        if (decoded.TryGetTarget(out var image)) return image;
        using var data = SKData.CreateCopy(encoded.Span);
        image = SKImage.FromEncodedData(data).ToRasterImage(true);
        decoded.SetTarget(image);
        return image;
    }
}
