using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>
/// Shows what a camera sees. Screens stand in the picture of the stage's own camera, so they show that of the frame before. Small pictures do
/// without sub cameras: the performers are cut out of the picture that is there anyway, or all of it is seen when no performer is followed.
/// </summary>
public sealed class CameraScreenLayer : ScreenLayer<CameraScreenSetting>
{
    /// <summary>Where a performer is in the picture, and how large that is at his distance: half its height in metres.</summary>
    readonly record struct Tracking(Vector2 Offset, float Scale);

    Tracking? shown, measured;
    int frame = -1;

    static LiveCameraManager Cameras => LiveCameraManager.Instance;

    LiveSubCameraEffect? SubCamera => Setting!.CameraIndex > 0 && !PictureBudget.IsSmall ? Cameras.GetSubCameraEffect(Setting.CameraIndex - 1) : null;

    public Texture? GetTexture()
    {
        if (SubCamera is { } other) return other.Show();
        var main = Cameras.MainCameraEffect!;
        return Setting!.CameraIndex > 0 && Setting.IsTrackingEnabled && main.PerformerTexture is { } performers ? performers : main.RenderTexture;
    }

    public override LayerPicture GetPicture()
    {
        Follow();
        return base.GetPicture() with { Texture = GetTexture(), Place = GetTransformMatrix() };
    }

    /// <summary>The picture fills the screen, so its longer side is cut.</summary>
    public Matrix4x4 GetTransformMatrix()
    {
        var setting = Setting!;
        var way = 2 * setting.Position;
        float scale = setting.Scale;
        if (SubCamera == null && setting.IsTrackingEnabled && shown is { } somebody)
        {
            scale = float.Lerp(scale, setting.TrackingTargetScale * somebody.Scale, Math.Clamp(setting.TrackingScaleBlendRate, 0, 1));
            way = Vector2.Lerp(way, setting.TrackingTargetPosition / scale - somebody.Offset, Math.Clamp(setting.TrackingPositionBlendRate, 0, 1));
        }
        float source = SubCamera is { RenderTexture: { } texture } ? (float)texture.Width / texture.Height : Cameras.MainCameraEffect!.Aspect;
        float size = Math.Min(source / setting.TargetAspectRatio, 1) / scale;
        return LayerPlace.Move(new(-.5f)) * LayerPlace.Scale(2 * size * setting.TargetAspectRatio, 2 * size)
            * Matrix4x4.CreateRotationZ(-setting.Rotation * MathF.PI / 180) * LayerPlace.Move(-way)
            * LayerPlace.Scale(.5f / source, .5f) * LayerPlace.Move(new(.5f));
    }

    /// <summary>What is shown was drawn a frame ago, and so was the performer's place. A layer that showed nothing then takes his place now.</summary>
    void Follow()
    {
        if (frame == Time.Frame) return;
        var now = SubCamera == null && Setting!.IsTrackingEnabled ? Measure(Setting) : null;
        (frame, shown, measured) = (Time.Frame, frame == Time.Frame - 1 ? measured : now, now);
    }

    static Tracking? Measure(CameraScreenSetting setting)
    {
        var (sum, weight) = (Vector3.Zero, 0f);
        Add(setting.TrackingTarget);
        if (setting.IsTracking2Enabled) Add(setting.TrackingTarget2);
        if (weight <= 0) return null;
        var camera = LiveApplication.Instance.MainCamera;
        var place = camera.ToViewport(sum / weight);
        if (place.Z <= 0) return null;
        return new(new((2 * place.X - 1) * camera.Aspect, 2 * place.Y - 1), place.Z * MathF.Tan(camera.FieldOfView * MathF.PI / 360));

        void Add(CameraScreenTrackingTarget target)
        {
            if (!LiveCharacterManager.HasInstance) return;
            if (LiveCharacterManager.Instance.GetCharacterView(target.CharacterIndex)?.GetBodyTransform(target.BodyType).Alive() is not { } part) return;
            sum += part.Position * target.Weight;
            weight += target.Weight;
        }
    }
}
