using Engine;
using SkiaSharp;

namespace Content.Motions;

/// <summary>A clip as pictures in a row, all at the same scale.</summary>
sealed class FilmStrip
{
    const float Caption = 16, Margin = .16f;

    readonly AnimationClip clip;
    readonly ClipPlayer player;
    readonly float[] times;
    readonly SkeletonPose[] poses;
    readonly float yaw, scale;
    readonly SKRect bounds;

    public float CellWidth => bounds.Width;
    public float Width => CellWidth * poses.Length;
    public float Height => bounds.Height + Caption;

    /// <param name="yaw">Degrees around the figure: 0 from the front, 90 from its left.</param>
    /// <param name="scale">Pixels for a metre.</param>
    public FilmStrip(AnimationClip clip, int phases, float yaw, float scale)
    {
        (this.clip, this.yaw, this.scale, player) = (clip, yaw, scale, new(clip));
        times = [.. Enumerable.Range(0, phases).Select(i => clip.Length * i / (clip.Loop ? phases : phases - 1))];
        poses = [.. times.Select(player.At)];
        var view = new View(yaw, scale, default, default);
        var points = poses.SelectMany(p => p.World().Joints).Select(view.Project).ToArray();
        float margin = Margin * scale;
        bounds = new(points.Min(p => p.X) - margin, points.Min(p => p.Y) - margin, points.Max(p => p.X) + margin, points.Max(p => p.Y) + margin / 2);
    }

    public void Draw(SKCanvas canvas, float left, float top)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = new(0xFFE9EDF5) };
        canvas.DrawRect(left, top, Width, Height, paint);
        for (int i = 0; i < poses.Length; i++)
        {
            var middle = new SKPoint(left + CellWidth * i - bounds.Left, top + Caption - bounds.Top);
            Mannequin.Draw(canvas, new(yaw, scale, default, middle), poses[i], Face(times[i]));
        }
        using var font = new SKFont(SKTypeface.Default, 12);
        paint.Color = new(0xFF30384A);
        canvas.DrawText($"{clip.Name}  {clip.Length:0.0} s", left + 4, top + 13, SKTextAlign.Left, font, paint);
    }

    (float Closed, float Open) Face(float time)
    {
        float glad = player.Shape("M_Eye_B_Def", "glad", time), effort = player.Shape("M_Eye_B_Def", "effort", time);
        float closed = MathF.Min(1, glad + effort + player.Shape("M_Eye_B_Def", "blink", time));
        return (closed, glad + .5f * effort + .4f * player.Shape("M_Mth_B_Def", "smile", time) + player.Shape("M_Mth_B_Def", "surprise", time));
    }

    /// <summary>Strips side by side and below each other, in a picture of at most the given width.</summary>
    public static void Save(IEnumerable<FilmStrip> strips, float width, string path)
    {
        const float Gap = 4;
        var places = new List<(FilmStrip Strip, float Left, float Top)>();
        float left = 0, top = 0, rowHeight = 0, right = 0;
        foreach (var strip in strips)
        {
            if (left > 0 && left + strip.Width > width) (left, top, rowHeight) = (0, top + rowHeight + Gap, 0);
            places.Add((strip, left, top));
            left += strip.Width + Gap;
            (rowHeight, right) = (MathF.Max(rowHeight, strip.Height), MathF.Max(right, left));
        }
        using var bitmap = new SKBitmap((int)right, (int)(top + rowHeight));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.White);
        foreach (var (strip, x, y) in places) strip.Draw(canvas, x, y);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var file = File.Create(path);
        bitmap.Encode(file, SKEncodedImageFormat.Png, 100);
    }
}
