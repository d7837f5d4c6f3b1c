using Content.Music;
using SkiaSharp;
using static System.FormattableString;
using PictureDrawing = Content.Pictures.PictureDrawing;

namespace Content.Shows;

/// <summary>At the end of each song drones rise behind the arch and draw a picture of it.</summary>
sealed class Drones : ShowPart
{
    const string Pictures = "content/shows/drones.txt", Nobody = "<DroneFormation Type='Disk' Count='0, 0, 0' />";
    const int Rings = 4;

    /// <summary>On a sheet 200 wide and 80 high, to metres from its middle.</summary>
    const float Width = 200, Height = 80, Scale = 2 / Height;

    readonly record struct Drone(Vector3 Place, Vector3 Light);

    readonly Lazy<Dictionary<int, Drone[]>> pictures = new(static () => Read(TextLine.Read(Pictures)));

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) yield break;
        var picture = pictures.Value.GetValueOrDefault(show.Song.Id) ?? throw show.Song.Line.Wrong($"{Pictures} has no picture for this song");
        var track = new ShowTrack("DroneFormation", "Drones");
        var last = show.Cues.Last(cue => cue.Energy == show.Cues.Max(c => c.Energy));
        double start = last.Start + 4 * show.Beat, way = 8 * show.Beat;
        int count = (picture.Length + Rings - 1) / Rings;
        string shapes = $"<Formations> <DroneFormation Type='Disk' Count='{count}, {Rings}, 1' Interval='1.2, 0.5, 0' /> <DroneFormation Asset='{PathOf(show.Song.Id)}' /> </Formations>";
        track.Tell(0, start, parts: $"<Animation AdjustType='None' /> <Formations> {Nobody} </Formations>");
        track.Tell(start, way, parts: $"<Animation AdjustType='Clip' BlendType='SineInOut' /> {shapes}");
        track.Tell(start + way, show.Cues[^1].End - start - way, $"ManualTime='1'", $"<Animation AdjustType='Manual' /> {shapes}");
        yield return track;
    }

    static string PathOf(int song) => $"Shows/Drones/{song}";

    public override void Ship(AssetPack pack)
    {
        foreach (var (song, drones) in pictures.Value)
            pack.AddMarkup(PathOf(song),
                $"<DroneFormationAsset _positions='{Write(drones.Select(drone => drone.Place))}' _data='{Write(drones.Select(drone => drone.Light))}' />");

        static string Write(IEnumerable<Vector3> values) => string.Join(' ', values.Select(v => Invariant($"{v.X:0.###},{v.Y:0.###},{v.Z:0.###}")));
    }

    static Dictionary<int, Drone[]> Read(List<TextLine> lines)
    {
        var pictures = new Dictionary<int, Drone[]>();
        int song = 0;
        foreach (var line in lines)
            if (line.Keyword == "drones") pictures[song = line.Whole(1)] = [];
            else if (line.Keyword == "line") pictures[song] = [.. pictures[song], .. Draw(Color.Parse(line.Word(1)), (float)line.Value(2), string.Join(' ', line.Words[3..]))];
            else throw line.Wrong("a line of light begins with \"line\"");
        return pictures;
    }

    /// <summary>Evenly along each shape, from its one end to the other.</summary>
    static IEnumerable<Drone> Draw(Color color, float distance, string shapes)
    {
        var light = color.ToLinear();
        foreach (string shape in shapes.Split('|'))
        {
            using var path = PictureDrawing.ShapeOf(shape.Trim());
            using var way = new SKPathMeasure(path);
            do
            {
                int steps = Math.Max(1, (int)MathF.Round(way.Length / distance));
                for (int i = 0; i < (way.IsClosed ? steps : steps + 1); i++)
                    // The viewer looks against the stage's own direction.
                    if (way.GetPosition(way.Length * i / steps, out var place)) yield return new(new((Width / 2 - place.X) * Scale, (Height / 2 - place.Y) * Scale, 0), new(light.R, light.G, light.B));
            }
            while (way.NextContour());
        }
    }
}
