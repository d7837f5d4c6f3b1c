/*
 * Lights a field of billboards through one material that the renderers in a list share. A clip's
 * Tell refills the view's brightness table when the clip's number differs from the one shown, then
 * turns the time into an index into that table. The view keeps table, palette and size on its own
 * side and sends them in each late update, while the index goes straight to the material. Rest
 * fills the table with 1 and forgets the clip's number.
 */
namespace DALU2.Live;

/// <summary>Fields of small lights that flicker by a table of 30 brightnesses, each at a place of its own in it.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class LiveBillboardParticleView : TimelineTarget
{
    public const int MaxAnimationDataCount = 30;
    const int MaxColorCount = 10;

    static readonly PropertyId MainTex = "_MainTex", Palette = "_Colors", Size = "_Size", Brightnesses = "_BrightnessAnimation", Count = "_AnimationDataCount",
        Index = "_AnimationIndex";

    [Authored] Shader _shader = null!;
    [Authored] List<Renderer?> _groups = [];
    [Authored] Texture? _texture;
    [Authored] Vector2 _size = new(.1f);
    [Authored] List<Color> _colors = [Color.White];

    readonly Color[] colors = new Color[MaxColorCount];
    readonly float[] brightnesses = new float[MaxAnimationDataCount];
    Material material = null!;

    /// <summary>The clip whose table is shown; clips with one number share theirs.</summary>
    public int CurrentAnimationId { get; set; } = -1;

    protected override void OnCreated()
    {
        material = new(_shader);
        foreach (var group in _groups) group?.ShowMaterial(material);
        SetBrightnessAnimation(1);
    }

    public override void Rest()
    {
        base.Rest();
        SetBrightnessAnimation(1);
        // With -1 the next clip finds another number than its own and samples its curve again,
        // even if it was the last one shown.
        CurrentAnimationId = -1;
    }

    public void SetBrightnessAnimation(Curve curve)
    {
        // Dividing by 29, not 30, puts entry 0 at the curve's start and entry 29 exactly at its
        // end, 1.
        for (int i = 0; i < brightnesses.Length; i++) brightnesses[i] = curve.Evaluate(i / (MaxAnimationDataCount - 1f));
    }

    public void SetBrightnessAnimation(float brightness) => brightnesses.AsSpan().Fill(brightness);

    public void SetAnimationIndex(int animationIndex) => material.Set(Index, (float)animationIndex);

    protected override void OnLateUpdate()
    {
        // A short list repeats: with 3 colours, slot 4 takes colour 1. It must hold at least one.
        for (int i = 0; i < colors.Length; i++) colors[i] = _colors[i % _colors.Count];
        material.Set(MainTex, _texture);
        material.SetArray(Palette, colors);
        material.Set(Size, new Vector4(_size, 0, 0));
        material.SetArray(Brightnesses, brightnesses);
        material.Set(Count, (float)MaxAnimationDataCount);
    }
}

public sealed class LiveBillboardParticleTimelineTrack() : Track<LiveBillboardParticleView>("Particle");

public sealed class LiveBillboardParticleTimelineClip : TellingClip<LiveBillboardParticleView>
{
    [Authored] public int AnimationId;
    [Authored] public Curve BrightnessAnimation = Curve.Constant(0, 1, 0);
    /// <summary>Times in a second, or in a measure.</summary>
    [Authored] public float Speed = 1;
    [Authored] public bool AdjustBPM, ForceOnForDebug;

    protected override void Tell(LiveBillboardParticleView target, in TimelineFrame frame)
    {
        // The curve is read only when the number changes, so a change to it under the same number
        // stays unseen until then.
        if (target.CurrentAnimationId != AnimationId)
        {
            if (ForceOnForDebug) target.SetBrightnessAnimation(1); else target.SetBrightnessAnimation(BrightnessAnimation);
            target.CurrentAnimationId = AnimationId;
        }
        float time = LiveTimelineManager.HasInstance ? (float)LiveTimelineManager.Instance.SceneTime : (float)frame.Time;
        float at = Speed * (AdjustBPM ? LiveApplication.Instance.RhythmManager?.SceneTimeToMeasure(time) ?? 0 : time);
        // Only the fraction counts: 2.75 gives .75 * 30 = 22.5, so entry 22. Floor also wraps
        // times below 0: -.25 becomes .75.
        target.SetAnimationIndex((int)((at - MathF.Floor(at)) * LiveBillboardParticleView.MaxAnimationDataCount));
    }
}
