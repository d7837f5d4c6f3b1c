using System.Globalization;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Content.Pictures;

/// <summary>
/// A picture written down as shapes, one line each, from back to front:
/// <code>
/// picture live_select/square1/live_select_square1_17 256x256
/// fill 2389FA>0B55E6 b 0 0 256 256 0      a colour from the shape's top to its foot; "b" is a box: x y width height radius
/// line FFFFFF 6 c 128 128 40|M20 30L60 30 "c" is a circle: x y radius; everything else is a path in SVG's notation
/// text FFFFFF 40 128 200 ことば            its middle and baseline
/// shape wing M0 0L40 10L0 20Z             from here on "@wing" stands for these shapes
/// lean 9                                  what follows leans to the right;
/// move 10 20, turn 15, size 2             or is moved, turned, or larger
/// cut c 128 128 100                       what follows is only seen within this shape
/// put star 200 60 .5 20                   another picture's middle comes here: x y, scale, degrees
/// </code>
/// </summary>
public sealed partial class PictureDrawing
{
    readonly List<string> steps;

    public PictureDrawing(string name, SKSizeI size, params IEnumerable<string> steps) => (Name, Size, this.steps) = (name, size, [.. steps]);

    public string Name { get; }

    public SKSizeI Size { get; }

    /// <summary>A picture is wanted in the game when its name is a path; others are parts.</summary>
    public bool IsPart => !Name.Contains('/');

    /// <exception cref="FormatException">Names the file and the line.</exception>
    public static IEnumerable<PictureDrawing> Read(string file)
    {
        PictureDrawing? drawing = null;
        int number = 0;
        foreach (string line in File.ReadLines(file))
        {
            number++;
            string text = line.Split("//")[0].Trim();
            if (text == "") continue;
            if (text.StartsWith("picture ", StringComparison.Ordinal))
            {
                if (drawing != null) yield return drawing;
                string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
                int[] size = [.. words[2].Split('x').Select(n => int.Parse(n, CultureInfo.InvariantCulture))];
                drawing = new(words[1], new(size[0], size[1]));
            }
            else (drawing ?? throw new FormatException($"{file}, line {number}: a shape before the first picture.")).steps.Add(text);
        }
        if (drawing != null) yield return drawing;
    }

    /// <param name="others">Gives pictures that this one contains, by their names.</param>
    public byte[] ToPng(Func<string, SKImage> others)
    {
        using var image = Draw(others);
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    public SKImage Draw(Func<string, SKImage> others)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Size.Width, Size.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        var shapes = new Dictionary<string, string>();
        foreach (string step in steps)
        {
            try
            {
                string written = NamedShape().Replace(step, match => shapes[match.Groups[1].Value]);
                if (written.Split(' ', 3) is ["shape", var name, var shape]) shapes[name] = shape;
                else Draw(surface.Canvas, written, others);
            }
            catch (Exception e) when (e is FormatException or IndexOutOfRangeException or KeyNotFoundException)
            {
                throw new FormatException($"{Name}: \"{step}\": {e.Message}", e);
            }
        }
        return surface.Snapshot();
    }

    static void Draw(SKCanvas canvas, string step, Func<string, SKImage> others)
    {
        string[] words = step.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        using var paint = new SKPaint { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
        switch (words[0])
        {
            case "fill":
                DrawShapes(canvas, words[2..], paint, words[1]);
                break;
            case "line":
                (paint.Style, paint.StrokeWidth) = (SKPaintStyle.Stroke, Number(words[2]));
                DrawShapes(canvas, words[3..], paint, words[1]);
                break;
            case "text":
                using (var font = new SKFont(Typefaces.ForDrawing((int)SKFontStyleWeight.Black), Number(words[2])) { Subpixel = true })
                {
                    paint.Color = ColorOf(words[1]);
                    canvas.DrawText(string.Join(' ', words[5..]), Number(words[3]), Number(words[4]), SKTextAlign.Center, font, paint);
                }
                break;
            case "cut":
                using (var shape = ShapeOf(string.Join(' ', words[1..]))) canvas.ClipPath(shape, antialias: true);
                break;
            case "lean":
                canvas.Skew(-MathF.Tan(Number(words[1]) * MathF.PI / 180), 0);
                break;
            case "move":
                canvas.Translate(Number(words[1]), Number(words[2]));
                break;
            case "turn":
                canvas.RotateDegrees(Number(words[1]));
                break;
            case "size":
                canvas.Scale(Number(words[1]));
                break;
            case "put":
                using (new SKAutoCanvasRestore(canvas))
                {
                    var image = others(words[1]);
                    canvas.Translate(Number(words[2]), Number(words[3]));
                    if (words.Length > 5) canvas.RotateDegrees(Number(words[5]));
                    if (words.Length > 4) canvas.Scale(Number(words[4]));
                    canvas.DrawImage(image, -image.Width / 2f, -image.Height / 2f, new SKSamplingOptions(SKCubicResampler.Mitchell), paint);
                }
                break;
            default:
                throw new FormatException("An unknown step.");
        }
    }

    static void DrawShapes(SKCanvas canvas, string[] words, SKPaint paint, string color)
    {
        foreach (string piece in string.Join(' ', words).Split('|'))
        {
            using var path = ShapeOf(piece.Trim());
            string[] ends = color.Split('>');
            if (ends.Length == 1) paint.Color = ColorOf(color);
            else
            {
                var bounds = path.Bounds;
                paint.Shader = SKShader.CreateLinearGradient(new(0, bounds.Top), new(0, bounds.Bottom), [.. ends.Select(ColorOf)], SKShaderTileMode.Clamp);
            }
            canvas.DrawPath(path, paint);
        }
    }

    public static SKPath ShapeOf(string piece)
    {
        if (piece[0] is not ('b' or 'c')) return SKPath.ParseSvgPathData(piece) ?? throw new FormatException("No path.");
        float[] n = [.. piece[1..].Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Number)];
        using var path = new SKPathBuilder();
        if (piece[0] == 'c') path.AddCircle(n[0], n[1], n[2]);
        else path.AddRoundRect(new SKRoundRect(SKRect.Create(n[0], n[1], n[2], n[3]), n[4]));
        return path.Detach();
    }

    [GeneratedRegex(@"@(\w+)")]
    private static partial Regex NamedShape();

    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);

    static SKColor ColorOf(string hex) => hex.Length == 8 ? SKColor.Parse($"#{hex[6..]}{hex[..6]}") : SKColor.Parse("#" + hex);
}
