using System.Collections;
using SkiaSharp;

namespace Engine;

/// <summary>A drawing's place in the atlas, in texels, and how far its upper left corner lies from the drawing's origin.</summary>
readonly record struct AtlasPart(int X, int Y, int Width, int Height, int Left, int Top);

/// <summary>
/// One texture that holds every glyph, icon and small picture at exactly the size in which it is shown. Missing ones are drawn by the
/// processor when first asked for. When it is full it begins anew, and graphics that are still visible ask again.
/// </summary>
sealed class Atlas
{
    public const int LongestSide = Width - Gap;
    /// <summary>Soft edges are read from one texel beyond the part, and the card's filter looks at the next one, too.</summary>
    const int Gap = 4;
    const int Width = 2048, MostHeight = 8192;
    readonly Dictionary<object, AtlasPart> parts = [];
    readonly Dictionary<GlyphKey, AtlasPart> glyphs = [];
    SKBitmap sheet = new();
    int shelfX, shelfY, shelfHeight;
    bool isNew = true;

    /// <summary>Holds colours as seen on screen, multiplied by their alpha.</summary>
    public Texture Texture { get; private set; } = NewTexture(2048);

    /// <summary>Grows when parts have lost their place.</summary>
    public int Version { get; private set; }

    public AtlasPart Glyph(in GlyphKey key)
    {
        if (glyphs.TryGetValue(key, out var part)) return part;
        using var outline = key.Face.Outline(key);
        if (!outline.IsEmpty) part = Add(SKRectI.Ceiling(outline.Bounds, true), outline, static (canvas, outline) =>
        {
            using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
            canvas.DrawPath(outline, paint);
        });
        return glyphs[key] = part;
    }

    /// <summary>Any other drawing of a known size in pixels. What the key equals is drawn once.</summary>
    public AtlasPart Drawing<T>(object key, int width, int height, T state, Action<SKCanvas, T> draw)
    {
        if (!parts.TryGetValue(key, out var part)) parts[key] = part = Add(new(0, 0, width, height), state, draw);
        return part;
    }

    /// <summary>Draws beside the game's thread. When the task has ended, the drawing costs nothing any more.</summary>
    public async Task PrepareAsync<T>(SizedDrawing<T> drawing)
    {
        if (parts.ContainsKey(drawing.Key)) return;
        using var ready = await Task.Run(() =>
        {
            var bitmap = new SKBitmap(new SKImageInfo(drawing.Width, drawing.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
            using var canvas = new SKCanvas(bitmap);
            drawing.Draw(canvas);
            return bitmap;
        });
        Drawing(drawing.Key, drawing.Width, drawing.Height, ready, static (canvas, ready) => canvas.DrawBitmap(ready, 0, 0, SKSamplingOptions.Default));
    }

    /// <summary>Everything visible has found room; an overflow after this is an ordinary one.</summary>
    public void Settle() => isNew = false;

    public void Clear()
    {
        parts.Clear();
        glyphs.Clear();
        DrawingKey.ForgetAll();
        (shelfX, shelfY, shelfHeight) = (0, 0, 0);
        Version++;
    }

    AtlasPart Add<T>(SKRectI room, T state, Action<SKCanvas, T> draw)
    {
        // The gap is cleared with it: what lay there before must not shine in.
        int width = room.Width + Gap, height = room.Height + Gap;
        var (x, y) = FindRoom(width, height);
        if (sheet.Width != width || sheet.Height != height)
        {
            sheet.Dispose();
            sheet = new(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        }
        sheet.Erase(SKColors.Transparent);
        using (var canvas = new SKCanvas(sheet))
        {
            canvas.Translate(Gap / 2 - room.Left, Gap / 2 - room.Top);
            draw(canvas, state);
        }
        Texture.Update(x, y, width, height, sheet.GetPixelSpan());
        return new(x + Gap / 2, y + Gap / 2, room.Width, room.Height, room.Left, room.Top);
    }

    (int X, int Y) FindRoom(int width, int height)
    {
        if (width > Width || height > MostHeight) throw new ArgumentException($"{width} x {height} pixels are too many for the atlas.");
        if (shelfX + width > Width) (shelfX, shelfY, shelfHeight) = (0, shelfY + shelfHeight, 0);
        if (shelfY + height > Texture.Height)
        {
            // Full again before the screen was complete: it needs more than there is.
            if ((isNew || height > Texture.Height) && Texture.Height < MostHeight)
            {
                int larger = Texture.Height * 2;
                Texture.Dispose();
                Texture = NewTexture(larger);
            }
            isNew = true;
            Clear();
        }
        int x = shelfX;
        shelfX += width;
        shelfHeight = Math.Max(shelfHeight, height);
        return (x, shelfY);
    }

    static Texture NewTexture(int height) => new(Width, height, TextureFormat.Rgba8) { Name = "Interface atlas" };
}

/// <summary>
/// What drawings are known by. Whatever grows or turns asks for its parts in every frame, so each key is put into an object only once.
/// </summary>
static class DrawingKey
{
    static readonly List<IDictionary> All = [];

    public static object Of<T>(T key) where T : struct => Known<T>.Objects.TryGetValue(key, out object? known) ? known : Known<T>.Objects[key] = key;

    /// <summary>Keys hold on to their pictures, so they go with the drawings.</summary>
    public static void ForgetAll()
    {
        foreach (var objects in All) objects.Clear();
    }

    static class Known<T> where T : struct
    {
        public static readonly Dictionary<T, object> Objects = [];

        static Known() => All.Add(Objects);
    }
}
