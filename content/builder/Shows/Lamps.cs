using Content.Music;
using DALU2.Live;
using DALU2.Live.LightObject;
using Blend = DALU2.Live.LightObjectAnimationBlendType;

namespace Content.Shows;

/// <summary>
/// How the moving lamps play: one figure for each section, danced by all four banks. Their heads turn while they are dark, in the last quarter
/// of a beat before a section.
/// </summary>
sealed class Lamps : ShowPart
{
    /// <param name="Lean">Degrees towards the viewer and towards the lamp's own side.</param>
    /// <param name="Fan">Degrees between the ends of a row.</param>
    /// <param name="Light">Shares of the bank's light.</param>
    sealed record Figure(Values<Vector2> Lean, Values<float> Fan, Values<float> Light)
    {
        /// <summary>All lean the same way, instead of each to its own side.</summary>
        public bool IsUnmirrored { get; init; }
    }

    /// <param name="Way">How they are run through; time counts in measures.</param>
    sealed record Values<T>(T[] All, LightObjectAnimation Way)
    {
        public Values(T only) : this([only], new()) { }
    }

    static readonly Values<Vector2> Upright = new(Vector2.Zero);
    static readonly Values<float> Parallel = new(0), Full = new(1);

    static readonly Dictionary<string, Figure> Figures = new()
    {
        ["rest"] = new(new(new Vector2(0, 5)), Parallel, new(.28f)),
        ["search"] = new(new([new(0, 33), new(12, 14), new(0, -19), new(-12, 7)],
            new() { BlendType = Blend.SineInOut, Speed = .5f, IsScroll = true, ScrollLag = .7f }),
            Parallel, new(.5f)),
        ["fan"] = new(Upright, new([28, 74], new() { BlendType = Blend.SineInOut, Speed = .5f }), Full),
        ["sway"] = new(new([new(0, -24), new(0, 24)], new() { BlendType = Blend.SineInOut }), Parallel, Full) { IsUnmirrored = true },
        ["wave"] = new(new([new(0, -16), new(0, 27)], new() { BlendType = Blend.SineInOut, IsScroll = true, ScrollLag = .32f }),
            Parallel, new([.45f, 1], new() { BlendType = Blend.SineInOut, IsScroll = true, ScrollLag = .32f })),
        ["cross"] = new(new([new(0, 20), new(0, -15)], new() { BlendType = Blend.QuartOut }), Parallel, Full),
        ["chase"] = new(Upright, new(20), new([.1f, 1, .1f, .1f], new() { BlendType = Blend.Emission, Speed = 8, IsScroll = true })),
        ["steps"] = new(new([new(0, 3), new(0, 32), new(0, -14), new(0, 20)], new() { BlendType = Blend.QuartOut, Speed = 2 }), Parallel, Full),
        ["burst"] = new(Upright, new([64, 4, 86, 72], new() { BlendType = Blend.QuadOut, Speed = 4, Lag = 1 }),
            new([.6f, .5f, 1, .8f], new() { BlendType = Blend.QuadOut, Speed = 4, Lag = 1 })),
        ["pillars"] = new(Upright, Parallel, new([.32f, 1], new() { BlendType = Blend.Emission, Speed = 4, IsScroll = true })),
        ["twist"] = new(new([new(9, -23), new(-9, 23)], new() { BlendType = Blend.SineInOut, IsScroll = true }), Parallel, Full),
        ["crown"] = new(Upright, new([-34, -46], new() { BlendType = Blend.SineInOut, Speed = .5f }), Full),
    };

    /// <param name="Light">By the energy of a section, from 1 to 5: quiet ones leave whole banks in the dark.</param>
    /// <param name="Share">Of every lean and fan.</param>
    /// <param name="Split">Into so many thin ones each beam splits while the song is loudest.</param>
    sealed record Bank(string Name, float[] Light, float Share = 1, int Split = 1);

    static readonly Bank[] Banks =
        [new("Arch", [1, 1, 1, 1, 1], Split: 3), new("Track", [.5f, 1, 1, 1, 1]), new("Stands", [.33f, 1, 1, 1, 1]), new("Roof", [0, 0, .5f, 1, 1], .45f)];

    /// <summary>Beats.</summary>
    const double Dark = .25;

    public override IEnumerable<string> OwnWords => Figures.Keys;

    public override string Usual(Section section) =>
        section.Energy switch { 1 => "search", 2 => section.IsBuild ? "chase" : "pillars", 3 => "sway", _ => "fan" };

    public override IEnumerable<Track> Write(Show show) => show.IsEvening ? [] : Banks.SelectMany(bank => Write(show, bank));

    IEnumerable<Track> Write(Show show, Bank bank)
    {
        LightObjectRotationTimelineTrack mirrored = new() { Name = $"{bank.Name}Pairs" }, alike = new() { Name = $"{bank.Name}Row" };
        var fan = new LightObjectSpreadTimelineTrack { Name = $"{bank.Name}Row" };
        var light = new LightObjectLightnessTimelineTrack { Name = $"{bank.Name}Pairs" };
        foreach (var cue in show.Cues)
        {
            var figure = Figures[cue.Words[this]];
            double dark = Dark * show.Beat, start = cue == show.Cues[0] ? cue.Start : cue.Start - dark, seconds = cue.End - dark - start;
            (figure.IsUnmirrored ? alike : mirrored).Add(start, seconds, new LightObjectRotationTimelineClip
            {
                RotationSystem = LightObjectRotationTimelineClip.RotationSystemType.Gyro,
                GyroRotations = [.. figure.Lean.All.Select(angles => angles * bank.Share)], Animation = figure.Lean.Way,
            });
            fan.Add(start, seconds, new LightObjectSpreadTimelineClip
            {
                Angles = [.. figure.Fan.All.Select(angle => angle * bank.Share)], Animation = figure.Fan.Way,
            });
            light.Add(cue.Start, cue.Seconds - dark, new LightObjectLightnessTimelineClip
            {
                Lightnesses = [.. figure.Light.All.Select(share => share * bank.Light[cue.Energy - 1])], Animation = figure.Light.Way,
            });
            light.Add(cue.End - dark, dark, new LightObjectLightnessTimelineClip { Lightnesses = [0] });
        }
        return bank.Split > 1 ? [mirrored, alike, fan, light, .. Split(show, bank)] : [mirrored, alike, fan, light];
    }

    static IEnumerable<Track> Split(Show show, Bank bank)
    {
        var count = new LightObjectSubBeamCountTimelineTrack { Name = $"{bank.Name}Row" };
        var angle = new LightObjectSubBeamAngleTimelineTrack { Name = $"{bank.Name}Row" };
        foreach (var cue in show.Cues)
            count.Add(cue.Start, cue.Seconds, new LightObjectSubBeamCountTimelineClip { SubBeamCounts = [cue.Energy == 5 ? bank.Split : 1] });
        angle.Add(0, show.Cues[^1].End, new LightObjectSubBeamAngleTimelineClip
        {
            SubBeamAngles = [6, 15], Animation = new() { BlendType = Blend.SineInOut, Speed = 2 },
        });
        return [count, angle];
    }
}
