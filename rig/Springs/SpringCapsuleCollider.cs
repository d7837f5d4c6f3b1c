using static Tavit.SpringBone;

namespace Tavit;

/// <summary>A rounded stick from its object's origin along its y.</summary>
public sealed class SpringCapsuleCollider : SpringCollider
{
    [Authored] public float radius = .075f;
    [Authored] public float height = .3f;
    /// <summary>The renderer that it stands for, for setting it up.</summary>
    [Authored] public Renderer? linkedRenderer;

    public Vector3 boundMin, boundMax;

    public override void CachePerFrameData()
    {
        base.CachePerFrameData();
        var start = localToWorld.Translation;
        var end = start + Vector3.TransformNormal(Vector3.UnitY, localToWorld) * height;
        var reach = new Vector3(Vector3.TransformNormal(Vector3.UnitX, localToWorld).Length() * radius + 1e-4f);
        (boundMin, boundMax) = (Vector3.Min(start, end) - reach, Vector3.Max(start, end) + reach);
    }

    /// <summary>A cheap test before the real one.</summary>
    internal bool IsNear(Vector3 point, float distance)
    {
        Vector3 low = point - new Vector3(distance), high = point + new Vector3(distance);
        return high.X >= boundMin.X && low.X <= boundMax.X && high.Y >= boundMin.Y && low.Y <= boundMax.Y && high.Z >= boundMin.Z && low.Z <= boundMax.Z;
    }

    public override CollisionStatus CheckForCollisionAndReact(Vector3 headPosition, float length, ref Vector3 tailPosition,
        float tailRadius, ref Vector3 hitNormal) =>
        CheckForCollisionAndReact(localToWorld, worldToLocal, radius, height, headPosition, ref tailPosition, tailRadius, ref hitNormal);

    public static CollisionStatus CheckForCollisionAndReact(in Matrix4x4 capsuleToWorld, in Matrix4x4 worldToCapsule, float capsuleRadius,
        float capsuleHeight, Vector3 moverHeadPosition, ref Vector3 moverPosition, float moverRadius, ref Vector3 hitNormal)
    {
        Vector3 head = Vector3.Transform(moverHeadPosition, worldToCapsule), tail = Vector3.Transform(moverPosition, worldToCapsule);
        // The nearest point of the stick's middle line; beside the stick only its distance from the line counts.
        bool isBeside = tail.Y > 0 && tail.Y < capsuleHeight;
        var middle = new Vector3(0, isBeside ? tail.Y : tail.Y >= capsuleHeight ? capsuleHeight : 0, 0);
        var outwards = tail - middle;
        float reach = capsuleRadius + ToLocalLength(worldToCapsule, moverRadius), distance = outwards.LengthSquared();
        if (isBeside ? distance > reach * reach : distance >= reach * reach) return CollisionStatus.NoCollision;
        // A tail on the middle line could be pushed anywhere: it stays until it has left the line.
        if (distance < 1e-12f) return CollisionStatus.NoCollision;
        var fromHead = isBeside ? head with { Y = 0 } : head - middle;
        bool isEmbedded = fromHead.LengthSquared() <= capsuleRadius * capsuleRadius;
        if (isBeside || isEmbedded)
        {
            tail = middle + outwards * (reach / MathF.Sqrt(distance));
        }
        else
        {
            if (!Circle3.ComputeIntersection(head, Vector3.Distance(tail, head), middle, reach, out var circle)) return CollisionStatus.NoCollision;
            tail = circle.ComputeNewTailPosition(tail);
        }
        hitNormal = ToWorldDirection(capsuleToWorld, (tail - middle).Normal());
        moverPosition = Vector3.Transform(tail, capsuleToWorld);
        return isEmbedded ? CollisionStatus.HeadIsEmbedded : CollisionStatus.TailCollision;
    }
}
