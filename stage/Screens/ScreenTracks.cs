/*
 * Lets timelines drive screen layers, the shadow source of a spot light, and the grid, colour
 * limit and layout of screens. A track names the type of target, and the clip beside it overrides
 * Tell, which passes the clip's authored values on to that target. Layer clips share one Tell,
 * which winds their setting to the frame's time before the layer gets it. The other clips send the
 * same values whatever the frame's time is.
 */
namespace DALU2.Live;

/// <summary>Lets a layer show a film, a picture or a camera while it lasts. What it showed stays until another clip begins.</summary>
public abstract class LayerClip<T> : TellingClip<ScreenLayer<T>> where T : LayerSetting, new()
{
    [Authored] public T Setting = new();

    protected sealed override void Tell(ScreenLayer<T> target, in TimelineFrame frame)
    {
        // The setting has to be at this frame's time before the layer takes it, or the layer would
        // be given the state of the last call.
        Setting.Play((float)frame.Time, frame.Rate);
        target.Set(Setting);
    }
}

public sealed class TextureMovieTimelineTrack : Track<TextureMovieLayer>;

public sealed class TextureMovieTimelineClip : LayerClip<TextureMovieSetting>;

public sealed class UvAnimationTimelineTrack : Track<UvAnimationLayer>;

public sealed class UvAnimationTimelineClip : LayerClip<UvAnimationSetting>;

public sealed class CameraScreenTimelineTrack : Track<CameraScreenLayer>;

public sealed class CameraScreenTimelineClip : LayerClip<CameraScreenSetting>;

public sealed class SpotLightShadowSourceTimelineTrack() : Track<SpotLightShadowSource>("ShadowSource");

public sealed class SpotLightShadowSourceTimelineClip : TellingClip<SpotLightShadowSource>
{
    [Authored] public bool EnableBlur;
    [Authored] public float Blur = 1, MaxBlurSize = 4, FieldOfView = 30;
    [Authored] public Vector2 BlurByUvFocus = new(.5f), BlurByUvAmount;
    [Authored] public bool OverrideCameraSetting, IsEnabled = true;

    protected override void Tell(SpotLightShadowSource target, in TimelineFrame frame)
    {
        target.SetCameraEnabled(IsEnabled);
        // A disabled camera is told nothing more, so this clip sends neither blur nor field of
        // view until IsEnabled is true.
        if (!IsEnabled) return;
        target.SetBlur(EnableBlur, Blur, BlurByUvFocus.X, BlurByUvFocus.Y, BlurByUvAmount.X, BlurByUvAmount.Y, MaxBlurSize);
        // FieldOfView counts only with OverrideCameraSetting; otherwise the camera's own setting
        // is left alone.
        if (OverrideCameraSetting) target.SetCameraSetting(FieldOfView);
    }
}

public sealed class ScreenSettingTimelineTrack() : Track<ScreenViewBase>("Setting");

public sealed class ScreenSettingTimelineClip : TellingClip<ScreenViewBase>
{
    [Authored] public bool GridEnabled = true;
    [Authored] public int GridDivision = 32;
    [Authored] public float ColorLimit = 2;

    protected override void Tell(ScreenViewBase target, in TimelineFrame frame)
    {
        target.SetGrid(GridEnabled, GridDivision);
        target.SetColorLimit(ColorLimit);
    }
}

/// <summary>Sizes and turns all that is on a screen about its middle, and moves it.</summary>
public sealed class ScreenLayoutTimelineTrack : Track<MaterialPropertySetter>;

public sealed class ScreenLayoutTimelineClip : TellingClip<MaterialPropertySetter>
{
    static readonly PropertyId ScreenTransform = "_ScreenTransform";

    [Authored] public Vector2 Position;
    [Authored] public Vector2 Scale = Vector2.One;
    /// <summary>Degrees.</summary>
    [Authored] public float Rotation;

    /// <summary>
    /// The factors work from left to right: the middle goes to the origin, is scaled and turned
    /// there, and comes back with Position added. With Scale (2, 2), no rotation and no Position,
    /// the point (1, .5) becomes (.5, 0), (1, 0) and at last (1.5, .5), while (.5, .5) stays.
    /// </summary>
    protected override void Tell(MaterialPropertySetter target, in TimelineFrame frame) => target.SetMatrix(ScreenTransform,
        LayerPlace.Move(new(-.5f)) * LayerPlace.Scale(Scale.X, Scale.Y) * Matrix4x4.CreateRotationZ(Rotation * MathF.PI / 180)
            * LayerPlace.Move(Position + new Vector2(.5f)));
}
