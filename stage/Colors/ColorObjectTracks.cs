/*
 * Timeline clips that write alpha, colour, lightness or a lightness multiplier into colour
 * objects. A track hands its colour space to its clips while it creates the mixer. An animated
 * clip then sends itself through the target, which calls it back with each object; the clip picks
 * the value for that object's place and writes it. Setting clips have no such place and write one
 * number to each object.
 */
namespace DALU2.Live.ColorV2;

/// <summary>Bound to a <see cref="ColorObject"/>, a group or groups of them.</summary>
public abstract class ColorObjectTimelineTrack(string clipName) : Track<ColorObjectTarget>(clipName)
{
    /// <summary>Of all its clips.</summary>
    [Authored] ColorSpaceType _colorSpaceType;

    protected override MixerBehaviour CreateMixer()
    {
        foreach (var clip in Clips)
            if (clip.Asset is IColorSpaceClip asset) asset.ColorSpaceType = _colorSpaceType;
        return new();
    }
}

interface IColorSpaceClip
{
    ColorSpaceType ColorSpaceType { set; }
}

/// <summary>Runs through values for each colour object; for all at once when they don't differ.</summary>
public abstract class ColorObjectTimelineClip : AnimatedClip<ColorObjectTarget>, IColorObjectApplier, IColorSpaceClip
{
    /// <summary>
    /// Must be set before Apply, which has no parameter to carry it. It serves the whole target in
    /// the shared case and is overwritten for each object in the indexed one.
    /// </summary>
    LightObjectAnimationOutput place;

    public ColorSpaceType ColorSpaceType { get; set; }

    protected abstract void Write(ColorObject target, in LightObjectAnimationOutput place);

    protected sealed override void Animate(ColorObjectTarget target)
    {
        // With an index, the third of five objects is animated at At(2, 5). Without one, At(0, 1)
        // is worked out once and each object gets the same place.
        if (Animation.IndexHasMeaning)
        {
            target.ApplyWithIndex(this);
            return;
        }
        place = At(0, 1);
        target.Apply(this);
    }

    public void Apply(ColorObject colorObject) => Write(colorObject, in place);

    public void ApplyWithIndex(ColorObject colorObject, int index, int count)
    {
        place = At(index, count);
        Apply(colorObject);
    }
}

public sealed class AlphaTimelineTrack() : ColorObjectTimelineTrack("Alpha");

public sealed class AlphaTimelineClip : ColorObjectTimelineClip
{
    [Authored] public float Alpha = 1;
    [Authored] public List<float> Alphas = [1];

    protected override int DataCount => Alphas.Count;

    /// <summary>
    /// The track's colour space is not applied to alpha. An Alpha of .5 and a list value of .4 give
    /// .2.
    /// </summary>
    protected override void Write(ColorObject target, in LightObjectAnimationOutput place) => target.SetAlpha(Alpha * place.Of(Alphas));
}

public sealed class ColorTimelineTrack() : ColorObjectTimelineTrack("Color");

/// <summary>One colour after the other, or all of them side by side.</summary>
public sealed class ColorTimelineClip : ColorObjectTimelineClip
{
    [Authored] public List<Color> Colors = [Color.White];

    protected override int DataCount => Colors.Count;

    protected override void Write(ColorObject target, in LightObjectAnimationOutput place)
    {
        if (!Animation.IsLineGradation)
        {
            // A count of 0 ends a gradation that an earlier clip may have left on the object.
            target.ColorArrayCount = 0;
            target.SetGammaColor(ColorSpaceType.ToGamma(place.Of(Colors)));
            return;
        }
        // White replaces a plain colour left by an earlier clip.
        target.SetGammaColor(Color.White);
        target.ColorArrayRate = LiveLightObjectAnimationUtil.ComputeGradationRate(place.RhythmTime, Colors.Count, Animation.IsLoop,
            Animation.LineGradationFlowColor);
        target.ColorArrayUVScale = Animation.LineGradationUVRateScale;
        target.ColorArrayIsLoop = Animation.IsLoop;
        target.ColorArrayIsBlend = Animation.BlendType != LightObjectAnimationBlendType.None;
        // The object's array has 32 places: of 40 colours the first 32 are written. The loop below
        // reads this count, so it must be set first.
        target.ColorArrayCount = Math.Min(Colors.Count, ColorObject.MaxArraySize);
        for (int i = 0; i < target.ColorArrayCount; i++) target.SetGammaColorArrayElement(i, ColorSpaceType.ToGamma(Colors[i]));
    }
}

public sealed class LightnessTimelineTrack() : ColorObjectTimelineTrack("Lightness");

public sealed class LightnessTimelineClip : ColorObjectTimelineClip
{
    [Authored] public List<float> Lightnesses = [1];
    [Authored] public float OverrideLightness;
    [Authored] public bool ForceOnForDebug;

    protected override int DataCount => Lightnesses.Count;

    /// <summary>
    /// The debug switch gives 1 outright, past both the override and the colour space.
    /// </summary>
    protected override void Write(ColorObject target, in LightObjectAnimationOutput place) =>
        target.SetLightness(ForceOnForDebug ? 1 : ColorSpaceType.ToGamma(Override(place.Of(Lightnesses), OverrideLightness)));
}

public sealed class SettingTimelineTrack() : ColorObjectTimelineTrack("Setting");

public sealed class SettingTimelineClip : TellingClip<ColorObjectTarget>, IColorObjectApplier, IColorSpaceClip
{
    [Authored] public float LightnessMultiplier = 1;

    public ColorSpaceType ColorSpaceType { get; set; }

    protected override void Tell(ColorObjectTarget target, in TimelineFrame frame) => target.Apply(this);

    public void Apply(ColorObject colorObject) => colorObject.SetLightnessMultiplier(ColorSpaceType.ToGamma(LightnessMultiplier));

    public void ApplyWithIndex(ColorObject colorObject, int index, int count) => Apply(colorObject);
}
