/*
 * Lets timelines write eye, key light and rim light values into lighting views, through pairs of a
 * track and a clip. A clip's Tell copies its authored values into the target's Light, and
 * CharacterLightingView carries them to performers and props in its late update. Clips for single
 * performers also set switches and a weight on their view. The track decides what happens on
 * release: the common light goes back to the stage's look, a personal view has its switches reset.
 */
namespace DALU2.Live.Character;

// What timelines say about the light on performers: first on all of them, then on single ones. Glow is written down as seen on screen.

public abstract class LightingTrack(string clipName) : Track<CharacterLightingView>(clipName)
{
    /// <summary>The light on all performers belongs to the look of the stage.</summary>
    protected override void Release(CharacterLightingView target) => StageLooks.GiveBack();
}

/// <summary>
/// Releases through the same ResetEnabled that CharacterLightingView calls on its personal views to
/// have all lit alike again. Only this track's own target is touched.
/// </summary>
public abstract class PersonalLightingTrack(string clipName) : Track<PersonalLightingView>(clipName)
{
    protected override void Release(PersonalLightingView target) => target.ResetEnabled();
}

public sealed class EyeColorTimelineTrack() : LightingTrack("Eye Color");

/// <summary>The eyes of all performers, or of one.</summary>
public abstract class EyeColorClip<TLight> : TellingClip<TLight> where TLight : LightingView
{
    /// <summary>
    /// Both glows are turned into linear values on the way to the light; the visibility is passed
    /// on as it is.
    /// </summary>
    [Authored] public float HighlightGlow = 1, HighlightVisibility = 1, EyeGlow;
    [Authored] public Color HighlightColor = Color.White;
    /// <summary>Painted over the irises, as thickly as the alpha says.</summary>
    [Authored] public Color LeftEyeChangeColor = new(1, 1, 1, 0), RightEyeChangeColor = new(1, 1, 1, 0);

    /// <summary>
    /// The frame isn't read: a clip tells the same values from its beginning to its end.
    /// </summary>
    protected override void Tell(TLight target, in TimelineFrame frame)
    {
        // Taken by reference, so that the assignments land in the view's own light. Fields not
        // named here keep their values, which lets eye, key and rim clips fill one light side by
        // side.
        ref var light = ref target.Light;
        (light.HighlightGlow, light.HighlightColor, light.HighlightVisibility) = (Color.ToLinear(HighlightGlow), HighlightColor, HighlightVisibility);
        (light.EyeGlow, light.LeftEyeChangeColor, light.RightEyeChangeColor) = (Color.ToLinear(EyeGlow), LeftEyeChangeColor, RightEyeChangeColor);
    }
}

public sealed class EyeColorTimelineClip : EyeColorClip<CharacterLightingView>;

public sealed class KeyLightTimelineTrack() : LightingTrack("Key Light");

/// <summary>The key light on all performers, or on one.</summary>
public abstract class KeyLightClip<TLight> : TellingClip<TLight> where TLight : LightingView
{
    [Authored] public float HeightGradationFactor = 1;
    [Authored] public Color ShadowColor = Color.White, AdditiveColor = Color.Black;
    /// <summary>Heights between which the added colour comes: there is none at the first, and all of it at the second.</summary>
    [Authored] public float AdditiveColorRangeFrom = 1, AdditiveColorRangeTo = -1;

    protected override void Tell(TLight target, in TimelineFrame frame)
    {
        ref var light = ref target.Light;
        (light.HeightGradationFactor, light.ShadowColor, light.AdditiveColor) = (HeightGradationFactor, ShadowColor, AdditiveColor);
        // Stored as a start and a signed span: the defaults 1 and -1 become (1, -2, 0, 0). A span
        // below zero means that the added colour grows downwards, here with half of it at height
        // 0.
        light.AdditiveColorThreshold = new(AdditiveColorRangeFrom, AdditiveColorRangeTo - AdditiveColorRangeFrom, 0, 0);
    }
}

public sealed class KeyLightTimelineClip : KeyLightClip<CharacterLightingView>
{
    /// <summary>
    /// Kept out of the shared base, since the personal clip has saturation fields under other
    /// names; both end in the same two fields of the light.
    /// </summary>
    [Authored] public float KeyLightBodySaturationFactor = 1, KeyLightHairSaturationFactor = 1;

    protected override void Tell(CharacterLightingView target, in TimelineFrame frame)
    {
        base.Tell(target, in frame);
        (target.Light.KeyLightBodySaturationFactor, target.Light.KeyLightHairSaturationFactor) = (KeyLightBodySaturationFactor, KeyLightHairSaturationFactor);
    }
}

public sealed class RimLightTimelineTrack() : LightingTrack("Rim Light");

public sealed class RimLightTimelineClip : TellingClip<CharacterLightingView>
{
    /// <summary>Half of it counts.</summary>
    [Authored] public float RimLightOverflow;
    /// <summary>
    /// Unlike the overflow, passed on whole: 1 and 1 arrive as .5 and 1.
    /// </summary>
    [Authored] public float BackRimLight;

    protected override void Tell(CharacterLightingView target, in TimelineFrame frame) =>
        (target.Light.RimLightOverflow, target.Light.BackRimLight) = (RimLightOverflow * .5f, BackRimLight);
}

public sealed class PersonalEyeColorTimelineTrack() : PersonalLightingTrack("Personal Eye Color");

public sealed class PersonalEyeColorTimelineClip : EyeColorClip<PersonalLightingView>
{
    /// <summary>
    /// Written even when false, so a clip with a switch off also clears what an earlier clip had
    /// switched on. The values themselves go into the light either way.
    /// </summary>
    [Authored] public bool HighlightColorEnabled, EyeGlowEnabled, EyeChangeColorEnabled;
    [Authored] public float Weight = 1;

    protected override void Tell(PersonalLightingView target, in TimelineFrame frame)
    {
        base.Tell(target, in frame);
        (target.HighlightColorEnabled, target.EyeGlowEnabled, target.EyeChangeColorEnabled) = (HighlightColorEnabled, EyeGlowEnabled, EyeChangeColorEnabled);
        // Handed to the view beside the light, neither multiplied into the values nor clamped
        // here. Eyes, key light and rim light each have a weight of their own, so one track
        // doesn't disturb another's.
        target.EyeColorWeight = Weight;
    }
}

public sealed class PersonalKeyLightTimelineTrack() : PersonalLightingTrack("Personal Key Light");

public sealed class PersonalKeyLightTimelineClip : KeyLightClip<PersonalLightingView>
{
    /// <summary>
    /// The clip holds no colour or direction for the key light itself; the first two only say
    /// whether the view's own are to count.
    /// </summary>
    [Authored] public bool ColorEnabled, RotationEnabled, SaturationEnabled, OtherPropertiesEnabled;
    [Authored] public float BodySaturationFactor = 1, HairSaturationFactor = 1, Weight = 1;

    protected override void Tell(PersonalLightingView target, in TimelineFrame frame)
    {
        // The base fills the light's shared fields; what follows adds only what a single performer
        // needs, the saturation among it.
        base.Tell(target, in frame);
        (target.KeyLightColorEnabled, target.KeyLightRotationEnabled) = (ColorEnabled, RotationEnabled);
        (target.KeyLightSaturationEnabled, target.KeyLightOtherPropertiesEnabled) = (SaturationEnabled, OtherPropertiesEnabled);
        (target.Light.KeyLightBodySaturationFactor, target.Light.KeyLightHairSaturationFactor) = (BodySaturationFactor, HairSaturationFactor);
        target.KeyLightWeight = Weight;
    }
}

public sealed class PersonalRimLightTimelineTrack() : PersonalLightingTrack("Personal Rim Light");

public sealed class PersonalRimLightTimelineClip : TellingClip<PersonalLightingView>
{
    /// <summary>
    /// As with the key light, colour and rotation are only switched here, not given.
    /// </summary>
    [Authored] public bool ColorEnabled, RotationEnabled, OtherPropertiesEnabled;
    [Authored] public float RimLightOverflow, BackRimLight, Weight = 1;

    /// <summary>
    /// Has no shared base with the clip for all performers, so the halving stands in both and must
    /// be changed in both: an overflow of .6 arrives as .3 either way.
    /// </summary>
    protected override void Tell(PersonalLightingView target, in TimelineFrame frame)
    {
        (target.RimLightColorEnabled, target.RimLightRotationEnabled, target.RimLightOtherPropertiesEnabled) =
            (ColorEnabled, RotationEnabled, OtherPropertiesEnabled);
        (target.Light.RimLightOverflow, target.Light.BackRimLight, target.RimLightWeight) = (RimLightOverflow * .5f, BackRimLight, Weight);
    }
}
