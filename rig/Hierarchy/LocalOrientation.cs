namespace Tavit;

/// <summary>A transform's placement in its parent, to be given back after it moved to another one.</summary>
public readonly struct LocalOrientation(Transform transform)
{
    public readonly Vector3 position = transform.LocalPosition;
    public readonly Quaternion rotation = transform.LocalRotation;
    public readonly Vector3 scale = transform.LocalScale;

    public void ApplyToTransform(Transform target)
    {
        target.LocalScale = scale;
        target.LocalRotation = rotation;
        target.LocalPosition = position;
    }
}
