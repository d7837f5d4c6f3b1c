using DALU2.Live;
using Blend = DALU2.Live.LightObjectAnimationBlendType;

namespace Content.Shows;

/// <summary>
/// A ring of light on the floor round each performer, wherever he goes: it counts the beats of a build and beats softly in choruses, in one colour and
/// the other. It needs no words.
/// </summary>
sealed class Rings : ShowPart
{
    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) return [];
        var color = new LiveColorGroupColorTimelineTrack { Name = "Rings" };
        var light = new LiveColorGroupBrightnessTimelineTrack { Name = "Rings" };
        color.Add(0, show.Cues[^1].End, new LiveColorGroupColorTimelineClip
        {
            Colors = [show.Colours[1], show.Colours[0]], Animation = new() { BlendType = Blend.SineInOut, IsScroll = true },
        });
        foreach (var cue in show.Cues)
            light.Add(cue.Start, cue.Seconds, new LiveColorGroupBrightnessTimelineClip
            {
                Brightnesses = [0, cue.Section.IsBuild ? .5f : cue.Energy >= 4 ? .36f : 0], Animation = new() { Speed = 8, BlendType = Blend.Emission },
            });
        return [color, light];
    }
}
