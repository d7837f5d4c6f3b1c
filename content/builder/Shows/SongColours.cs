using Content.Music;
using DALU2.Live;
using DALU2.Live.ColorV2;

namespace Content.Shows;

/// <summary>Which of the song's colours lead. They run into each other within a beat.</summary>
sealed class SongColours : ShowPart
{
    /// <summary>As light.</summary>
    readonly record struct Mix(Vector3 Light, Vector3 Second, Vector3 Night);

    /// <summary>Before a brighter night the instructor would no longer stand out.</summary>
    const float BrightestNight = .068f;

    static readonly Dictionary<string, Func<Mix, Mix>> Moods = new()
    {
        ["main"] = static mix => mix,
        ["swap"] = static mix => new(mix.Second, mix.Light, Tinted(mix)),
        ["one"] = static mix => mix with { Second = Vector3.Lerp(mix.Light, Vector3.One, .35f) },
        ["pale"] = static mix => new(Vector3.Lerp(mix.Second, Vector3.One, .6f), Vector3.One, mix.Night * 1.1f),
        ["deep"] = static mix => new(mix.Light * .38f, mix.Second * .65f, mix.Night * .75f),
    };

    public override IEnumerable<string> OwnWords => Moods.Keys;

    public override string Usual(Section section) => section.Energy switch { 1 => "deep", 2 => section.IsBuild ? "one" : "main", 3 => "main", _ => "swap" };

    public override IEnumerable<Track> Write(Show show) =>
        [Write(show, "Light", static mix => mix.Light), Write(show, "SecondLight", static mix => mix.Second), Write(show, "Night", static mix => mix.Night)];

    /// <summary>Keeps a colour through each section, and runs to the next one while that begins.</summary>
    ColorTimelineTrack Write(Show show, string name, Func<Mix, Vector3> which)
    {
        var track = new ColorTimelineTrack { Name = name };
        Color? before = null;
        foreach (var cue in show.Cues)
        {
            var light = which(MixOf(show, cue));
            var color = new Color(light.X, light.Y, light.Z).ToGamma();
            double way = before == null || before == color ? 0 : show.Beat;
            if (way > 0)
                track.Add(cue.Start, way, new ColorTimelineClip
                {
                    Colors = [before!.Value, color],
                    Animation = new() { AdjustType = LightObjectAnimationAdjustType.Clip, BlendType = LightObjectAnimationBlendType.SineInOut },
                });
            track.Add(cue.Start + way, cue.Seconds - way, new ColorTimelineClip { Colors = [color] });
            before = color;
        }
        return track;
    }

    Mix MixOf(Show show, ShowCue cue)
    {
        var colours = show.Colours;
        bool hasOwnSecond = cue.Energy == 5 && colours.Length > 3;
        var mix = new Mix(Read(colours[0]), Read(colours[hasOwnSecond ? 3 : 1]), Read(colours[2]));
        if (show.IsEvening) return mix;
        mix = Moods[cue.Words[this]](mix);
        return mix with { Night = mix.Night * MathF.Min(1, BrightestNight / Vector3.Dot(mix.Night, new(.2126f, .7152f, .0722f))) };
    }

    /// <summary>The night takes a little of the light that suits it: opposite colours would turn it grey.</summary>
    static Vector3 Tinted(Mix mix)
    {
        Vector3 one = Vector3.Lerp(mix.Night, mix.Light * .22f, .38f), other = Vector3.Lerp(mix.Night, mix.Second * .22f, .38f);
        return Saturation(one) >= Saturation(other) ? one : other;

        static float Saturation(Vector3 light) => 1 - MathF.Min(light.X, MathF.Min(light.Y, light.Z)) / MathF.Max(light.X, MathF.Max(light.Y, light.Z));
    }

    static Vector3 Read(Color color) => color.ToLinear() is var light ? new(light.R, light.G, light.B) : default;
}
