/*
 * Scatters forty tinted pictures round an upright axis and turns them together. Build has
 * DrawSheet paint four white shapes side by side into one texture, then gives each sprite the
 * sheet and the name of its part. The sprites are children of the turning object, so each needs
 * only a place of its own.
 */
using SkiaSharp;

namespace Gallery;

public sealed class Sprites : EngineExhibit
{
    /// <summary>
    /// The order is that of the drawings in DrawSheet: a name's index times 128 is the left edge of
    /// its cell.
    /// </summary>
    static readonly string[] Shapes = ["ball", "tile", "leaf", "ring"];

    public override string About => "Pictures in the world, upright and seen from both sides. All lie on one sheet.";

    public override Task Build()
    {
        AddCamera(new(0, 1.5f, -7));
        var ring = new SceneObject("Ring").Add<Transforms.Spin>().Transform;
        var sheet = DrawSheet();
        Color[] colors = [Yellow, Coral, Mint, Color.White, Blue];
        for (int i = 0; i < 40; i++)
        {
            var sprite = new SceneObject(Shapes[i % 4], ring).Add<SpriteRenderer>();
            (sprite.Sheet, sprite.Part, sprite.Height, sprite.Color) = (sheet, Shapes[i % 4], .5f, colors[i % 5]);
            // Steps of 2.4 radians, about 137.5 degrees, keep neighbours in the list apart while
            // the radius grows from .5 to 2.84.
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            float far = .5f + i * .06f;
            sprite.Transform.LocalPosition = new(sin * far, MathF.Sin(i * 1.7f) * 1.2f, cos * far);
        }
        return Task.CompletedTask;
    }

    static SpriteSheet DrawSheet()
    {
        using var picture = new SKBitmap(512, 128);
        using var canvas = new SKCanvas(picture);
        using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
        canvas.DrawCircle(64, 64, 56, paint);
        canvas.DrawRoundRect(140, 12, 104, 104, 24, 24, paint);
        using var leaf = SKPath.ParseSvgPathData("M320 8C380 50 370 100 320 120C270 100 260 50 320 8Z");
        canvas.DrawPath(leaf, paint);
        (paint.Style, paint.StrokeWidth) = (SKPaintStyle.Stroke, 22);
        canvas.DrawCircle(448, 64, 44, paint);
        return new()
        {
            Texture = Texture.Decode(picture.ToPng(), "sheet"),
            Sprites = [.. Shapes.Select((name, i) => new SheetPart { Name = name, X = i * 128, Width = 128, Height = 128 })],
        };
    }
}
