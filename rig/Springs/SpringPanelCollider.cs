using static Tavit.SpringBone;

namespace Tavit;

/// <summary>A flat rectangle that holds tails on its +z side.</summary>
public sealed class SpringPanelCollider : SpringCollider
{
    public enum Axis { X, Y, Z, Count }

    [Authored] public float width = .25f, height = .25f;
    /// <summary>The renderer that it stands for, for setting it up.</summary>
    [Authored] public Renderer? linkedRenderer;

    public override CollisionStatus CheckForCollisionAndReact(Vector3 headPosition, float length, ref Vector3 tailPosition,
        float tailRadius, ref Vector3 hitNormal) =>
        CheckForCollisionAndReact(localToWorld, worldToLocal, width, height, headPosition, length, ref tailPosition, tailRadius, ref hitNormal);

    public static CollisionStatus CheckForCollisionAndReact(in Matrix4x4 panelToWorld, in Matrix4x4 worldToPanel, float panelWidth,
        float panelHeight, Vector3 headPosition, float boneLength, ref Vector3 tailPosition, float tailRadius, ref Vector3 hitNormal)
    {
        Vector3 head = Vector3.Transform(headPosition, worldToPanel), tail = Vector3.Transform(tailPosition, worldToPanel);
        float radius = ToLocalLength(worldToPanel, tailRadius), length = ToLocalLength(worldToPanel, boneLength);
        float w = panelWidth / 2, h = panelHeight / 2;
        if (tail.Z >= radius || MathF.Abs(tail.X) >= w + radius || MathF.Abs(tail.Y) >= h + radius) return CollisionStatus.NoCollision;
        var status = CollisionStatus.TailCollision;
        if (tail.Z <= 0 && head.Z <= 0)
        {
            if (MathF.Abs(head.Y) > h) tail.Y = tail.Y >= 0 ? h : -h;
            else if (MathF.Abs(head.X) > w) tail.X = tail.X >= 0 ? w : -w;
            else (tail, status) = (head with { Z = radius }, CollisionStatus.HeadIsEmbedded);
        }
        else if (MathF.Abs(tail.Y) > h)
        {
            float edge = tail.Y < 0 ? -h : h;
            tail = new Vector3(tail.X, edge, 0) + new Vector3(0, tail.Y - edge, tail.Z).Normal() * radius;
        }
        else if (MathF.Abs(tail.X) > w)
        {
            float edge = tail.X < 0 ? -w : w;
            tail = new Vector3(edge, tail.Y, 0) + new Vector3(tail.X - edge, 0, tail.Z).Normal() * radius;
        }
        else
        {
            status = CheckForCollisionWithAlignedPlaneAndReact(head, length, ref tail, radius, Axis.Z);
            if (status == CollisionStatus.NoCollision) return status;
        }
        tailPosition = Vector3.Transform(tail, panelToWorld);
        hitNormal = ToWorldDirection(panelToWorld, Vector3.UnitZ);
        return status;
    }

    /// <summary>Holds a tail above an endless plane through the origin, turning the bone about its head without bending its way.</summary>
    public static CollisionStatus CheckForCollisionWithAlignedPlaneAndReact(Vector3 localHead, float localLength, ref Vector3 localTail,
        float localTailRadius, Axis upAxis)
    {
        int up = (int)upAxis, a = (up + 1) % 3, b = (up + 2) % 3;
        if (localTail[up] >= localTailRadius) return CollisionStatus.NoCollision;
        if (localHead[up] + localLength <= localTailRadius)
        {
            localTail = localHead;
            localTail[up] += localLength;
            return CollisionStatus.HeadIsEmbedded;
        }
        var way = new Vector2(localTail[a] - localHead[a], localTail[b] - localHead[b]);
        float distance = way.Length(), drop = localHead[up] - localTailRadius, free = localLength * localLength - drop * drop;
        // A bone that is too short to reach the plane only lies below it because its tail has run ahead: the length puts it right.
        if (distance <= 1e-7f || free < 0)
        {
            localTail = localHead;
            return CollisionStatus.TailCollision;
        }
        way *= MathF.Sqrt(free) / distance;
        localTail[a] = localHead[a] + way.X;
        localTail[b] = localHead[b] + way.Y;
        localTail[up] = localTailRadius;
        return CollisionStatus.TailCollision;
    }
}
