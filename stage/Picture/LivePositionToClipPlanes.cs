namespace DALU2.Live;

/// <summary>Lets animations move a camera's clip planes: x of its own place is the near plane, y the far one.</summary>
public sealed class LivePositionToClipPlanes : Component
{
    [Authored] public bool IsEnabled = true;
    /// <summary>The far plane stays where it is.</summary>
    [Authored] public bool ForceDefaultFarClip = true;
    [Authored] public bool enforceLimits = true;
    [Authored] public float minNearClip = .1f, maxFarClip = 2000;
    [Authored] float _defaultNearClip = .1f, _defaultFarClip = 500;
    [Authored] float _nearScale = 1, _farScale = 1, _nearOffset, _farOffset;

    public (float Near, float Far) GetClipPlanes()
    {
        var (near, far) = Tavit.PositionToClipPlanes.PlanesOf(Transform.LocalPosition, new(_nearScale, _farScale), new(_nearOffset, _farOffset));
        if (ForceDefaultFarClip) far = _defaultFarClip;
        return enforceLimits ? (MathF.Max(near, minNearClip), MathF.Min(far, maxFarClip)) : (near, far);
    }

    protected override void OnCreated() => Transform.LocalPosition = new(_defaultNearClip, _defaultFarClip, 0);
}
