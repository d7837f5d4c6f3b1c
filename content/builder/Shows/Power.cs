using System.Globalization;

namespace Content.Shows;

/// <summary>How much light there is: little in breaks, all of it in the last chorus. It needs no words.</summary>
sealed class Power : ShowPart
{
    static readonly float[] ByEnergy = [0, .42f, .58f, .72f, .92f, 1];

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        var power = new ShowTrack("Lightness", "Power");
        foreach (var cue in show.Cues)
        {
            float now = ByEnergy[cue.Energy];
            // Builds grow on their way, and the end fades.
            float then = cue.Section.IsBuild ? now + .3f : cue == show.Cues[^1] ? now * .6f : now;
            power.Add(cue.Start, cue.Seconds, string.Create(CultureInfo.InvariantCulture, $"Lightnesses='{now:0.###} {then:0.###}'"), "AdjustType='Clip'");
        }
        return [power];
    }
}
