using Content.Music;
using DALU2.Live;

namespace Content.Shows;

/// <summary>What runs over the floor: a pattern around the instructor, and light along the lines of all lanes.</summary>
sealed class FloorLight : ShowPart
{
    /// <param name="Pattern">Its number in the floor's shader; 0 is none.</param>
    /// <param name="Lanes">How bright the lines are.</param>
    sealed record Play(int Pattern, float Lanes);

    static readonly Dictionary<string, Play> Plays = new()
    {
        ["plain"] = new(0, .45f), ["lanes"] = new(0, 1.1f), ["waves"] = new(1, .45f),
        ["spokes"] = new(2, .45f), ["puddles"] = new(3, .45f), ["tiles"] = new(4, 1.1f),
    };

    public override IEnumerable<string> OwnWords => Plays.Keys;

    public override string Usual(Section section) => section.Energy switch { 1 => "plain", 2 or 3 => "lanes", _ => "waves" };

    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) return [];
        MaterialPropertyTimelineTrack pattern = new() { Name = "FloorPlay" }, lanes = new() { Name = "Floor" };
        var switches = new LiveGlobalEffectSettingTimelineTrack { Name = "FloorSwitches" };
        var mirror = new LiveReflectionEffectTimelineTrack { Name = "FloorReflection" };
        foreach (var cue in show.Cues)
        {
            var play = Plays[cue.Words[this]];
            pattern.Add(cue.Start, cue.Seconds, Number("_Pattern", play.Pattern));
            lanes.Add(cue.Start, cue.Seconds, Number("_LaneStrength", play.Lanes));
            // The louder, the clearer.
            mirror.Add(cue.Start, cue.Seconds, new LiveReflectionEffectTimelineClip
            {
                EnableObliqueClipping = true, EnableBlur = true, BlurSize = 1.4f - .25f * cue.Energy,
            });
        }
        switches.Add(0, show.Cues[^1].End, new LiveGlobalEffectSettingTimelineClip
        {
            EnableFloorEffect = true, OverwriteReflectionCondition = true, ReflectionConditionQualityType = QualityType.Rich,
            OverwriteCharacterReflectionCondition = true, CharacterReflectionConditionQualityType = QualityType.Rich,
        });
        return [pattern, lanes, switches, mirror];

        static MaterialPropertyTimelineClip Number(string property, float value) =>
            new() { PropertyName = property, Type = MaterialPropertyType.Float, FloatValue = value };
    }
}
