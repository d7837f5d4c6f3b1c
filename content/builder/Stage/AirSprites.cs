/*
 * Paints small pictures as vector shapes into one transparent atlas, then hands a pack the PNG and
 * the markup that tells where each picture lies in it. AddTo drives it all: it has equal cells
 * packed, fits the canvas to one cell after another and calls that picture's delegate from All.
 * The delegates know nothing of pixels or cells; they only layer shapes through the helpers, later
 * ones over earlier ones. A new entry in All is packed, drawn and listed without further changes.
 */
using System.Text;
using SkiaSharp;
using Tavit;

namespace Content.Stage;

/// <summary>What flies, falls and rises round the instructor, painted in white and greys: the stage colours it.</summary>
static class AirSprites
{
    /// <summary>
    /// The packer gets cells of 96 + 2 = 98 pixels, but a picture fills only the upper left 96. The
    /// clear rest keeps texture filtering from mixing in a neighbour.
    /// </summary>
    const int Side = 96, Gap = 2;

    static readonly SKColor White = SKColors.White, Light = new(0xE4, 0xE6, 0xEE), Shade = new(0xB4, 0xBA, 0xCC), Dark = new(0x7C, 0x82, 0x9A);

    /// <summary>Each is drawn from (-1, -1) at the upper left to (1, 1).</summary>
    static readonly (string Name, Action<SKCanvas> Draw)[] All =
    [
        ("Paper", c => Fill(c, "M -.8 -.5 L .7 -.62 L .8 .5 L -.7 .62 Z", White)),
        ("Plane", c =>
        {
            // Both wings share the corners (-.3, .12) and (.95, -.05), so they meet along the
            // fold; move these together.
            Fill(c, "M -.95 -.35 L .95 -.05 L -.3 .12 Z", White);
            Fill(c, "M -.3 .12 L .95 -.05 L -.1 .6 Z", Light);
            Fill(c, "M -.55 .02 L -.3 .12 L -.18 .5 L -.42 .28 Z", Shade);
        }),
        ("Bubble", c =>
        {
            Disc(c, 0, 0, .86, White.WithAlpha(34));
            Ring(c, 0, 0, .84, .07f, White.WithAlpha(170));
            Ring(c, 0, 0, .66, .05f, White.WithAlpha(60));
            Fill(c, "M -.55 -.42 Q -.4 -.62 -.14 -.66 Q -.3 -.46 -.45 -.3 Z", White.WithAlpha(235));
            Disc(c, .42, .44, .08, White.WithAlpha(190));
        }),
        ("Feather", c =>
        {
            Fill(c, "M -.1 .95 Q -.62 .2 -.32 -.5 Q -.1 -.95 .2 -.95 Q .55 -.5 .38 .1 Q .22 .62 -.1 .95 Z", White);
            Line(c, "M -.12 .98 Q -.06 0 .18 -.8", .05f, Shade);
            // Clear erases whatever the colour, cutting a notch into the vane, so it has to come
            // after the white fill.
            Fill(c, "M -.44 .12 L -.12 .2 L -.42 .3 Z", SKColors.Transparent, SKBlendMode.Clear);
        }),
        ("Drop", c => Fill(c, "M 0 -.95 Q .12 .2 .1 .8 Q 0 .98 -.1 .8 Q -.12 .2 0 -.95 Z", White.WithAlpha(200))),
        ("Star", c => Fill(c, "M 0 -.95 Q .08 -.08 .95 0 Q .08 .08 0 .95 Q -.08 .08 -.95 0 Q -.08 -.08 0 -.95 Z", White)),
        ("Button", c =>
        {
            Disc(c, 0, 0, .9, Light);
            Ring(c, 0, 0, .72, .1f, Shade);
            foreach (var (x, y) in new[] { (-.2, -.2), (.2, -.2), (-.2, .2), (.2, .2) }) Disc(c, x, y, .11, Dark);
        }),
        ("Petal", c =>
        {
            Fill(c, "M 0 .92 Q -.8 .2 -.5 -.55 Q -.3 -.95 0 -.62 Q .3 -.95 .5 -.55 Q .8 .2 0 .92 Z", White);
            Fill(c, "M 0 .92 Q -.28 .3 0 -.2 Q .28 .3 0 .92 Z", Light);
        }),
        ("Spark", c => Glow(c, 1)),
        ("Leaf", c =>
        {
            Fill(c, "M 0 -.95 Q .75 -.35 .42 .3 Q .25 .62 0 .7 Q -.25 .62 -.42 .3 Q -.75 -.35 0 -.95 Z", White);
            // The middle vein runs on to .95 while the blade ends at .7: the rest is the stalk.
            Line(c, "M 0 -.7 L 0 .95 M 0 .1 L .3 -.2 M 0 .1 L -.3 -.2", .06f, Shade);
        }),
        ("Lantern", c =>
        {
            Glow(c, .45f);
            Fill(c, "M -.36 -.5 Q -.62 0 -.36 .42 L .36 .42 Q .62 0 .36 -.5 Z", White);
            Fill(c, "M -.3 .42 L .3 .42 L .26 .52 L -.26 .52 Z", Shade);
        }),
        ("Steam", c => Glow(c, .8f)),
    ];

    static void Fill(SKCanvas canvas, string path, SKColor color, SKBlendMode mode = SKBlendMode.SrcOver)
    {
        using var shape = SKPath.ParseSvgPathData(path);
        using var paint = new SKPaint { Color = color, IsAntialias = true, BlendMode = mode };
        canvas.DrawPath(shape, paint);
    }

    static void Line(SKCanvas canvas, string path, float width, SKColor color)
    {
        using var shape = SKPath.ParseSvgPathData(path);
        using var paint = new SKPaint { Color = color, IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width, StrokeCap = SKStrokeCap.Round };
        canvas.DrawPath(shape, paint);
    }

    /// <summary>
    /// Takes doubles so that pictures can pass plain literals such as .86.
    /// </summary>
    static void Disc(SKCanvas canvas, double x, double y, double radius, SKColor color)
    {
        using var paint = new SKPaint { Color = color, IsAntialias = true };
        canvas.DrawCircle((float)x, (float)y, (float)radius, paint);
    }

    /// <summary>
    /// The radius runs to the middle of the stroke: .72 with a width of .1 covers .67 to .77.
    /// </summary>
    static void Ring(SKCanvas canvas, double x, double y, double radius, float width, SKColor color)
    {
        using var paint = new SKPaint { Color = color, IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width };
        canvas.DrawCircle((float)x, (float)y, (float)radius, paint);
    }

    /// <summary>
    /// Strength goes from 0 to 1 and scales the alphas, cut to whole numbers: .45 gives 114 in the
    /// middle and 31 at .4 of the radius.
    /// </summary>
    static void Glow(SKCanvas canvas, float strength)
    {
        using var light = SKShader.CreateRadialGradient(
            new(0, 0), 1, [White.WithAlpha((byte)(255 * strength)), White.WithAlpha((byte)(70 * strength)), White.WithAlpha(0)],
            [0, .4f, 1], SKShaderTileMode.Clamp);
        // The corners lie beyond radius 1, where Clamp goes on with the clear last colour, so the
        // square's edges don't show.
        using var paint = new SKPaint { Shader = light };
        canvas.DrawRect(-1, -1, 2, 2, paint);
    }

    public static void AddTo(AssetPack pack)
    {
        // Each rectangle carries its sprite along, so name and drawing stay with their position in
        // whatever order they return.
        var (size, sprites) = RectPacking.PackRects(
            All.Select(sprite => new RectPacking.IdentifiedRect<(string Name, Action<SKCanvas> Draw)>(sprite, Side + Gap, Side + Gap)));
        using var atlas = new SKBitmap(new SKImageInfo(size.X, size.Y, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(atlas);
        canvas.Clear(SKColors.Transparent);
        var list = new StringBuilder();
        foreach (var sprite in sprites)
        {
            // Top counts downwards, unlike the markup's Y: in an atlas 392 high, top 98 becomes
            // 392 - 98 - 96 = 198.
            var (left, top) = sprite.Position;
            // Without Save and Restore, clips would intersect and shifts add up from sprite to
            // sprite.
            canvas.Save();
            canvas.ClipRect(new(left, top, left + Side, top + Side));
            canvas.Translate(left + Side / 2f, top + Side / 2f);
            // Scaling by 47 instead of 48 leaves a pixel at each side for soft edges: -1 to 1
            // lands on 1 to 95. It follows the shift, which would otherwise be scaled too.
            canvas.Scale(Side / 2f - 1);
            sprite.Identifier.Draw(canvas);
            canvas.Restore();
            // Parts count from the bottom.
            list.Append($"<SheetPart Name='{sprite.Identifier.Name}' X='{left}' Y='{size.Y - top - Side}' Width='{Side}' Height='{Side}' />");
        }
        // Encode reads the bitmap beneath the canvas, so all drawing must have arrived there.
        canvas.Flush();
        using var png = atlas.Encode(SKEncodedImageFormat.Png, 100);
        pack.Add("Stage/AirAtlas", AssetType.Picture, png.ToArray());
        // Texture has to repeat the name under which the PNG was added.
        pack.AddMarkup("Stage/AirAtlasSprites", $"<LiveSpriteAtlasAsset Texture='Stage/AirAtlas'> <Sprites> {list} </Sprites> </LiveSpriteAtlasAsset>");
    }
}
