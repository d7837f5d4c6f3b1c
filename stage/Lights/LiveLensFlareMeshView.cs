/*
 * Draws the flares of fixed lights as quads from one sprite atlas. For a camera, AddFlares finds
 * the place and size of each lit flare's source in the picture; Add then turns the flare's visible
 * particles into quads and ends them with Finish. LiveLensFlareView supplies scale and colour,
 * each particle its sprite and its place on the line. Timeline clips act on a particle through
 * Override and Hidden, which it reads whenever it is asked and which Rest clears.
 */
using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>Flares of fixed lights: each a row of sprites on the line from its source through the picture's middle.</summary>
[Runs(Late = LateOrder.Beams)]
public sealed class LiveLensFlareMeshView : LensFlareMesh
{
    const int SamplingQualityForceOn = 0, SamplingQualityHigh = 2;

    [Authored, SpriteAtlasName] string _atlasName = "FlareAtlas";
    [Authored] List<LiveLensFlareView> _lensFlareViews = [];

    protected override string AtlasName => _atlasName;

    protected override void AddFlares(Camera camera)
    {
        foreach (var flare in _lensFlareViews)
            if (flare.Object.IsActive && flare.GetGammaColorMultiplier() > 0
                && TryFind(flare.SourceTransform, flare.ScreenEdgeBias, flare.ForceOn, out var place, out var size)) Add(flare, place, size.Y);
    }

    void Add(LiveLensFlareView flare, Vector3 place, float sourceHeight)
    {
        // Half the way from the source to its mirror image across the middle, hence the doubling
        // below. A source at (.2, .5) gives (.3, 0): distance .5 lands at (.5, .5) and distance 1
        // at (.8, .5).
        var middle = new Vector2(.5f - place.X, .5f - place.Y);
        float scale = flare.ScaleAt(sourceHeight);
        foreach (var particle in flare.ParticleViews)
        {
            if (!particle.IsSeen || !LiveSpriteAtlasManager.Instance.HasSprite(AtlasName, particle.Sprite)) continue;
            // A source right in the middle has no direction, so there only the particle's own
            // angle counts. Otherwise a source at (.5, .8) adds 0 degrees and one at (.2, .5) adds
            // 90.
            float angle = particle.Angle + (particle.AutoRotate && middle.Length() > 1e-7f ? MathF.Atan2(middle.X, -middle.Y) * 180 / MathF.PI : 0);
            AddQuad(new Vector2(place.X, place.Y) + middle * 2 * particle.Distance, new Vector2(particle.Aspect, 1) * (particle.Scale / 2 * scale), angle,
                LiveSpriteAtlasManager.Instance.GetSpriteUV(AtlasName, particle.Sprite), flare.GetGammaColor(particle).Vector);
        }
        Finish(flare.SourceTransform, flare.DepthBias, flare.ScreenEdgeBias, flare.ForceOn ? SamplingQualityForceOn : SamplingQualityHigh);
    }
}

public sealed class LiveLensFlareView : LiveColorView
{
    [Authored] public bool ForceOn { get; set; }
    [Authored] public float DepthBias { get; set; } = .1f;
    [Authored] public float ScreenEdgeBias { get; set; } = .01f;
    [Authored] Transform? _source;
    /// <summary>Sprites grow by this factor while their source grows from the one share of the picture's height to the other.</summary>
    [Authored] public bool EnableViewportScaleFactor { get; set; }
    [Authored] public float ScaleFactor { get; set; } = 2;
    [Authored] public float SourceViewportScaleMin { get; set; } = .01f;
    [Authored] public float SourceViewportScaleMax { get; set; } = .03f;
    [Authored] ColorObject? _colorObject;
    [Authored] List<LiveLensFlareParticleView> _particleViews = [];

    public Transform SourceTransform => _source ?? Transform;

    public IReadOnlyList<LiveLensFlareParticleView> ParticleViews => _particleViews;

    /// <summary>
    /// Without a colour object its factor is 1, so the flare still shows. AddFlares uses the
    /// product just to decide whether to draw; GetGammaColor applies intensity and brightness
    /// itself.
    /// </summary>
    public float GetGammaColorMultiplier() => (_colorObject?.GetGammaColorMultiplier() ?? 1) * Intensity * Brightness;

    public float ScaleAt(float sourceHeight)
    {
        // With the defaults a source height of .02 lies halfway between .01 and .03 and gives 1.5;
        // up to .01 it stays 1, from .03 on it is 2. Equal bounds would divide by zero, so they
        // turn the scaling off.
        float range = SourceViewportScaleMax - SourceViewportScaleMin;
        if (!EnableViewportScaleFactor || range == 0) return 1;
        return 1 + (ScaleFactor - 1) * Math.Clamp((sourceHeight - SourceViewportScaleMin) / range, 0, 1);
    }

    public Color GetGammaColor(LiveLensFlareParticleView particle)
    {
        var color = particle.GetGammaColor().Times(_colorObject?.GetGammaColor() ?? Color.White);
        // Strength works on linear light, so halving it halves the light and not the gamma value.
        // The particle's alpha is multiplied into the colour parts as well as into the resulting
        // alpha.
        float strength = Color.A * Intensity * Brightness;
        return new(color.R * color.A * Lit(Color.R), color.G * color.A * Lit(Color.G), color.B * color.A * Lit(Color.B), color.A * Color.A);

        float Lit(float part) => Engine.Color.ToGamma(Engine.Color.ToLinear(part) * strength);
    }
}

/// <summary>A sprite of a flare. A timeline may put other values before its own.</summary>
public sealed class LiveLensFlareParticleView : TimelineTarget
{
    /// <summary>Its name in the atlas.</summary>
    [Authored] string _sprite = "";
    [Authored] float _aspect = 1, _angle, _scale = 1;
    [Authored] bool _autoRotate;
    /// <summary>0 at the source, .5 in the picture's middle, 1 as far beyond.</summary>
    [Authored] float _distance;
    [Authored] Color _color = Color.White;
    [Authored] ColorObject? _colorObject;

    /// <summary>What a timeline says in place of its own values; none while it doesn't.</summary>
    public LiveLensFlareParticleTimelineClip? Override { get; set; }

    public bool Hidden { get; set; }

    public override void Rest()
    {
        base.Rest();
        (Override, Hidden) = (null, false);
    }

    public bool IsSeen => Object.IsActive && Enabled && !Hidden;

    /// <summary>
    /// An override replaces these values all together, even those left at the clip's defaults: a
    /// clip with Scale 1 undoes a particle's own scale of 3.
    /// </summary>
    public string Sprite => Override?.Sprite ?? _sprite;
    public float Aspect => Override?.Aspect ?? _aspect;
    public bool AutoRotate => Override?.AutoRotate ?? _autoRotate;
    public float Angle => Override?.Angle ?? _angle;
    public float Scale => Override?.Scale ?? _scale;
    public float Distance => Override?.Distance ?? _distance;

    public Color GetGammaColor() => (Override?.Color ?? _color).Times(_colorObject);
}

public sealed class LiveLensFlareParticleTimelineTrack() : Track<LiveLensFlareParticleView>("Particle");

public sealed class LiveLensFlareParticleTimelineClip : TellingClip<LiveLensFlareParticleView>
{
    /// <summary>Off: it has its own values again, but stays hidden if it was.</summary>
    [Authored] public bool Enabled = true;
    [Authored] public bool Hidden, AutoRotate;
    [Authored] public string Sprite = "";
    [Authored] public float Aspect = 1, Angle, Scale = 1, Distance;
    [Authored] public Color Color = Color.White;

    protected override void Tell(LiveLensFlareParticleView target, in TimelineFrame frame)
    {
        // The clip itself is handed over, not a copy, so later changes to its fields show the next
        // time the flare is built.
        target.Override = Enabled ? this : null;
        if (Enabled) target.Hidden = Hidden;
    }
}
