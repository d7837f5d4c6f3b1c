namespace Tavit;

/// <summary>Shows where an object is and how it lies.</summary>
public sealed class DrawTransform : Component
{
    const float HeadRatio = .05f;

    /// <summary>Metres.</summary>
    [Authored] public float drawScale = .03f;

    protected override void OnLateUpdate() => GizmoUtil.DrawTransform(Transform, drawScale, HeadRatio);
}

/// <summary>Marks a node that tools shall show.</summary>
public sealed class NodeVisualizer : Component;

/// <summary>Where an object is in the world, to read; angles go from 0 to 360°.</summary>
public sealed class ShowWorldOrientation : Component
{
    public Vector3 WorldPosition { get; private set; }

    public Vector3 WorldRotation { get; private set; }

    protected override void OnLateUpdate() => (WorldPosition, WorldRotation) = (Transform.Position, Turn.ToAngles(Transform.Rotation));
}
