namespace Tavit.Physics2D;

/// <summary>What keeps circles inside.</summary>
public interface ISceneBounds
{
    /// <returns>True when a circle isn't fully inside: then there is a place where it would be, and the wall's normal.</returns>
    bool PerformEmbeddedCheck(Vector2 startPosition, float radius, ref Vector2 newPosition, ref Vector2 hitNormal);

    /// <param name="stopT">How much of the way was left when it hit the wall.</param>
    /// <returns>True when it hit one.</returns>
    bool PerformMovementCollisionCheck(Vector2 previousPosition, float collisionRadius, ref Vector2 newPosition, ref float stopT, ref Vector2 hitNormal);

    Vector2 ConstrainCircleToBounds(Vector2 origin, float radius);
}

public struct BoxBounds(Vector2 position, Vector2 size) : ISceneBounds
{
    [Authored] public Vector2 position = position, size = size;

    readonly Vector2 Low => position - size / 2;

    readonly Vector2 High => position + size / 2;

    public readonly bool PerformEmbeddedCheck(Vector2 startPosition, float radius, ref Vector2 newPosition, ref Vector2 hitNormal)
    {
        Vector2 low = Low + new Vector2(radius), high = High - new Vector2(radius), start = startPosition;
        bool isOut = false;
        // The last wall that counts gives the normal.
        if (start.X > high.X) isOut = Hit(ref newPosition.X, high.X, ref hitNormal, -Vector2.UnitX);
        if (start.Y > high.Y) isOut = Hit(ref newPosition.Y, high.Y, ref hitNormal, -Vector2.UnitY);
        if (start.X < low.X) isOut = Hit(ref newPosition.X, low.X, ref hitNormal, Vector2.UnitX);
        if (start.Y < low.Y) isOut = Hit(ref newPosition.Y, low.Y, ref hitNormal, Vector2.UnitY);
        return isOut;
    }

    static bool Hit(ref float coordinate, float limit, ref Vector2 hitNormal, Vector2 normal)
    {
        (coordinate, hitNormal) = (limit, normal);
        return true;
    }

    public readonly bool PerformMovementCollisionCheck(
        Vector2 previousPosition, float collisionRadius, ref Vector2 newPosition, ref float stopT, ref Vector2 hitNormal)
    {
        Vector2 low = Low + new Vector2(collisionRadius), high = High - new Vector2(collisionRadius), way = newPosition - previousPosition;
        float first = float.PositiveInfinity;
        bool hit = Wall(ref newPosition.Y, previousPosition.Y, high.Y, -1, way.Y, -Vector2.UnitY, ref first, ref hitNormal);
        if (hit) stopT = first;
        hit |= Wall(ref newPosition.X, previousPosition.X, low.X, 1, way.X, Vector2.UnitX, ref stopT, ref hitNormal, orEqual: true);
        hit |= Wall(ref newPosition.X, previousPosition.X, high.X, -1, way.X, -Vector2.UnitX, ref stopT, ref hitNormal);
        hit |= Wall(ref newPosition.Y, previousPosition.Y, low.Y, 1, way.Y, Vector2.UnitY, ref stopT, ref hitNormal);
        return hit;
    }

    /// <summary>A circle beyond a wall comes back to it; it has hit the wall if it was on its way there.</summary>
    /// <param name="inside">1 when the inside has larger coordinates, -1 otherwise.</param>
    static bool Wall(
        ref float coordinate, float previous, float limit, int inside, float way, Vector2 normal,
        ref float stopT, ref Vector2 hitNormal, bool orEqual = false)
    {
        if ((coordinate - limit) * inside >= 0) return false;
        float beyond = MathF.Abs(coordinate - previous) > 1e-5f ? MathF.Abs((coordinate - limit) / (coordinate - previous)) : 0;
        coordinate = limit;
        if (way * inside >= 0 || (orEqual ? beyond > stopT : beyond >= stopT)) return false;
        (stopT, hitNormal) = (beyond, normal);
        return true;
    }

    /// <summary>In a box that is too narrow the upper wall counts.</summary>
    public readonly Vector2 ConstrainCircleToBounds(Vector2 origin, float radius) =>
        Vector2.Min(Vector2.Max(Low + new Vector2(radius), origin), High - new Vector2(radius));
}

public struct TriangleBounds(Vector2 a, Vector2 b, Vector2 c) : ISceneBounds
{
    [Authored] public Vector2 pointA = a, pointB = b, pointC = c;

    /// <summary>Away from the corner that isn't on the edge.</summary>
    static Vector2 Outwards(Vector2 from, Vector2 to, Vector2 opposite)
    {
        var way = to - from;
        if (way.Length() <= 1e-5f) return default;
        var normal = new Vector2(way.Y, -way.X) / way.Length();
        return Vector2.Dot(normal, opposite - from) > 0 ? -normal : normal;
    }

    /// <summary>Towards the middle by so much that every edge moves inwards by the radius.</summary>
    readonly (Vector2, Vector2, Vector2) Shrink(float radius)
    {
        float alongA = Vector2.Distance(pointC, pointB), alongB = Vector2.Distance(pointA, pointC), alongC = Vector2.Distance(pointB, pointA);
        float all = alongA + alongB + alongC;
        var middle = all <= 1e-6f ? default : (pointC * alongC + pointA * alongA + pointB * alongB) / all;
        float reach = -Vector2.Dot(Outwards(pointA, pointB, pointC), middle - pointA), scale = MathF.Abs(reach) > 1e-6f ? radius / reach : radius;
        return (pointA + (middle - pointA) * scale, pointB + (middle - pointB) * scale, pointC + (middle - pointC) * scale);
    }

    /// <returns>How far the point is beyond the edge from which it is farthest, and where it belongs.</returns>
    readonly float Beyond(Vector2 origin, float radius, out Vector2 inside)
    {
        var (a, b, c) = Shrink(radius);
        float farthest = float.NegativeInfinity;
        inside = origin;
        foreach (var (from, to, normal) in (ReadOnlySpan<(Vector2, Vector2, Vector2)>)
            [(a, b, Outwards(pointA, pointB, pointC)), (b, c, Outwards(pointB, pointC, pointA)), (c, a, Outwards(pointC, pointA, pointB))])
        {
            float distance = Vector2.Dot(origin - from, normal);
            if (distance <= farthest) continue;
            var edge = to - from;
            farthest = distance;
            inside = Vector2.Dot(origin - from, edge) < 0 ? from : Vector2.Dot(origin - to, edge) > 0 ? to : origin - normal * distance;
        }
        return farthest;
    }

    public readonly bool ForceCircleInside(Vector2 origin, float radius, out Vector2 newOrigin)
    {
        if (Beyond(origin, radius, out newOrigin) > 0) return true;
        newOrigin = origin;
        return false;
    }

    public readonly bool PerformEmbeddedCheck(Vector2 startPosition, float radius, ref Vector2 newPosition, ref Vector2 hitNormal)
    {
        bool isOut = ForceCircleInside(startPosition, radius, out newPosition);
        if (isOut) hitNormal = CircleMover.Unit(newPosition - startPosition);
        return isOut;
    }

    public readonly bool PerformMovementCollisionCheck(
        Vector2 previousPosition, float collisionRadius, ref Vector2 newPosition, ref float stopT, ref Vector2 hitNormal)
    {
        if (Beyond(previousPosition, collisionRadius, out var inside) <= 1e-5f) return false;
        (newPosition, hitNormal, stopT) = (inside, CircleMover.Unit(inside - previousPosition), 1);
        return true;
    }

    public readonly Vector2 ConstrainCircleToBounds(Vector2 origin, float radius) => ForceCircleInside(origin, radius, out var inside) ? inside : origin;
}
