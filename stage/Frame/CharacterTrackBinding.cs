/*
 * Clears the character director's tracks, then binds them anew to the animators of performers and
 * props, choosing by group, name and label. Tracks that end up with no target are muted. Last,
 * override tracks that the dance lists are taken from the director and handed to a muter, which is
 * applied at each update of the branch.
 */
using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>
/// Gives the tracks of a dance to the performers and props that are there. Dances are made without knowing their performers: a
/// performer gets the tracks that bear his label, where there are any, and the plain ones otherwise.
/// </summary>
public static class CharacterTrackBinding
{
    /// <summary>Groups of tracks that move no performer.</summary>
    static readonly string[] Exceptions = ["CharacterSetting", "Adjust", "CharacterSwitch"];

    public static void Bind(TimelineBranch branch, LiveDanceTemplate dance, IReadOnlyList<string>? labels)
    {
        if (branch.DirectorSet.GetSubDirector(LiveTimelineManager.CharacterDirectorName) is not { Asset: { } timeline } director) return;
        Track[] tracks = [.. timeline.OutputTracks.Where(track => !IsException(track))];
        // Bindings left from before would otherwise count as targets when tracks are muted below.
        // Tracks in the excepted groups keep both binding and muting.
        foreach (var track in tracks) director.Bind(track, null);
        for (int i = 0; i < dance.characterBindings.Count; i++)
            if (branch.CharacterManager.GetCharacterView(i) is { } view)
                Bind(dance.characterBindings[i].group, dance.characterBindings[i].track, GetLabel(branch, dance, labels, i), view.Animator);
        // A prop goes by the label of the performer whose index its model holds, so both follow
        // the same variant.
        for (int i = 0; i < dance.propBindings.Count; i++)
            if (branch.PropManager.GetPropViewFromAll(i) is { } prop)
                Bind(dance.propBindings[i].group, dance.propBindings[i].track,
                    GetLabel(branch, dance, labels, prop.Model.CharacterIndex), prop.Animator);
        // This must come before MuteOutsideClips, which unbinds override tracks; after it, they
        // would be muted here as having no target.
        foreach (var track in tracks) track.Muted = director.GetBinding(track) == null;
        director.Rebuild();
        MuteOutsideClips(branch, director, timeline, dance);

        void Bind(string group, string name, string label, Animator animator)
        {
            foreach (var track in GetTargetTracks(tracks, group, name, label)) director.Bind(track, animator);
        }
    }

    static bool IsException(Track? track)
    {
        // Climbs through all parents, so a track nested deep inside an excepted group is left out
        // too.
        for (; track != null; track = track.Parent)
            if (track is GroupTrack && Exceptions.Contains(track.Name, StringComparer.OrdinalIgnoreCase)) return true;
        return false;
    }

    /// <summary>Names are "Dance", with a label "Dance_B"; more than one track of a name are told apart as in "Dance_B:2".</summary>
    public static IReadOnlyList<Track> GetTargetTracks(IEnumerable<Track> tracks, string groupName, string trackName, string label)
    {
        // An empty group name means tracks without a parent. The prefix alone is loose: "Dance"
        // also lets "Dancer" through, which the last step drops.
        Track[] candidates = [.. tracks.Where(track => track.Name.StartsWith(trackName, StringComparison.OrdinalIgnoreCase)
            && (groupName == "" ? track.Parent == null : track.Parent is GroupTrack group && Is(group.Name, groupName)))];
        // With label "B", "Dance_B:2" is read as "Dance_B" and taken. One such track is enough to
        // shut out the plain ones.
        Track[] labelled = label == "" ? [] : [.. candidates.Where(track => WithoutNumber(track.Name) is var name
            && name.Length > label.Length + 1 && name.EndsWith("_" + label, StringComparison.OrdinalIgnoreCase))];
        return labelled.Length > 0 ? labelled : [.. candidates.Where(track => Is(WithoutNumber(track.Name), trackName))];
    }

    static string WithoutNumber(string name)
    {
        // Only a whole number after the last colon is cut off; "Dance:x" stays as it is.
        int colon = name.LastIndexOf(':');
        return colon > 0 && int.TryParse(name.AsSpan(colon + 1), out _) ? name[..colon] : name;
    }

    /// <summary>The one asked for, or what the dance has for him; "N" for another performer than it was made for.</summary>
    static string GetLabel(TimelineBranch branch, LiveDanceTemplate dance, IReadOnlyList<string>? labels, int index)
    {
        if (branch.CharacterManager.GetCharacterView(index) is not { } view) return "";
        // A label given by the caller wins even when it is empty, which means plain tracks.
        if (labels != null && index < labels.Count) return labels[index];
        var setting = dance.bindTrackSettings.Find(s => s.characterIndex == index
            && CharacterCondition.Match(s.conditions, s.conditionLogicType, s.reverseCondition, branch.CharacterManager, index));
        if (setting != null) return setting.targetTrackLabel;
        if (index >= dance.characterBindings.Count) return "N";
        var usual = dance.characterBindings[index];
        if (!usual.IsOriginalCharacter(view.Costume)) return "N";
        // In his original costume its name is the label; in another he gets the plain tracks.
        return usual.IsOriginalCostume(view.Costume) ? view.Costume.CostumeName : "";
    }

    static void MuteOutsideClips(TimelineBranch branch, Director director, TimelineAsset timeline, LiveDanceTemplate dance)
    {
        var muter = new TimelineTrackMuter();
        foreach (var setting in dance.createTrackSettings)
        {
            if (!setting.isOverrideTrack || TimelineUtil.FindTrackFromPath(timeline, setting.trackPath.Split('/')) is not { } track) continue;
            muter.AddTrack(track);
            // A track without a target is still added to the muter, but there is nothing to move
            // over from the director.
            if (director.GetBinding(track) is not { } target) continue;
            muter.BindTrack(track, target);
            director.Bind(track, null);
        }
        if (muter.TrackCount > 0) branch.Updated += () => muter.Apply(director);
    }

    static bool Is(string a, string b) => a.Equals(b, StringComparison.OrdinalIgnoreCase);
}
