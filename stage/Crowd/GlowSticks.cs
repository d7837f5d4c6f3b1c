/*
 * Turns a swing of six curves into 60 sampled positions and rotations, and sends them to the
 * sticks with an index that follows the song's measures. Clips of one track give the view its
 * swing; clips of another set its sizes, its dimming by depth and the groups that are seen. The
 * view's late update reads what they left, samples again only for another swing object, and sends
 * all values through a MaterialPropertySetter. The swing and the abstract view are also the bases
 * of the sticks with two floors.
 */
using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>How a glow stick is swung, once from 0 to 1. All sticks do the same, some a little later than others.</summary>
public class GlowStickAnimation
{
    /// <summary>
    /// Buffers given to Sample need at least this many entries.
    /// </summary>
    public const int SampleCount = 60;

    /// <summary>Metres and degrees.</summary>
    [Authored] public Curve PositionX = Curve.Constant(0, 1, 0), PositionY = Curve.Constant(0, 1, 0), PositionZ = Curve.Constant(0, 1, 0);
    [Authored] public Curve RotationX = Curve.Constant(0, 1, 0), RotationY = Curve.Constant(0, 1, 0), RotationZ = Curve.Constant(0, 1, 0);
    /// <summary>Times in a measure.</summary>
    [Authored] public float Speed = 2;
    /// <summary>How much slower some are, and how late, as shares of a swing.</summary>
    [Authored] public float SpeedDiffRate, FrameDiffRate = .2f;
    /// <summary>
    /// A share of a swing, added after Speed: .1 puts the index 6 samples ahead.
    /// </summary>
    [Authored] public float RhythmOffset = .1f;

    /// <summary>Where the swing stands, in sixtieths. It grows with the song.</summary>
    public int GetAnimationIndex() => GetAnimationIndex((float)LiveTimelineManager.Instance.SceneTime);

    public int GetAnimationIndex(float sceneTime)
    {
        // Without a rhythm there are no measures, and the swing stands still at 0.
        if (LiveApplication.Instance.RhythmManager is not { } rhythm) return 0;
        float start = rhythm.SceneTimeToMeasure(0) * Speed, now = rhythm.SceneTimeToMeasure(sceneTime) * Speed;
        // When the song's time 0 lies before measure 0, whole swings are added, which leaves the
        // phase as it is but lets the count begin at 0 or above. A start of -.5 has the floor -1,
        // so now begins at .5.
        if (start < 0) now -= MathF.Floor(start);
        // The result is not wrapped to the 60 samples. At measure .625 with Speed 2 and
        // RhythmOffset 0, (1.25 + .5) * 60 gives 105.
        return (int)MathF.Floor((now + RhythmOffset + .5f) * SampleCount);
    }

    /// <param name="last">The number of the sample that stands for the swing's end: with 59 it is one of them.</param>
    public void Sample(Vector4[] positions, Matrix4x4[] rotations, float last)
    {
        for (int i = 0; i < SampleCount; i++)
        {
            // With last = 60 the final sample is read at 59/60, just before the end, so the end
            // isn't shown twice when the swing starts over. As last is a float, this is no
            // whole-number division.
            float at = i / last;
            positions[i] = new(PositionX.Evaluate(at), PositionY.Evaluate(at), PositionZ.Evaluate(at), 0);
            rotations[i] = Matrix4x4.CreateFromQuaternion(Turn.FromAngles(RotationX.Evaluate(at), RotationY.Evaluate(at), RotationZ.Evaluate(at)));
        }
    }
}

/// <summary>Sticks that are drawn together.</summary>
public sealed class LiveGlowStickGroup : Component
{
    /// <summary>Which of an older view's two swings they follow.</summary>
    [Authored] public int AnimationTargetId { get; private set; }
    /// <summary>
    /// The number that setting clips list to show a group. Groups with the same number are switched
    /// together.
    /// </summary>
    [Authored] public int Id { get; private set; }
}

public abstract class LiveGlowStickViewBase : TimelineTarget
{
    protected const string DataCount = "_AnimationDataCount", Index = "_AnimationIndex", FrameDiff = "_FrameDiffRate", SpeedDiff = "_SpeedDiffRate",
        Positions = "_PositionAnimation", Rotations = "_RotationAnimation", Palette = "_Colors", PivotRate = "_Pivot";

    /// <summary>
    /// Entries may be null, so loops over them have to check.
    /// </summary>
    public abstract IReadOnlyList<LiveGlowStickGroup?> Groups { get; }

    /// <summary>None hides all.</summary>
    protected void ShowOnly(List<int>? ids)
    {
        // Groups that are not listed are switched off here, not left as they were.
        foreach (var group in Groups)
            if (group != null) group.Object.Active = ids?.Contains(group.Id) ?? false;
    }
}

/// <summary>Glow sticks that an audience swings in time with the song. They are never thinner than some pixels, and get darker instead.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class GlowStickView : LiveGlowStickViewBase
{
    const int MaxColorCount = 5;

    static readonly PropertyId DataCountId = DataCount, IndexId = Index, FrameDiffId = FrameDiff, SpeedDiffId = SpeedDiff, PositionsId = Positions,
        RotationsId = Rotations, PaletteId = Palette, PivotId = PivotRate, Multiply = "_MultiplyColor",
        Size = "_StickScale", DepthToHeight = "_DepthToScreenHeight",
        MinWidth = "_MinWidthInPixels", DepthFactor = "_ColorDepthFactor", DepthFrom = "_ColorDepthFactorFrom", DepthRange = "_ColorDepthFactorRange";

    [Authored] List<LiveGlowStickGroup?> _glowStickGroups = [];
    [Authored] List<ColorBehaviour> _colors = [];
    [Authored] ColorObject? _multiplyColor;

    readonly Vector4[] colors = new Vector4[MaxColorCount], positions = new Vector4[GlowStickAnimation.SampleCount];
    readonly Matrix4x4[] rotations = new Matrix4x4[GlowStickAnimation.SampleCount];
    /// <summary>
    /// The swing whose samples the arrays hold. It is compared by reference, so changed curves in
    /// the same object are not sampled again until the view is next enabled.
    /// </summary>
    GlowStickAnimation? sampled;
    MaterialPropertySetter? setter;

    public override IReadOnlyList<LiveGlowStickGroup?> Groups => _glowStickGroups;

    [Authored] public GlowStickAnimation? Animation { get; set; }
    /// <summary>Where a stick is held: -1 at its lower end.</summary>
    [Authored] public float Pivot { get; set; } = -.8f;
    [Authored] public Vector2 StickScale { get; set; } = new(.03f, .15f);
    [Authored] public float MinWidthInPixels { get; set; } = .5f;
    /// <summary>Far ones are so bright, from one distance over another.</summary>
    [Authored] public float ColorDepthFactor { get; set; } = .3f;
    [Authored] public float ColorDepthFactorFrom { get; set; }
    [Authored] public float ColorDepthFactorRange { get; set; } = 100;

    public override void Rest()
    {
        base.Rest();
        // Groups that a setting clip has hidden would otherwise stay hidden, since Active keeps
        // its last value.
        UpdateVisibleGroups(showAllGroups: true, null);
    }

    public void UpdateVisibleGroups(bool showAllGroups, List<int>? visibleGroupIds)
    {
        if (!showAllGroups) ShowOnly(visibleGroupIds);
        else
            foreach (var group in _glowStickGroups)
                if (group != null) group.Object.Active = true;
    }

    /// <summary>
    /// Forgetting the sampled swing makes the next late update fill the arrays anew.
    /// </summary>
    protected override void OnEnabled() => (setter, sampled) = (Object.Get<MaterialPropertySetter>(), null);

    protected override void OnLateUpdate()
    {
        if (Animation is not { } swing || setter == null) return;
        // Five slots are filled whatever the list holds: two colours give 0, 1, 0, 1, 0, and an
        // empty list gives white.
        for (int i = 0; i < colors.Length; i++) colors[i] = _colors.Count == 0 ? Vector4.One : _colors[i % _colors.Count].GetLinearColor().Vector;
        // Here last is 60, unlike the two-floor view's 59, so the end itself is no sample.
        if (sampled != swing) swing.Sample(positions, rotations, GlowStickAnimation.SampleCount);
        sampled = swing;
        setter.SetVectorArray(PaletteId, colors);
        setter.SetColor(Multiply, _multiplyColor?.GetGammaColor() ?? Color.White);
        setter.SetFloat(DataCountId, GlowStickAnimation.SampleCount);
        setter.SetFloat(FrameDiffId, swing.FrameDiffRate);
        setter.SetFloat(SpeedDiffId, swing.SpeedDiffRate);
        setter.SetFloat(IndexId, swing.GetAnimationIndex());
        setter.SetVectorArray(PositionsId, positions);
        setter.SetMatrixArray(RotationsId, rotations);
        setter.SetFloat(PivotId, Pivot);
        setter.SetVector(Size, new(StickScale, 0, 0));
        // The height of the view at depth 1, so that a depth times this gives the height seen
        // there. Dividing by 360 halves the angle and turns degrees into radians at once: 60
        // degrees give 2 * tan(30°), about 1.155.
        setter.SetFloat(DepthToHeight, 2 * MathF.Tan(LiveApplication.Instance.MainCamera.FieldOfView * MathF.PI / 360));
        setter.SetFloat(MinWidth, MinWidthInPixels);
        // Authored as a gamma value and made linear, as the palette's colours are.
        setter.SetFloat(DepthFactor, Color.ToLinear(ColorDepthFactor));
        setter.SetFloat(DepthFrom, ColorDepthFactorFrom);
        setter.SetFloat(DepthRange, ColorDepthFactorRange);
    }
}

public sealed class GlowStickTimelineTrack() : Track<GlowStickView>("Glow Stick");

public sealed class GlowStickTimelineClip : TellingClip<GlowStickView>
{
    [Authored] public GlowStickAnimation Animation = new();

    /// <summary>
    /// The same object is handed over on every call, so the view samples it once and not in each
    /// frame.
    /// </summary>
    protected override void Tell(GlowStickView target, in TimelineFrame frame) => target.Animation = Animation;
}

public sealed class GlowStickSettingTimelineTrack() : Track<GlowStickView>("Glow Stick Setting");

public sealed class GlowStickSettingTimelineClip : TellingClip<GlowStickView>
{
    /// <summary>
    /// These defaults match the view's own, so an untouched clip changes none of them.
    /// </summary>
    [Authored] public float Pivot = -.8f, MinWidthInPixels = .5f, ColorDepthFactor = .3f, ColorDepthFactorFrom, ColorDepthFactorRange = 100;
    [Authored] public Vector2 StickScale = new(.03f, .15f);
    /// <summary>Only those in the list.</summary>
    [Authored] public bool ShowCustomGroup;
    [Authored] public List<int> VisibleGroupIds = [];

    protected override void Tell(GlowStickView target, in TimelineFrame frame)
    {
        (target.Pivot, target.StickScale, target.MinWidthInPixels) = (Pivot, StickScale, MinWidthInPixels);
        (target.ColorDepthFactor, target.ColorDepthFactorFrom, target.ColorDepthFactorRange) = (ColorDepthFactor, ColorDepthFactorFrom, ColorDepthFactorRange);
        // The list counts only with ShowCustomGroup on. If it is then empty, all groups are
        // hidden.
        target.UpdateVisibleGroups(!ShowCustomGroup, VisibleGroupIds);
    }
}
