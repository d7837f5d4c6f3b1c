using Content.Music;

namespace Content.Shows;

/// <summary>What runs over the floor: a pattern around the instructor, and light along the lines of all lanes.</summary>
sealed class FloorLight : ShowPart
{
    /// <param name="Pattern">Its number in the floor's shader; 0 is none.</param>
    /// <param name="Lanes">How bright the lines are.</param>
    sealed record Play(int Pattern, double Lanes);

    static readonly Dictionary<string, Play> Plays = new()
    {
        ["plain"] = new(0, .45), ["lanes"] = new(0, 1.1), ["waves"] = new(1, .45), ["spokes"] = new(2, .45), ["puddles"] = new(3, .45), ["tiles"] = new(4, 1.1),
    };

    public override IEnumerable<string> OwnWords => Plays.Keys;

    public override string Usual(Section section) => section.Energy switch { 1 => "plain", 2 or 3 => "lanes", _ => "waves" };

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        ShowTrack pattern = new("MaterialProperty", "FloorPlay"), lanes = new("MaterialProperty", "Floor"), switches = new("LiveGlobalEffectSetting", "FloorSwitches"),
            mirror = new("LiveReflectionEffect", "FloorReflection");
        foreach (var cue in show.Cues)
        {
            var play = Plays[cue.Words[this]];
            pattern.Tell(cue.Start, cue.Seconds, $"PropertyName='_Pattern' Type='Float' FloatValue='{play.Pattern}'");
            lanes.Tell(cue.Start, cue.Seconds, $"PropertyName='_LaneStrength' Type='Float' FloatValue='{play.Lanes}'");
            // The louder, the clearer.
            mirror.Tell(cue.Start, cue.Seconds, $"EnableObliqueClipping='true' EnableBlur='true' BlurSize='{1.4 - .25 * cue.Energy:0.##}'");
        }
        switches.Tell(0, show.Cues[^1].End, $"EnableFloorEffect='true' OverwriteReflectionCondition='true' ReflectionConditionQualityType='Rich'");
        return [pattern, lanes, switches, mirror];
    }
}
