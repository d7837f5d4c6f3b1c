using Engine;

namespace DALU2.Live;

/// <summary>Effects are placed in a picture of 16:9; other pictures see more of the same.</summary>
public static class LiveSpaceEffectUtil
{
    const float ReferenceAspect = 1.7777778f;

    /// <summary>From a place in a picture of some shape, 0 to 1, to the picture of 16:9.</summary>
    public static Matrix4x4 GetReferenceAspectSpaceMatrix(float aspect) => aspect > ReferenceAspect
        ? Matrix4x4.CreateScale(aspect / ReferenceAspect, 1, 1) * Matrix4x4.CreateTranslation((1 - aspect / ReferenceAspect) / 2, 0, 0)
        : Matrix4x4.CreateScale(1, ReferenceAspect / aspect, 1) * Matrix4x4.CreateTranslation(0, (1 - ReferenceAspect / aspect) / 2, 0);

    public static Vector2 AdjustViewportByCameraAspect(Vector2 place)
    {
        float aspect = LiveMainCameraEffect.Instance?.Aspect ?? ReferenceAspect;
        return Vector2.Transform(place, GetReferenceAspectSpaceMatrix(aspect));
    }

    /// <summary>Where a point of the stage appears, never far outside of the picture.</summary>
    public static Vector2 CalcScreenPosition(Vector3 targetPosition, Camera camera)
    {
        var place = camera.ToViewport(targetPosition);
        var adjusted = AdjustViewportByCameraAspect(new(place.X, place.Y));
        if (place.Z <= 0) adjusted.X = -adjusted.X;
        return Vector2.Clamp(adjusted, new(-.25f), new(1.25f));
    }
}
