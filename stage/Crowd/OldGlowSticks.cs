/*
 * Moves glow sticks on two floors, each with a material and sampled tables of its own. When a
 * track makes its mixer, it hands its floor number to its clips; their Tell calls SetAnimation,
 * which sends the tables when the swing changes and the index each time. Late update gives both
 * floors the same palette, brightness and pivot. Setting clips switch between the default groups
 * and groups picked by number. Swings can also be kept as assets that sort by number and name.
 */
using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>A swing for the older sticks.</summary>
public sealed class LiveGlowStickAnimation : GlowStickAnimation
{
    /// <summary>Every other one is half a swing late.</summary>
    [Authored] public bool FrameDiffHalf;

    /// <summary>
    /// These replace the base's defaults of 2, .2 and .1.
    /// </summary>
    public LiveGlowStickAnimation() => (Speed, FrameDiffRate, RhythmOffset) = (1, .06f, 0);
}

/// <summary>An entry of a library for those who make shows. Entries are sorted by their numbers, then by their names.</summary>
public abstract class LiveEffectDatabaseAssetBase : DataAsset, IComparable<LiveEffectDatabaseAssetBase>
{
    [Authored] public int Id;

    /// <summary>
    /// Null sorts first. Names are compared by character codes, so the order doesn't depend on the
    /// machine's language.
    /// </summary>
    public int CompareTo(LiveEffectDatabaseAssetBase? other) =>
        other == null ? 1 : Id != other.Id ? Id.CompareTo(other.Id) : string.CompareOrdinal(Name, other.Name);
}

/// <summary>A swing with a name.</summary>
public sealed class LiveEffectDatabaseGlowStickAsset : LiveEffectDatabaseAssetBase
{
    [Authored] public LiveGlowStickAnimation Animation = new();
}

/// <summary>Glow sticks on two floors, each with a swing of its own. Their colours are those of the show and of its performers, made equally bright.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class LiveGlowStickView : LiveGlowStickViewBase
{
    const int MaxMVColorCount = 5, MaxCharacterColorCount = 10;

    static readonly PropertyId MainTex = "_MainTex", Light = "_Brightness";

    sealed class Floor(Shader shader)
    {
        public readonly Material Material = new(shader);
        public readonly Vector4[] Positions = new Vector4[GlowStickAnimation.SampleCount];
        public readonly Matrix4x4[] Rotations = new Matrix4x4[GlowStickAnimation.SampleCount];
        /// <summary>
        /// The swing whose tables the material holds, compared by reference: changed curves in the
        /// same object are not sent again.
        /// </summary>
        public LiveGlowStickAnimation? Shown;
    }

    [Authored] Shader _shader = null!;
    [Authored] Texture? _texture;
    [Authored] List<LiveGlowStickGroup?> _defaultGroups = [], _customGroups = [];
    [Authored] float _pivot;
    [Authored] float _intensity = 4;
    /// <summary>These count before the plain colours.</summary>
    [Authored] List<ColorObject> _mvColorObjects = [], _characterColorObjects = [];
    [Authored] List<Color> _mvColors = [Color.White], _characterColors = [];

    /// <summary>
    /// Slots 0 to 4 are for the show, 5 to 14 for the performers.
    /// </summary>
    readonly Color[] colors = new Color[MaxMVColorCount + MaxCharacterColorCount];
    /// <summary>
    /// Empty until OnCreated, so an earlier SetAnimation returns without doing anything.
    /// </summary>
    Floor[] floors = [];
    LiveGlowStickGroup?[]? groups;

    [Authored] public float Brightness { get; set; } = 1;

    /// <summary>
    /// Joined on first use and then kept; later changes to the two lists are not seen.
    /// </summary>
    public override IReadOnlyList<LiveGlowStickGroup?> Groups => groups ??= [.. _defaultGroups, .. _customGroups];

    protected override void OnCreated()
    {
        floors = [new(_shader), new(_shader)];
        // A group whose number is neither 0 nor 1 finds no floor and keeps the material it has.
        foreach (var group in Groups)
            if (group != null && floors.ElementAtOrDefault(group.AnimationTargetId) is { } floor) group.Object.Get<Renderer>()?.ShowMaterial(floor.Material);
    }

    public override void Rest()
    {
        base.Rest();
        ShowDefaultGroup();
    }

    public void ShowDefaultGroup()
    {
        // Custom groups are switched off here, unless they are in the default list as well.
        foreach (var group in Groups)
            if (group != null) group.Object.Active = _defaultGroups.Contains(group);
    }

    public void ShowCustomGroup(List<int>? visibleGroupIds) => ShowOnly(visibleGroupIds);

    public void SetAnimation(int floor, LiveGlowStickAnimation swing)
    {
        if (floor < 0 || floor >= floors.Length) return;
        var its = floors[floor];
        if (its.Shown != swing)
        {
            its.Shown = swing;
            // With last = 59, sample 59 is read at 1, the swing's very end.
            swing.Sample(its.Positions, its.Rotations, GlowStickAnimation.SampleCount - 1);
            its.Material.SetArray(Positions, its.Positions);
            its.Material.SetArray(Rotations, its.Rotations);
        }
        // The index moves with the song, and the rates may change within the same swing, so these
        // are sent on every call.
        its.Material.Set(Index, (float)swing.GetAnimationIndex());
        its.Material.Set(FrameDiff, swing.FrameDiffRate);
        its.Material.Set(SpeedDiff, swing.SpeedDiffRate);
        its.Material.Keywords["_FRAME_DIFF_HALF"] = swing.FrameDiffHalf;
    }

    protected override void OnLateUpdate()
    {
        bool hasPerformers = _characterColorObjects.Count + _characterColors.Count > 0;
        // Without performers' colours the show's colours fill all 15 slots. The slot number is
        // used as it is, not counted from 5: with 3 performers' colours, slot 5 takes colour 2 and
        // slot 6 colour 0.
        for (int i = 0; i < colors.Length; i++)
            colors[i] = Normalize(hasPerformers && i >= MaxMVColorCount
                ? Pick(_characterColorObjects, _characterColors, i) : Pick(_mvColorObjects, _mvColors, i));
        foreach (var floor in floors)
        {
            floor.Material.Set(MainTex, _texture);
            floor.Material.SetArray(Palette, colors);
            floor.Material.Set(Light, Brightness);
            floor.Material.Set(DataCount, (float)GlowStickAnimation.SampleCount);
            floor.Material.Set(PivotRate, _pivot);
        }
    }

    /// <summary>
    /// One entry in objects is enough for the plain list to be ignored. When objects is empty,
    /// plain must hold at least one colour.
    /// </summary>
    static Color Pick(List<ColorObject> objects, List<Color> plain, int number) =>
        objects.Count > 0 ? objects[number % objects.Count].GetGammaColor() : plain[number % plain.Count];

    /// <summary>All colours are equally bright; black stays black.</summary>
    Color Normalize(Color color)
    {
        float weight = .3f * color.R + .59f * color.G + .11f * color.B;
        // Black has no weight to divide by.
        if (weight <= 0) return Color.Black;
        // The weight comes from the gamma values, but the division is done on linear ones, and the
        // result is turned back to gamma before _intensity scales it. White has weight 1 and stays
        // white, then becomes 4 in each channel at the default intensity.
        var even = Color.FromVector(color.ToLinear().Vector / weight).ToGamma();
        return Color.FromVector(even.Vector * _intensity);
    }
}

public sealed class LiveGlowStickTimelineTrack() : Track<LiveGlowStickView>("Glow Stick")
{
    /// <summary>The floor that it moves.</summary>
    [Authored] public int AnimationTargetId;

    protected override MixerBehaviour CreateMixer()
    {
        // Clips can't see their track's field, so the number is copied before they play. A later
        // change of it reaches them when a mixer is next made.
        foreach (var clip in Clips)
            if (clip.Asset is LiveGlowStickTimelineClip swing) swing.AnimationTargetId = AnimationTargetId;
        return new();
    }
}

public sealed class LiveGlowStickTimelineClip : TellingClip<LiveGlowStickView>
{
    [Authored] public LiveGlowStickAnimation Animation = new();

    internal int AnimationTargetId { get; set; }

    protected override void Tell(LiveGlowStickView target, in TimelineFrame frame) => target.SetAnimation(AnimationTargetId, Animation);
}

public sealed class LiveGlowStickSettingTimelineTrack() : Track<LiveGlowStickView>("Glow Stick Setting");

public sealed class LiveGlowStickSettingTimelineClip : TellingClip<LiveGlowStickView>
{
    [Authored] public float Brightness = 1;
    [Authored] public bool ShowCustomGroup;
    [Authored] public List<int>? VisibleGroupIds;

    protected override void Tell(LiveGlowStickView target, in TimelineFrame frame)
    {
        target.Brightness = Brightness;
        // Going back to the default groups on every call undoes what an earlier clip chose. A
        // custom choice with a null list hides all groups.
        if (ShowCustomGroup) target.ShowCustomGroup(VisibleGroupIds); else target.ShowDefaultGroup();
    }
}
