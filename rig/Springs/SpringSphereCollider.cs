using static Tavit.SpringBone;

namespace Tavit;

public sealed class SpringSphereCollider : SpringCollider
{
    [Authored] public float radius = .1f;
    /// <summary>The renderer that it stands for, for setting it up.</summary>
    [Authored] public Renderer? linkedRenderer;

    public override CollisionStatus CheckForCollisionAndReact(Vector3 headPosition, float length, ref Vector3 tailPosition,
        float tailRadius, ref Vector3 hitNormal) =>
        CheckForCollisionAndReact(localToWorld, worldToLocal, radius, headPosition, ref tailPosition, tailRadius, ref hitNormal);

    public static CollisionStatus CheckForCollisionAndReact(in Matrix4x4 sphereToWorld, in Matrix4x4 worldToSphere, float sphereRadius,
        Vector3 headPosition, ref Vector3 tailPosition, float tailRadius, ref Vector3 hitNormal)
    {
        Vector3 head = Vector3.Transform(headPosition, worldToSphere), tail = Vector3.Transform(tailPosition, worldToSphere);
        float reach = sphereRadius + ToLocalLength(worldToSphere, tailRadius);
        if (tail.LengthSquared() >= reach * reach) return CollisionStatus.NoCollision;
        var status = CollisionStatus.TailCollision;
        if (head.LengthSquared() <= sphereRadius * sphereRadius)
        {
            tail = tail.Normal() * reach;
            status = CollisionStatus.HeadIsEmbedded;
        }
        else if (Circle3.ComputeIntersection(head, Vector3.Distance(tail, head), default, reach, out var circle))
        {
            tail = circle.ComputeNewTailPosition(tail);
        }
        tailPosition = Vector3.Transform(tail, sphereToWorld);
        hitNormal = ToWorldDirection(sphereToWorld, tail.Normal());
        return status;
    }
}
