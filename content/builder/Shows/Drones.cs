using System.Globalization;
using System.Text;
using Engine;
using SkiaSharp;
using Drawing = Content.Pictures.Drawing;

namespace Content.Shows;

/// <summary>At the end of each song drones rise behind the arch and draw what is on its jacket.</summary>
sealed class Drones : ShowPart
{
    public const string Jackets = "content/pictures/jackets.txt";
    const string Ring = "<DroneFormation Type='Disk' Count='45, 4, 1' Interval='1.2, 0.5, 0' />";

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) yield break;
        var track = new ShowTrack("DroneFormation", "Drones");
        var last = show.Cues.Last(cue => cue.Energy == show.Cues.Max(c => c.Energy));
        double start = last.Start + 4 * show.Beat, way = 8 * show.Beat;
        string shapes = $"<Formations> {Ring} <DroneFormation Asset='{PathOf(show.Song.Id)}' /> </Formations>";
        track.Tell(start, way, $"", $"<Animation AdjustType='Clip' BlendType='SineInOut' /> {shapes}");
        track.Tell(start + way, show.Cues[^1].End - start - way, $"ManualTime='1'", $"<Animation AdjustType='Manual' /> {shapes}");
        yield return track;
    }

    static string PathOf(int song) => $"Shows/Drones/{song}";

    /// <summary>The jacket without its ground, as points of its colours.</summary>
    public static void Draw(AssetPack pack, IEnumerable<int> songs)
    {
        var drawings = Drawing.Read(Repository.PathOf(Jackets)).ToDictionary(drawing => drawing.Name);
        foreach (int song in songs)
        {
            using var picture = drawings[$"live_select/square1/live_select_square1_{song}"].WithoutGround().Draw(Find);
            using var pixels = SKBitmap.FromImage(picture);
            var points = Points(pixels).ToList();
            pack.Add(PathOf(song), AssetType.Markup, Encoding.UTF8.GetBytes(string.Create(CultureInfo.InvariantCulture,
                $"<DroneFormationAsset _positions='{Write(points.Select(p => p.Place))}' _data='{Write(points.Select(p => p.Light))}' />")));
        }

        SKImage Find(string name) => drawings[name].Draw(Find);

        static string Write(IEnumerable<Vector3> values) => string.Join(' ', values.Select(v => string.Create(CultureInfo.InvariantCulture, $"{v.X:0.##},{v.Y:0.##},{v.Z:0.##}")));
    }

    /// <summary>In rows that are shifted against each other; x and y from -1 to 1.</summary>
    static IEnumerable<(Vector3 Place, Vector3 Light)> Points(SKBitmap picture)
    {
        const int Rows = 17;
        float step = (float)picture.Height / Rows;
        for (int row = 0; row < Rows; row++)
            for (float x = row % 2 * step / 2 + step / 4; x < picture.Width; x += step)
            {
                float y = (row + .5f) * step;
                var pixel = picture.GetPixel((int)x, (int)y);
                if (pixel.Alpha < 160) continue;
                var light = new Color(pixel.Red / 255f, pixel.Green / 255f, pixel.Blue / 255f).ToLinear();
                // The viewer looks against the stage's own direction.
                yield return (new(1 - x / picture.Width * 2, 1 - y / picture.Height * 2, 0), Vector3.Max(new(light.R, light.G, light.B), new(.06f, .07f, .16f)));
            }
    }
}
