namespace Vemlo;

/// <summary>A camera's place, and how it changes with the instructor's size and the shape of the picture.</summary>
public abstract class CameraPlacement
{
    const float UsualAspect = 16 / 9f, NarrowAspect = 4 / 3f, WideAspect = 19.5f / 9;

    /// <summary>For each tenth that he is taller than usual.</summary>
    [Authored] public LiveCameraState LargeCharacterCameraStateOffset;
    /// <summary>For each tenth that he is smaller than usual.</summary>
    [Authored] public LiveCameraState SmallCharacterCameraStateOffset;
    /// <summary>For pictures of 4:3 and narrower; between there and 16:9 a part of it.</summary>
    [Authored] public LiveCameraState VerticalLongCameraStateOffset;
    /// <summary>For pictures of 19.5:9 and wider; between there and 16:9 a part of it.</summary>
    [Authored] public LiveCameraState HorizontalLongCameraStateOffset;

    /// <summary>Degrees by which the key light is turned against the camera.</summary>
    [Authored] public Vector3 KeyLightRotationOffset;

    /// <summary>Other places for long scenes, in their order.</summary>
    [Authored] public CameraStand[] Shots = [];

    protected abstract LiveCameraState Camera { get; }

    public LiveCameraState For(float bodyScale, float aspect)
    {
        float tenths = (bodyScale - 1) / .1f;
        var state = Camera + (tenths > 0 ? LargeCharacterCameraStateOffset * tenths : SmallCharacterCameraStateOffset * -tenths);
        return state + (aspect > UsualAspect
            ? HorizontalLongCameraStateOffset * Math.Clamp((aspect - UsualAspect) / (WideAspect - UsualAspect), 0, 1)
            : VerticalLongCameraStateOffset * NarrownessOf(aspect));
    }

    /// <returns>0 for pictures of 16:9 and wider, 1 for 4:3 and narrower.</returns>
    public static float NarrownessOf(float aspect) => Math.Clamp((aspect - UsualAspect) / (NarrowAspect - UsualAspect), 0, 1);
}
