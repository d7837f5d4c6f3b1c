using Content.Music;
using DALU2.Live;
using DALU2.Live.Drone;
using SkiaSharp;
using PictureDrawing = Content.Pictures.PictureDrawing;

namespace Content.Shows;

/// <summary>At the end of each song drones rise behind the arch and draw a picture of it.</summary>
sealed class Drones : ShowPart
{
    const string Pictures = "content/shows/drones.txt";
    const int Rings = 4;

    /// <summary>On a sheet 200 wide and 80 high, to metres from its middle.</summary>
    const float Width = 200, Height = 80, Scale = 2 / Height;

    readonly record struct Drone(Vector3 Place, Vector3 Light);

    readonly Lazy<Dictionary<int, Drone[]>> pictures = new(static () => Read(TextLine.Read(Pictures)));

    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) yield break;
        var picture = pictures.Value.GetValueOrDefault(show.Song.Id) ?? throw show.Song.Line.Wrong($"{Pictures} has no picture for this song");
        var track = new DroneFormationTimelineTrack { Name = "Drones" };
        var last = show.Cues.Last(cue => cue.Energy == show.Cues.Max(c => c.Energy));
        double start = last.Start + 4 * show.Beat, way = 8 * show.Beat;
        int count = (picture.Length + Rings - 1) / Rings;
        DroneFormation nobody = new() { Type = DroneFormationType.Disk, Count = default }, drawn = new() { Asset = new() { Name = PathOf(show.Song.Id) } },
            waiting = new() { Type = DroneFormationType.Disk, Count = new(count, Rings, 1), Interval = new(1.2f, .5f, 0) };
        track.Add(0, start, new DroneFormationTimelineClip { Formations = [nobody] });
        track.Add(start, way, new DroneFormationTimelineClip
        {
            Formations = [waiting, drawn],
            Animation = new() { AdjustType = LightObjectAnimationAdjustType.Clip, BlendType = LightObjectAnimationBlendType.SineInOut },
        });
        track.Add(start + way, show.Cues[^1].End - start - way, new DroneFormationTimelineClip
        {
            Formations = [waiting, drawn], Animation = new() { AdjustType = LightObjectAnimationAdjustType.Manual }, ManualTime = 1,
        });
        yield return track;
    }

    static string PathOf(int song) => $"Shows/Drones/{song}";

    public override void Ship(AssetPack pack)
    {
        foreach (var (song, drones) in pictures.Value)
        {
            var formation = new DroneFormationAsset([.. drones.Select(drone => drone.Place)], [.. drones.Select(drone => drone.Light)]);
            pack.AddMarkup(PathOf(song), Markup.WriteBriefly(formation));
        }
    }

    static Dictionary<int, Drone[]> Read(List<TextLine> lines)
    {
        var pictures = new Dictionary<int, Drone[]>();
        int song = 0;
        foreach (var line in lines)
            if (line.Keyword == "drones") pictures[song = line.Whole(1)] = [];
            else if (line.Keyword == "line")
                pictures[song] = [.. pictures[song], .. Draw(Color.Parse(line.Word(1)), (float)line.Value(2), string.Join(' ', line.Words[3..]))];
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
                    if (way.GetPosition(way.Length * i / steps, out var place))
                        yield return new(new((Width / 2 - place.X) * Scale, (Height / 2 - place.Y) * Scale, 0), new(light.R, light.G, light.B));
            }
            while (way.NextContour());
        }
    }
}
