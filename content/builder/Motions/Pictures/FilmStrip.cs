/*
 * Renders an animation clip as a row of toon pictures under a caption, and packs such strips into
 * one PNG. The constructor samples the poses and measures them as the camera will see them, so
 * that one cell size and one centre fit the whole row. Draw then renders an actor in these poses,
 * and Save arranges finished strips in rows.
 */
using Content.Cast;
using SkiaSharp;

namespace Content.Motions;

/// <summary>A clip as pictures in a row, all at the same scale.</summary>
/// <param name="Yaw">Degrees around the instructor: 0 from the front, 90 from his left.</param>
/// <param name="Scale">Pixels for a metre.</param>
sealed record Framing(int Phases, float Yaw, float Scale);

sealed class FilmStrip
{
    const int Caption = 16;
    const float Pitch = 6, Margin = .1f, Skull = .13f;
    static readonly string[] Moods = [.. Faces.Moods, "blink"];

    readonly AnimationClip clip;
    readonly Framing framing;
    readonly ClipPlayer player;
    readonly float[] times;
    readonly SkeletonPose[] poses;
    readonly Vector3 middle;
    readonly SKSizeI cell;

    public int Width => cell.Width * poses.Length;
    public int Height => cell.Height + Caption;

    public FilmStrip(AnimationClip clip, Framing framing)
    {
        (this.clip, this.framing, player) = (clip, framing, new(clip));
        int phases = framing.Phases;
        // A loop's end equals its start, so it is left out; other clips show their last moment.
        // Four phases of 2 seconds give 0, 0.5, 1, 1.5 for a loop, otherwise 0, 0.67, 1.33, 2.
        times = [.. Enumerable.Range(0, phases).Select(i => clip.Length * i / (clip.Loop ? phases : phases - 1))];
        poses = [.. times.Select(player.At)];
        // The right factor acts first: yaw about the upright axis, then the camera's tilt.
        var turn = Geometry.About(Vector3.UnitX, -Pitch) * Geometry.About(Vector3.UnitY, framing.Yaw + 180);
        // Starting at 22 cm to both sides keeps a cell at least 0.64 m wide with its margins, even
        // for a narrow pose.
        Vector3 low = new(-.22f, 0, 0), high = new(.22f, 0, 0);
        foreach (var pose in poses)
        {
            var (joints, turns) = pose.World();
            int head = Skeleton.IndexOf("Head");
            foreach (var joint in joints) Include(joint, 0);
            // The joints end below the crown, so a ball around the skull is measured too.
            Include(joints[head] + Vector3.Transform(new(0, .11f, 0), turns[head]), Skull);
        }
        // The box was measured in the camera's axes; the inverse turn brings its middle back into
        // the skeleton's.
        middle = Vector3.Transform((low + high) / 2, Quaternion.Conjugate(turn));
        cell = new((int)((high.X - low.X + 2 * Margin) * framing.Scale), (int)((high.Y - low.Y + 2 * Margin) * framing.Scale));

        void Include(Vector3 point, float radius)
        {
            point = Vector3.Transform(point, turn);
            (low, high) = (Vector3.Min(low, point - new Vector3(radius)), Vector3.Max(high, point + new Vector3(radius)));
        }
    }

    public SKBitmap Draw(Actor actor)
    {
        var strip = new SKBitmap(Width, Height);
        using var canvas = new SKCanvas(strip);
        canvas.Clear(new(0xFFDCE4F0));
        var view = new View(cell.Width, cell.Height)
        {
            Target = Actor.ToCast(middle), Span = cell.Height / framing.Scale * 100, Yaw = framing.Yaw, Pitch = Pitch, FieldOfView = 10,
        };
        for (int i = 0; i < poses.Length; i++)
        {
            using var picture = Studio.ToBitmap(ToonRenderer.Draw(actor.Pose(poses[i], Mood(times[i])), view, 2, 1.3f), cell.Width, cell.Height);
            canvas.DrawBitmap(picture, cell.Width * i, Caption, SKSamplingOptions.Default);
        }
        using var paint = new SKPaint { IsAntialias = true, Color = new(0xFF30384A) };
        using var font = new SKFont(SKTypeface.Default, 12);
        canvas.DrawText($"{clip.Name}  {clip.Length:0.0} s", 4, 13, SKTextAlign.Left, font, paint);
        return strip;
    }

    /// <summary>The strongest expression: pictures show one at a time.</summary>
    string Mood(float time)
    {
        // Each mood is judged by its eye shape at this moment; below 0.3 none is named.
        var (mood, strength) = Moods.Select(m => (m, player.Shape("M_Eye_B_Def", m, time))).MaxBy(m => m.Item2);
        return strength < .3f ? "" : mood;
    }

    /// <summary>Strips side by side and below each other, in a picture of at most the given width.</summary>
    public static void Save(IEnumerable<SKBitmap> strips, int width, string path)
    {
        const int Gap = 4;
        var places = new List<(SKBitmap Strip, int Left, int Top)>();
        int left = 0, top = 0, rowHeight = 0, right = 0;
        foreach (var strip in strips)
        {
            // A strip wider than the page still gets a row, because only a started row can wrap.
            // With width 500 and strips of 240, the second starts at 244 and ends at 484; the
            // third would end at 728 and moves down.
            if (left > 0 && left + strip.Width > width) (left, top, rowHeight) = (0, top + rowHeight + Gap, 0);
            places.Add((strip, left, top));
            left += strip.Width + Gap;
            (rowHeight, right) = (Math.Max(rowHeight, strip.Height), Math.Max(right, left));
        }
        // The picture's size is known only after the strips have been placed, so they stay in
        // memory until here.
        if (places.Count == 0) throw new InvalidDataException("There is no such motion.");
        using var bitmap = new SKBitmap(right, top + rowHeight);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.White);
        foreach (var (strip, x, y) in places)
        {
            canvas.DrawBitmap(strip, x, y, SKSamplingOptions.Default);
            // Save takes over the strips: callers must not use them afterwards.
            strip.Dispose();
        }
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var file = File.Create(path);
        bitmap.Encode(file, SKEncodedImageFormat.Png, 100);
    }
}
