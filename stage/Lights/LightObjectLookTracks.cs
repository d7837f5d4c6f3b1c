/*
 * Sets the look of lamps from timelines: the colour, lightness and settings of face, beam and
 * flare, plus one global value for a flare mesh. A look track writes its three colour space types
 * into its clips when the mixer is created, and the clips use them to turn each part's values into
 * gamma. The target then calls ApplyLightObject lamp by lamp, and the clip writes into the parts
 * that the lamp has. Colour, lightness and lightness multiplier are set separately on a part's
 * ColorObject, so the three kinds of clip can work on one lamp together.
 */
namespace DALU2.Live.LightObject;

/// <summary>In which form a clip's values for each part of a lamp are written down.</summary>
public readonly record struct LightPartSpaces(ColorSpaceType Source, ColorSpaceType Beam, ColorSpaceType LensFlare);

/// <summary>
/// Colour and lightness clips derive from LightObjectClip but setting clips do not, so this
/// interface lets a single loop in the track reach all three.
/// </summary>
interface ILightPartClip
{
    LightPartSpaces Spaces { set; }
}

/// <summary>The look of lamps; face, beam and flare may have their values in other forms.</summary>
public abstract class LightObjectLookTrack(string clipName) : LightObjectTrack(clipName)
{
    [Authored] ColorSpaceType _sourceColorSpaceType, _beamColorSpaceType, _lensFlareColorSpaceType;

    /// <summary>
    /// Clips have no authored colour space of their own, so they get the track's before the mixer
    /// is returned. A clip that misses this step keeps the default Spaces, which is the enum's zero
    /// value for each part.
    /// </summary>
    protected override MixerBehaviour CreateMixer()
    {
        foreach (var clip in Clips)
            if (clip.Asset is ILightPartClip asset) asset.Spaces = new(_sourceColorSpaceType, _beamColorSpaceType, _lensFlareColorSpaceType);
        return new();
    }
}

public sealed class LightObjectColorTimelineTrack() : LightObjectLookTrack("Color");

public sealed class LightObjectColorTimelineClip : LightObjectClip, ILightPartClip
{
    /// <summary>Each part has its own list; they must be equally long.</summary>
    [Authored] public bool SeparateColors;
    [Authored] public List<Color> Colors = [Color.White], SourceColors = [Color.White], BeamColors = [Color.White], LensFlareColors = [Color.White];

    /// <summary>
    /// Held in a field so that Show gets the same delegate each time instead of a new one per call.
    /// It reads Spaces when it runs, so it follows a later assignment by the track.
    /// </summary>
    readonly Func<Color, Color> encode;

    public LightObjectColorTimelineClip() => encode = color => Spaces.Source.ToGamma(color);

    public LightPartSpaces Spaces { get; set; }

    List<Color> Main => SeparateColors ? SourceColors : Colors;

    /// <summary>
    /// A single place is used to read all three lists, and DataCount comes from the source list
    /// alone, so unequal lengths cannot be served. With 3 source, 3 beam and 2 flare colours this
    /// is false, and DataCount is 0 unless a line gradation is on.
    /// </summary>
    bool HasColorsForAll => !SeparateColors || BeamColors.Count == SourceColors.Count && LensFlareColors.Count == SourceColors.Count;

    /// <summary>A gradation lies on the face alone, whatever the other lists say.</summary>
    protected override int DataCount => Animation.IsLineGradation || HasColorsForAll ? Main.Count : 0;

    public override void ApplyLightObject(LightObjectView view, int index, int count, bool flip)
    {
        var place = At(index, count);
        if (view.SourceView is { } source)
        {
            // Ends a gradation left on by an earlier clip before the branch below, so that a plain
            // colour does not leave it running. The gradation branch starts it again with Show.
            source.ColorGradation.End();
            if (Animation.IsLineGradation)
            {
                // The gradation carries the colours now, so the single colour goes to white
                // instead of keeping what an earlier clip set.
                source.ColorObject?.SetGammaColor(Color.White);
                source.ColorGradation.Show(Main, Animation, place.RhythmTime, encode);
                // Leaves before beam and flare, which keep the colours they had.
                return;
            }
            source.ColorObject?.SetGammaColor(Spaces.Source.ToGamma(place.Of(Main)));
        }
        // A gradation has colours for the face alone, and this lamp has none.
        if (!HasColorsForAll) return;
        if (view.BeamView is { } beam)
        {
            beam.ColorObject?.SetGammaColor(Spaces.Beam.ToGamma(place.Of(SeparateColors ? BeamColors : Colors)));
            // Switches off the separate colours that a sub beam colour clip turned on. When both
            // clips reach the same lamp, the one applied later decides how this flag ends up.
            beam.IsSubBeamColorEnabled = false;
        }
        view.LensFlareView?.ColorObject?.SetGammaColor(Spaces.LensFlare.ToGamma(place.Of(SeparateColors ? LensFlareColors : Colors)));
    }
}

public sealed class LightObjectLightnessTimelineTrack() : LightObjectLookTrack("Lightness");

public sealed class LightObjectLightnessTimelineClip : LightObjectClip, ILightPartClip
{
    [Authored] public List<float> Lightnesses = [1];
    /// <summary>Pulls all parts towards this lightness, and the face after that towards its own.</summary>
    [Authored] public float OverrideLightness, OverrideSourceLightness;
    /// <summary>
    /// Puts lightness 1 in place of the list, both overrides and the line gradation, so the timed
    /// values have no effect while this is on.
    /// </summary>
    [Authored] public bool ForceOnForDebug;

    readonly Func<float, float> encode;

    public LightObjectLightnessTimelineClip() => encode = light => Spaces.Source.ToGamma(light);

    public LightPartSpaces Spaces { get; set; }

    protected override int DataCount => Lightnesses.Count;

    public override void ApplyLightObject(LightObjectView view, int index, int count, bool flip)
    {
        var place = At(index, count);
        if (view.SourceView is { } source)
        {
            // As with colours, an old gradation has to end first, or it would go on under a clip
            // that sets one plain lightness.
            source.LightnessGradation.End();
            if (Animation.IsLineGradation && !ForceOnForDebug)
            {
                // The list goes to the gradation, so the face's single lightness is set to 1 and
                // does not keep an earlier, darker value. Beam and flare are not touched in this
                // branch, and the two overrides are not handed on.
                source.ColorObject?.SetLightness(1);
                source.GradationUseLightnessAsAlphaCut = Animation.LineGradationUseLightnessAsAlphaCut;
                source.LightnessGradation.Show(Lightnesses, Animation, place.RhythmTime, encode);
                return;
            }
        }
        // Overrides work on the authored value, and the conversion to gamma comes last, with each
        // part's own colour space. Converting first would mix numbers of different forms.
        float light = ForceOnForDebug ? 1 : Override(place.Of(Lightnesses), OverrideLightness);
        view.SourceView?.ColorObject?.SetLightness(Spaces.Source.ToGamma(ForceOnForDebug ? 1 : Override(light, OverrideSourceLightness)));
        view.BeamView?.ColorObject?.SetLightness(Spaces.Beam.ToGamma(light));
        view.LensFlareView?.ColorObject?.SetLightness(Spaces.LensFlare.ToGamma(light));
    }
}

public sealed class LightObjectSettingTimelineTrack() : LightObjectLookTrack("Setting");

/// <summary>Gives lamps another beam and flare.</summary>
public sealed class LightObjectSettingTimelineClip : TellingClip<LightObjectAnimationTarget>, ILightObjectApplicable, ILightPartClip
{
    [Authored] public bool IsBeamEnabled, IsLensFlareEnabled;
    [Authored, SpriteName] public string BeamSpriteName = "", LensFlareSpriteName = "";
    [Authored] public float BeamLightnessMultiplier = 1, LensFlareLightnessMultiplier = 1, SourceLightnessMultiplier = 1;
    [Authored] public float BeamDistance = 1, BeamTopScale = 1, BeamBottomScale, BeamBottomBendScale, BeamBottomBendUVRate, BeamUVScale, BeamMinWidthInPixels;
    [Authored] public LightObjectBeamView.ShaderType BeamShaderType;
    [Authored] public bool BeamSoftBoundary, BeamHiddenAtFrontView;
    /// <summary>The sprite runs along the beam.</summary>
    [Authored] public bool BeamUVAnimationEnabled;
    [Authored] public float BeamUVAnimationOffset, BeamUVAnimationSpeed = 1;
    [Authored] public float LensFlareEffectScale = 1, LensFlareEffectAngle;
    /// <summary>The look that <see cref="ResetLightObjectSetting"/> takes over.</summary>
    [Authored] public string LightObjectSettingName = "Default";

    /// <summary>
    /// Taken from the frame before the target is asked to apply, because ApplyLightObject is given
    /// no time and GetUVOffset needs one.
    /// </summary>
    double time;

    public LightPartSpaces Spaces { get; set; }

    protected override void Tell(LightObjectAnimationTarget target, in TimelineFrame frame)
    {
        time = frame.Time;
        target.Apply(this);
    }

    /// <summary>
    /// Worked out from the time itself, not added up frame by frame, so a jump in the timeline
    /// lands on the right offset. With offset 0.5 and speed 2, time 3 gives -(0.5 + 2 * 3) = -6.5;
    /// the result is not wrapped into 0 to 1.
    /// </summary>
    public float GetUVOffset() => BeamUVAnimationEnabled ? -(BeamUVAnimationOffset + BeamUVAnimationSpeed * (float)time) : 0;

    /// <summary>
    /// Gives the same look to all lamps it is called for: index, count and flip are not used. The
    /// two enabled flags are set even on a lamp that lacks the part.
    /// </summary>
    public void ApplyLightObject(LightObjectView view, int index, int count, bool flip)
    {
        (view.IsBeamEnabled, view.IsLensFlareEnabled) = (IsBeamEnabled, IsLensFlareEnabled);
        if (view.BeamView is { } beam)
        {
            (beam.SpriteName, beam.Type, beam.SoftBoundary, beam.HiddenAtFrontView) = (BeamSpriteName, BeamShaderType, BeamSoftBoundary, BeamHiddenAtFrontView);
            (beam.Distance, beam.TopScale, beam.BottomScale) = (BeamDistance, BeamTopScale, BeamBottomScale);
            (beam.BottomBendScale, beam.BottomBendUVRate, beam.MinWidthInPixels) = (BeamBottomBendScale, BeamBottomBendUVRate, BeamMinWidthInPixels);
            (beam.UVScale, beam.UVOffset) = (BeamUVScale, GetUVOffset());
            beam.ColorObject?.SetLightnessMultiplier(Spaces.Beam.ToGamma(BeamLightnessMultiplier));
        }
        // EffectAspect has no counterpart in this clip, so the flare keeps its own.
        if (view.LensFlareView is { } flare)
        {
            (flare.SpriteName, flare.EffectScale, flare.EffectAngle) = (LensFlareSpriteName, LensFlareEffectScale, LensFlareEffectAngle);
            flare.ColorObject?.SetLightnessMultiplier(Spaces.LensFlare.ToGamma(LensFlareLightnessMultiplier));
        }
        view.SourceView?.ColorObject?.SetLightnessMultiplier(Spaces.Source.ToGamma(SourceLightnessMultiplier));
    }

    /// <summary>Begins with a named look.</summary>
    public void ResetLightObjectSetting()
    {
        // Copies the look into the clip's fields, so a later change to the named look does not
        // arrive until this is called again. An unknown name does not fail but brings a zeroed
        // look, multipliers included. The enabled flags, shader type, UV animation and flare angle
        // are not part of the copy and stay as they are.
        var look = LightObjectManager.Instance.GetLightObjectSetting(LightObjectSettingName);
        (BeamSpriteName, BeamDistance, BeamTopScale, BeamBottomScale) = (look.BeamSpriteName, look.BeamDistance, look.BeamTopScale, look.BeamBottomScale);
        (BeamBottomBendScale, BeamBottomBendUVRate, BeamUVScale) = (look.BeamBottomBendScale, look.BeamBottomBendUVRate, look.BeamUVScale);
        (BeamHiddenAtFrontView, BeamSoftBoundary, BeamMinWidthInPixels) = (look.BeamHiddenAtFrontView, look.BeamSoftBoundary, look.BeamMinWidthInPixels);
        (LensFlareSpriteName, LensFlareEffectScale) = (look.LensFlareSpriteName, look.LensFlareEffectScale);
        (BeamLightnessMultiplier, LensFlareLightnessMultiplier, SourceLightnessMultiplier) =
            (look.BeamLightnessMultiplier, look.LensFlareLightnessMultiplier, look.SourceLightnessMultiplier);
    }
}

public sealed class LightObjectLensFlareTimelineTrack() : Track<LightObjectLensFlareMeshView>("Global Lens Flare Setting");

public sealed class LightObjectLensFlareTimelineClip : TellingClip<LightObjectLensFlareMeshView>
{
    /// <summary>
    /// Replaces or softens the squared facing from which the mesh gets a flare's brightness; where
    /// the outcome is 0 or less, the mesh draws no flare.
    /// </summary>
    [Authored] public float OverrideFrontViewRate;

    protected override void Tell(LightObjectLensFlareMeshView target, in TimelineFrame frame) => target.GlobalOverrideFrontViewRate = OverrideFrontViewRate;
}
