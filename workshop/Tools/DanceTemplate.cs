/*
 * Holds the authored setup of a dance and derives from its own name where the matching timelines
 * lie. Timeline and template share a base name, so the path helpers get from one to the other by
 * adding or cutting the ending "Template". Performers and props are bound to tracks by name, and
 * the prop queries sort props by comparing their track with the stage's and the performers'. Track
 * names in the timeline itself are taken apart into character and costume by
 * CharacterAndCostumeName.
 */
namespace Tavit;

/// <summary>Says how a dance is set up whose timeline has the same name: stage, costume, and who plays on which track.</summary>
public sealed class DanceTemplate : DataAsset
{
    /// <summary>
    /// Compared without regard to letter case, so a prop on "stage" also belongs to the stage.
    /// </summary>
    public const string StageTrack = "Stage";

    [Authored] public string displayName = "";
    [Authored] public AuthoringCameraAperture? authoringCameraAperture = new();
    [Authored] public string defaultStage = "";
    [Authored] public Vector3 stageOffset;
    [Authored] public string defaultCostume = "";
    [Authored] public string[] intercomPositions = [];
    [Authored] public AnimatorBinding[] characterBindings = [];
    /// <summary>A prop plays on the track of the performer who holds it, or on that of the stage.</summary>
    [Authored] public AnimatorBinding[] propBindings = [];
    [Authored] public EyeLookData[] eyeLookDatas = [];

    /// <summary>
    /// A reference type: arrays cloned by CopyPropertiesTo still hold the same bindings, and a
    /// change to one shows in both templates.
    /// </summary>
    public sealed class AnimatorBinding
    {
        [Authored] public string track = "", group = "", defaultAsset = "";
    }

    /// <summary>
    /// Only what follows the last slash counts: "Dances/FooTemplate" gives "Foo". Without a slash
    /// LastIndexOf gives -1, and the name is taken from its start.
    /// </summary>
    public string GetTimelineName() => DanceTemplatePathUtil.WithoutTemplate(Name[(Name.LastIndexOf('/') + 1)..]);

    public string GetTimelinePath() => "Timelines/Dance/" + GetTimelineName();

    /// <summary>
    /// Only the last part of the timeline path goes into the result, which has no extension because
    /// GetTimelinePath adds none.
    /// </summary>
    public string GetEffectTimelinePath() => DanceTemplatePathUtil.GetEffectTimelinePathFromTimelinePath(GetTimelinePath());

    public TimelineAsset? LoadTimeline() => GameAssets.Load<TimelineAsset>(GetTimelinePath());

    /// <summary>
    /// Goes over the authored members by reflection, so a newly authored field is copied without a
    /// change here. Arrays are cloned so that replacing an element in one template leaves the other
    /// alone.
    /// </summary>
    public void CopyPropertiesTo(DanceTemplate targetTemplate)
    {
        foreach (var member in AuthoredMember.Of(typeof(DanceTemplate)))
            member.Set(targetTemplate, member.Get(this) is Array list ? list.Clone() : member.Get(this));
        // The loop has just handed over the reference to this template's aperture object. A new
        // one takes its place, or both templates would share it; when it is null here, the loop
        // has already made it null there.
        if (authoringCameraAperture != null) targetTemplate.authoringCameraAperture = new() { cameraAperture = authoringCameraAperture.cameraAperture };
    }

    public AnimatorBinding[] GetStagePropBindings() => [.. propBindings.Where(IsOnStage)];

    /// <summary>
    /// The stage is tested first: a prop on the stage's track isn't listed here even if a performer
    /// is bound to a track of that name.
    /// </summary>
    public AnimatorBinding[] GetValidCharacterPropBindings() => [.. propBindings.Where(prop => !IsOnStage(prop) && IsHeld(prop))];

    /// <summary>No performer plays on their track.</summary>
    public AnimatorBinding[] GetOrphanedPropBindings() => [.. propBindings.Where(prop => !IsOnStage(prop) && !IsHeld(prop))];

    /// <summary>
    /// Covers orphaned props and those of the stage, except stage props whose track a performer
    /// also has.
    /// </summary>
    public AnimatorBinding[] GetStandalonePropBindings() => [.. propBindings.Where(prop => !IsHeld(prop))];

    static bool IsOnStage(AnimatorBinding prop) => prop.track.Equals(StageTrack, StringComparison.OrdinalIgnoreCase);

    bool IsHeld(AnimatorBinding prop) => DoCharacterBindingsContainTrack(characterBindings, prop.track);

    public static bool DoCharacterBindingsContainTrack(IEnumerable<AnimatorBinding> characterBindings, string track) =>
        characterBindings.Any(binding => binding.track.Equals(track, StringComparison.OrdinalIgnoreCase));

    /// <param name="groupName">"" for any.</param>
    public static string? FindAssetNameForTrack(IEnumerable<AnimatorBinding>? animatorBindings, string groupName, string trackName,
        StringComparison comparisonType) =>
        animatorBindings?.FirstOrDefault(binding => binding.track.Equals(trackName, comparisonType)
            && (groupName == "" || binding.group.Equals(groupName, comparisonType)))?.defaultAsset;
}

/// <summary>Where a dance's files lie beside each other.</summary>
public static class DanceTemplatePathUtil
{
    const string Template = "Template", Viewer = "Assets/HM/Viewer/DanceViewer/Data/Timelines/";

    /// <summary>
    /// Cuts the ending once and in any letter case; a name without it comes back unchanged.
    /// </summary>
    internal static string WithoutTemplate(string name) => name.EndsWith(Template, StringComparison.OrdinalIgnoreCase) ? name[..^Template.Length] : name;

    /// <summary>
    /// "Dance/Foo.timeline" becomes "Dance/FooTemplate.asset"; GetTimelinePathFromTemplatePath goes
    /// the other way.
    /// </summary>
    public static string GetTemplatePathFromTimelinePath(string timelinePath) =>
        Beside(timelinePath, $"{Path.GetFileNameWithoutExtension(timelinePath)}{Template}.asset");

    public static string GetTimelinePathFromTemplatePath(string templatePath) =>
        Beside(templatePath, WithoutTemplate(Path.GetFileNameWithoutExtension(templatePath)) + ".timeline");

    public static string GetEffectTimelinePathFromTimelinePath(string timelinePath) => InViewer("Effect", timelinePath);

    public static string GetBackgroundTimelinePathFromTimelinePath(string timelinePath) => InViewer("BG", timelinePath);

    /// <summary>
    /// GetDirectoryName gives null for a root, which counts here as no folder.
    /// </summary>
    static string Beside(string path, string file) => (Path.GetDirectoryName(path) ?? "").AppendPath(file);

    /// <summary>
    /// A blank path gives "" instead of the bare folder. Otherwise the folders of the given path
    /// are dropped and just its file name is kept.
    /// </summary>
    static string InViewer(string kind, string path) => string.IsNullOrWhiteSpace(path) ? "" : $"{Viewer}{kind}/Dance".AppendPath(Path.GetFileName(path));
}

/// <summary>Names that a dance's timeline gives its tracks and groups.</summary>
public static class DanceTimelineNames
{
    public const string MainCameraTrack = "Camera", SubCameraGroup = "SubCameras", AudioTrack = "Audio", CharacterGroup = "Character";

    /// <summary>A character's track is called "name/costume", maybe with a blank and a number behind it.</summary>
    public readonly record struct CharacterAndCostumeName(string CharacterName, string CostumeName)
    {
        /// <summary>
        /// Everything from the last blank on is cut before the split, whether or not it is a
        /// number: "name/costume 2" gives "name" and "costume". Without a slash the costume is "",
        /// and parts after a second slash are ignored.
        /// </summary>
        public static CharacterAndCostumeName BuildFromTrackName(string trackName)
        {
            string[] parts = (trackName.LastIndexOf(' ') is >= 0 and var end ? trackName[..end] : trackName).Split('/');
            return new(parts[0], parts.ElementAtOrDefault(1) ?? "");
        }

        public override string ToString() => $"Character: {CharacterName}  Costume: {CostumeName}";
    }
}
