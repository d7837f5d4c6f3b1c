using Content.Music;
using DALU2.Live;
using DALU2.Live.ColorV2;
using Adjust = DALU2.Live.LightObjectAnimationAdjustType;
using Blend = DALU2.Live.LightObjectAnimationBlendType;

namespace Content.Shows;

/// <summary>
/// How much light there is: little in breaks, all of it in the last chorus. Before a loud section the stage holds its breath as the band does,
/// and with its first beat everything comes at once. All of that follows from the score and needs no words.
/// </summary>
sealed class Power : ShowPart
{
    static readonly float[] ByEnergy = [0, .42f, .58f, .72f, .92f, 1];

    /// <summary>Instruments that play on while the music holds its breath.</summary>
    static readonly HashSet<string> Quiet = ["hat", "ohat", "shaker", "pad", "counter", "riser", "fx"];

    /// <summary>A flash that fades within a bar; nearly all of it is gone after two beats.</summary>
    static readonly Curve Fade = new(new(0, 1, 0, -5.2f), new(.25f, .27f, -1.42f, -1.42f), new(.5f, .07f, -.38f, -.38f), new(1, 0));

    public override IEnumerable<Track> Write(Show show) => show.IsEvening ? [SlowBreath(show)] : [Strength(show), Hits(show), Breaths(show)];

    static LightnessTimelineTrack Strength(Show show)
    {
        var track = new LightnessTimelineTrack { Name = "Power" };
        foreach (var cue in show.Cues)
        {
            float now = ByEnergy[cue.Energy];
            // Builds grow on their way, and the end fades.
            float then = cue.Section.IsBuild ? now + .3f : cue == show.Cues[^1] ? now * .6f : now;
            track.Add(cue.Start, cue.Seconds, Light([now, then], new() { AdjustType = Adjust.Clip }));
        }
        return track;
    }

    /// <summary>One at most in a bar: nothing flickers.</summary>
    static LightnessTimelineTrack Hits(Show show)
    {
        var track = new LightnessTimelineTrack { Name = "Hit" };
        double bar = 4 * show.Beat;
        ShowCue? before = null;
        foreach (var cue in show.Cues)
        {
            bool isArrival = cue.Section.IsChorus && before?.Energy < cue.Energy;
            track.Add(cue.Start, bar, Light([0, isArrival ? 1 : .35f],
                new() { AdjustType = Adjust.Clip, BlendType = Blend.Custom, CustomBlendCurve = Fade }));
            float accent = cue.Energy switch { 5 => .34f, 4 => .24f, _ => 0 };
            if (cue.Seconds > bar)
                track.Add(cue.Start + bar, cue.Seconds - bar, Light([0, accent], new() { Speed = 2, BlendType = Blend.Custom, CustomBlendCurve = Fade }));
            before = cue;
        }
        return track;
    }

    /// <summary>In and out within four bars, as one breathes while stretching.</summary>
    static LightnessTimelineTrack SlowBreath(Show show)
    {
        var track = new LightnessTimelineTrack { Name = "Breath" };
        track.Add(0, show.Cues[^1].End, Light([0, 1], new() { Speed = .5f, Lag = 1, BlendType = Blend.SineInOut }));
        return track;
    }

    static LightnessTimelineTrack Breaths(Show show)
    {
        var track = new LightnessTimelineTrack { Name = "Breath" };
        double[] attacks = [.. Arranger.Arrange(show.Song, Style.Read(show.Song.Style)).Stems.Where(stem => !Quiet.Contains(stem.Part))
            .SelectMany(stem => stem.Notes).Select(note => note.Beat).Order()];
        for (int i = 0; i < show.Cues.Length; i++)
        {
            var (cue, next) = (show.Cues[i], show.Cues.ElementAtOrDefault(i + 1));
            if (next == null || !next.Section.IsChorus || next.Energy <= cue.Energy)
            {
                track.Add(cue.Start, cue.Seconds, Light([0]));
                continue;
            }
            // As long as the band is silent; where it plays on, only a little.
            double silence = next.Section.FirstBeat - attacks.Last(beat => beat < next.Section.FirstBeat - .01);
            double beats = silence >= 2 ? 2 : 1, start = next.Start - beats * show.Beat, way = show.Beat / 2;
            float depth = silence >= .9 ? 1 : .33f;
            track.Add(cue.Start, start - cue.Start, Light([0]));
            track.Add(start, way, Light([0, depth], new() { AdjustType = Adjust.Clip, BlendType = Blend.SineInOut }));
            track.Add(start + way, next.Start - start - way, Light([depth]));
        }
        return track;
    }

    /// <param name="way">How the values are run through.</param>
    static LightnessTimelineClip Light(List<float> values, LightObjectAnimation? way = null) => new() { Lightnesses = values, Animation = way ?? new() };
}
