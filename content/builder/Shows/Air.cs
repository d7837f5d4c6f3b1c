using Content.Music;
using DALU2.Live;

namespace Content.Shows;

/// <summary>What flies, falls or rises round the instructor. Each word is the name of an object on the stage.</summary>
sealed class Air : ShowPart
{
    const string Nothing = "clear";

    static readonly string[] Things =
        ["paper", "planes", "bubbles", "feathers", "drizzle", "stars", "buttons", "petals", "sparks", "leaves", "lanterns", "steam"];

    public override IEnumerable<string> OwnWords => Things.Prepend(Nothing);

    public override string Usual(Section section) => Nothing;

    public override IEnumerable<Track> Write(Show show)
    {
        foreach (string thing in Things)
        {
            var track = new ParticleSystemActivationTrack { Name = $"{char.ToUpperInvariant(thing[0])}{thing[1..]}" };
            for (int i = 0; i < show.Cues.Length; i++)
            {
                if (show.Cues[i].Words[this] != thing) continue;
                int first = i;
                while (i + 1 < show.Cues.Length && show.Cues[i + 1].Words[this] == thing) i++;
                // The air is full at once.
                track.Add(show.Cues[first].Start, show.Cues[i].End - show.Cues[first].Start, new ParticleSystemActivationClip { SimulationTimeOffset = 30 });
            }
            if (track.Clips.Count > 0) yield return track;
        }
        yield return Mist(show);
        if (show.IsEvening)
        {
            yield return SunShafts(show);
            yield break;
        }
        foreach (var foot in Enum.GetValues<ParticleSystemBursterTrack.Foot>()) yield return Landings(show, foot);
        foreach (string hand in new[] { "LeftTrail", "RightTrail" }) yield return Trail(show, hand);
    }

    /// <summary>In the last chorus his hands throw sparks that cool down as they fall.</summary>
    static ParticleSystemControlTrack Trail(Show show, string hand)
    {
        var track = new ParticleSystemControlTrack { Name = hand };
        var last = show.Cues.Last(cue => cue.Section.IsChorus);
        track.Add(last.Start, last.Seconds, new ParticleSystemControlClip
        {
            RateOverTime = 0, RateOverDistance = 26,
            ColorOverLifetime = new() { Colors = [Color.White, Color.Parse("FF9A6A")], ColorTimes = [.2f, 1], Alphas = [1, 0], AlphaTimes = [.4f, 1] },
        });
        return track;
    }

    /// <summary>Lies over the grass in the evening, and at night while the music rests.</summary>
    static LiveAreaFogSettingTimelineTrack Mist(Show show)
    {
        var track = new LiveAreaFogSettingTimelineTrack { Name = "Mist" };
        foreach (var cue in show.Cues)
        {
            float thickness = show.IsEvening ? .5f : cue.Energy switch { 1 => .3f, 2 => .1f, _ => 0 };
            // With a clip of its own its drifting would begin anew.
            if (track.Clips is [.., { Asset: LiveAreaFogSettingTimelineClip before } last] && before.BlendRate == thickness)
                last.Duration = Math.Round(cue.End - last.Start, 4);
            else
                track.Add(cue.Start, cue.Seconds,
                    new LiveAreaFogSettingTimelineClip { SideViewZTestEnabled = true, SideViewSoftness = 2, BlendRate = thickness });
        }
        return track;
    }

    static ScreenSpaceLightShaftSettingTimelineTrack SunShafts(Show show)
    {
        var track = new ScreenSpaceLightShaftSettingTimelineTrack { Name = "SunShafts" };
        track.Add(0, show.Cues[^1].End, new ScreenSpaceLightShaftSettingTimelineClip
        {
            IsEnabled = true, Color = Color.Parse("FFD9A8"), Intensity = .4f, FadeDistance = 45, DepthRange = 82, KernelRadius = 8,
            DepthMode = ScreenSpaceLightShaftView.DepthModeType.DepthFade,
        });
        return track;
    }

    /// <summary>In choruses sparks fly up where he lands after a jump.</summary>
    static ParticleSystemBursterTrack Landings(Show show, ParticleSystemBursterTrack.Foot foot)
    {
        var track = new ParticleSystemBursterTrack { Name = "Landings", BodyType = foot };
        foreach (var cue in show.Cues.Where(cue => cue.Energy >= 4))
            track.Add(cue.Start, cue.Seconds, new ParticleSystemBursterClip
            {
                ContactPositionOffset = .03f, BurstOnTouchOn = new() { IsEnabled = true, SpeedMin = .9f, SpeedMax = 3, ThrottleTime = .3f, BurstCount = 14 },
            });
        return track;
    }
}
