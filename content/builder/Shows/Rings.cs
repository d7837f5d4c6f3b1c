namespace Content.Shows;

/// <summary>
/// A ring of light on the floor round each performer, wherever he goes: it counts the beats of a build and beats softly in choruses, in one colour and
/// the other. It needs no words.
/// </summary>
sealed class Rings : ShowPart
{
    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        ShowTrack color = new("LiveColorGroupColor", "Rings"), light = new("LiveColorGroupBrightness", "Rings");
        color.Add(0, show.Cues[^1].End, $"Colors='{Write(show.Colours[1])} {Write(show.Colours[0])}'", "Speed='1' BlendType='SineInOut' IsScroll='true'");
        foreach (var cue in show.Cues)
            light.Add(cue.Start, cue.Seconds, $"Brightnesses='0 {(cue.Section.IsBuild ? .5 : cue.Energy >= 4 ? .36 : 0)}'", "Speed='8' BlendType='Emission'");
        return [color, light];
    }

    static string Write(Color color) => $"{(int)(color.R * 255):X2}{(int)(color.G * 255):X2}{(int)(color.B * 255):X2}";
}
