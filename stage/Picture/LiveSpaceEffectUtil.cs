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

    /// <summary>The same to a smaller frame of 16:9 in the middle, as interfaces for screens from 4:3 to 13:6 are laid out in.</summary>
    public static Matrix4x4 GetAspectRangeUIReferenceSpaceMatrix(float aspect) => aspect > 1.625f
        ? Matrix4x4.CreateScale(aspect / (4f / 3), 4f / 3, 1) * Matrix4x4.CreateTranslation((1 - aspect / (4f / 3)) / 2, -1f / 6, 0)
        : Matrix4x4.CreateScale(1.21875f, 2.1666667f / aspect, 1) * Matrix4x4.CreateTranslation(-.109375f, (1 - 2.1666667f / aspect) / 2, 0);

    /// <summary>Where a point of the stage appears, never far outside of the picture.</summary>
    public static Vector2 CalcScreenPosition(Vector3 targetPosition)
    {
        var place = LiveApplication.Instance.MainCamera.ToViewport(targetPosition);
        var adjusted = AdjustViewportByCameraAspect(new(place.X, place.Y));
        if (place.Z <= 0) adjusted.X = -adjusted.X;
        return Vector2.Clamp(adjusted, new(-.25f), new(1.25f));
    }
}
