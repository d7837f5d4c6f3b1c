namespace Tavit;

/// <summary>The film's size, in millimetres, with which a dance's cameras were animated. A picture of another shape sees another part of it.</summary>
public sealed class AuthoringCameraAperture
{
    public const float DefaultXAperture = 38.887f, DefaultYAperture = 24.003f;
    /// <summary>The pictures in which the cameras were animated: 2340 × 1440.</summary>
    public const float SourceAspectRatio = 1.625f;

    [Authored] public Vector2 cameraAperture = new(DefaultXAperture, DefaultYAperture);

    public Vector2 ComputeCameraSensorSize(float resolutionGateWidth, float resolutionGateHeight) =>
        ComputeCameraSensorSize(resolutionGateWidth / resolutionGateHeight);

    /// <summary>The height is the same in every shape: what is seen from top to bottom stays.</summary>
    public Vector2 ComputeCameraSensorSize(float resolutionGateAspectRatio) =>
        new Vector2(resolutionGateAspectRatio, 1) * (cameraAperture.X / SourceAspectRatio);

    public static Vector2 ComputeApertureFromSensorSize(Vector2 sensorSize, float resolutionGateAspectRatio) =>
        new(sensorSize.X * SourceAspectRatio / resolutionGateAspectRatio, DefaultYAperture);
}
