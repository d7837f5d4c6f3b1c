namespace Tavit;

/// <summary>Looks at a point before the animation, which may still move it.</summary>
public sealed class LookAt : Component
{
    public enum LookAxis { X, Y, Z }

    /// <summary>Y aims with the top, the others with the front.</summary>
    [Authored] public LookAxis lookAxis = LookAxis.Z;
    [Authored] public Transform? target;
    /// <summary>In the target's own space.</summary>
    [Authored] public Vector3 targetOffset;
    [Authored] public Transform? upTarget;

    protected override void OnUpdate() => Apply();

    public void Apply()
    {
        if (target.Alive() == null) return;
        var way = target!.ToWorldPoint(targetOffset) - Transform.Position;
        if (way.Normal() == default) return;
        Transform.Rotation = Turn.Look(way, upTarget.Alive() is { } above ? above.Position - Transform.Position : null);
        if (lookAxis == LookAxis.Y) Transform.LocalRotation *= Turn.About(Vector3.UnitX, 90);
    }
}
