namespace Tavit;

/// <summary>Lets animations move a camera's clip planes: x of its own place is the near plane, y the far one.</summary>
[Runs(Late = LateOrder.CameraFollowers)]
public sealed class PositionToClipPlanes : Component
{
    /// <summary>However they are animated, there is something between them.</summary>
    const float Least = .0001f;

    [Authored] public Camera? targetCamera;
    [Authored] public bool applyNearOnly, enforceLimits = true;
    [Authored] public float minNearClip = .1f, maxFarClip = 1000, defaultNearClip = .1f, defaultFarClip = 1000;
    [Authored] public float nearScale = 1, farScale = 1, nearOffset, farOffset;

    public static (float Near, float Far) PlanesOf(Vector3 place, Vector2 scale, Vector2 offset)
    {
        float near = MathF.Max(offset.X + MathF.Abs(place.X * scale.X), Least);
        return (near, MathF.Max(offset.Y + MathF.Abs(place.Y * scale.Y), near + Least));
    }

    public void SetDefaultsFromCamera()
    {
        if (targetCamera != null) (defaultNearClip, defaultFarClip) = (targetCamera.Near, targetCamera.Far);
    }

    public void ResetClipValues() => ResetClipValues(defaultNearClip, defaultFarClip);

    public void ResetClipValues(float near, float far)
    {
        Transform.LocalPosition = new(near, far, 0);
        (nearScale, farScale, nearOffset, farOffset) = (1, 1, 0, 0);
        Apply();
    }

    protected override void OnLateUpdate() => Apply();

    protected override void OnDisabled() => ResetClipValues();

    void Apply()
    {
        if (targetCamera.Alive() is not { } camera) return;
        var (near, far) = PlanesOf(Transform.LocalPosition, new(nearScale, farScale), new(nearOffset, farOffset));
        if (applyNearOnly) far = camera.Far;
        (camera.Near, camera.Far) = enforceLimits ? (MathF.Max(near, minNearClip), MathF.Min(far, maxFarClip)) : (near, far);
    }
}
