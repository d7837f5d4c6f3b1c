/*
 * Lets a timeline drive the older screens. Each clip holds authored values and passes them to its
 * track's target, by setting properties or calling methods such as Show and SetCamera. The targets
 * keep what they are told and draw it later, in their own late update. Where two clips write the
 * same property of one screen, the later write stays.
 */
namespace DALU2.Live;

// Tracks of the older screens.

public sealed class LiveTextureMovieTimelineTrack() : Track<LiveScreenViewBase>("Texture Movie");

public sealed class LiveUvAnimationTextureTimelineTrack() : Track<LiveScreenViewBase>("UV Animation");

/// <summary>
/// Films and pictures share this path, and the target decides whether it can show them: a picture
/// clip on a LiveScreenView is refused by Show, which logs that once and keeps the former content.
/// </summary>
public abstract class ShowingClip<T> : TellingClip<LiveScreenViewBase> where T : LayerSetting, new()
{
    [Authored] public T Setting = new();

    protected sealed override void Tell(LiveScreenViewBase target, in TimelineFrame frame)
    {
        // The setting is moved to the frame's time before it is handed over. Show keeps this very
        // object, so playing it further also changes what the screen draws.
        Setting.Play((float)frame.Time, frame.Rate);
        target.Show(Setting);
    }
}

public sealed class LiveTextureMovieTimelineClip : ShowingClip<TextureMovieSetting>;

public sealed class LiveUvAnimationTextureTimelineClip : ShowingClip<TurningPictureSetting>;

/// <summary>A picture that turns about its middle unless it says otherwise.</summary>
public sealed class TurningPictureSetting : UvAnimationSetting
{
    /// <summary>
    /// It is still a UvAnimationSetting, so LiveCameraScreenView places it as a picture, with this
    /// pivot as the centre of its turn.
    /// </summary>
    public TurningPictureSetting() => Pivot = new(.5f);
}

public sealed class LiveScreenSettingTimelineTrack() : Track<LiveScreenViewBase>("Setting");

public sealed class LiveScreenSettingTimelineClip : TellingClip<LiveScreenViewBase>
{
    /// <summary>
    /// StageEffectBlendRate ends up in the screen's FloorEffectBlendRate. Brightness isn't among
    /// these values, so the clip leaves it alone.
    /// </summary>
    [Authored] public float StageEffectBlendRate = 1, Alpha = 1, Intensity = 1;
    [Authored] public Color Color = Color.White, AdditiveColor = Color.Black;
    [Authored] public bool ForceDisplayCharacterShadow;

    protected override void Tell(LiveScreenViewBase target, in TimelineFrame frame)
    {
        (target.Alpha, target.Intensity, target.Color, target.AdditiveColor) = (Alpha, Intensity, Color, AdditiveColor);
        (target.FloorEffectBlendRate, target.ForceDisplayCharacterShadow) = (StageEffectBlendRate, ForceDisplayCharacterShadow);
    }
}

public sealed class LiveScreenBrightnessTimelineTrack() : Track<LiveScreenColorView>("Brightness");

/// <summary>
/// Its target is a LiveScreenColorView, which only holds values; the Brightness of a
/// LiveScreenViewBase isn't changed here.
/// </summary>
public sealed class LiveScreenBrightnessTimelineClip : AnimatedClip<LiveScreenColorView>
{
    [Authored] public List<float> Brightnesses = [1];
    [Authored] public float OverrideBrightness;
    /// <summary>
    /// Sets the brightness to 1, whatever the list and the override say.
    /// </summary>
    [Authored] public bool ForceOnForDebug;

    protected override int DataCount => Brightnesses.Count;

    /// <summary>It counts as the second of several.</summary>
    protected override void Animate(LiveScreenColorView target) =>
        target.Brightness = ForceOnForDebug ? 1 : Override(At(1, 1).Of(Brightnesses), OverrideBrightness);
}

public sealed class LiveCameraScreenSettingTimelineTrack : Track<LiveCameraScreenView>;

public sealed class LiveCameraScreenSettingTimelineClip : TellingClip<LiveCameraScreenView>
{
    /// <summary>
    /// LiveScreenSettingTimelineClip writes the same Intensity, so with both on one screen the last
    /// one told counts.
    /// </summary>
    [Authored] public float Intensity = 1;
    [Authored] public Color TextureColor = Color.White;
    [Authored] public bool IsLightMapEnabled;
    [Authored] public float MinLightMapBlendRate, LightMapBlendRate = 1;
    [Authored] public LiveCameraScreenSourceType CameraSourceType;
    /// <summary>The number of its camera is that of the type, its shape that of the screen.</summary>
    [Authored] public CameraScreenSetting Camera = new();

    protected override void Tell(LiveCameraScreenView target, in TimelineFrame frame)
    {
        (target.Intensity, target.TextureColor) = (Intensity, TextureColor);
        target.SetLightMap(IsLightMapEnabled, MinLightMapBlendRate, LightMapBlendRate);
        // Telling the same type and Camera object again is cheap, because SetCamera compares them
        // with the last pair and returns.
        target.SetCamera(CameraSourceType, Camera);
    }
}

public sealed class LiveOutsideScreenColorTimelineTrack() : Track<LiveOutsideScreenView>("Color");

public sealed class LiveOutsideScreenColorTimelineClip : TellingClip<LiveOutsideScreenView>
{
    /// <summary>
    /// Picks the entry in the screen's list of fades, counted from 0, so clips with different
    /// numbers don't replace each other's colours.
    /// </summary>
    [Authored] public int Index;
    [Authored] public FadeColorSetting FadeColorSetting = new();

    protected override void Tell(LiveOutsideScreenView target, in TimelineFrame frame) => target.SetFadeColorSetting(Index, FadeColorSetting);
}

public sealed class LiveStudioStagePanelSettingTimelineTrack() : Track<LiveStudioStagePanelView>("Panel");

public sealed class LiveStudioStagePanelSettingTimelineClip : PanelSettingClip;
