/*
 * Moves a circle through a step of time in two dimensions, stopping it at walls and other circles.
 * Move predicts where it gets to, lets ISceneBounds and HitOthers correct that place, and has
 * Bounce work out the velocity after a contact; then it repeats with the time that remains.
 * Velocity and acceleration carry over from one call to the next. The smoothed position only
 * follows the result and doesn't feed back into the movement.
 */
namespace Tavit.Physics2D;

/// <summary>One sequin: a circle that falls, bounces off the walls and off others, and comes to rest.</summary>
public sealed class CircleMover
{
    /// <summary>Between circles that overlapped.</summary>
    const float Padding = .0001f;
    /// <summary>A circle that would bounce less high rests.</summary>
    const float LeastRebound = .005f;
    const int MaxContacts = 10;

    [Authored] public Vector2 position;
    [Authored] public float radius = .1f, bounce = .3f, friction = .2f;
    /// <summary>Sequins may lie a little over each other.</summary>
    [Authored] public float collisionRatio = .85f;
    [Authored] public float dragCoefficient = .3f;

    Vector2 velocity, acceleration;
    Vector2? smoothed;

    public CircleMover() { }

    public CircleMover(Vector2 origin, float radius, float bounce, float friction) =>
        (position, this.radius, this.bounce, this.friction) = (origin, radius, bounce, friction);

    public Vector2 SmoothedPosition => smoothed ?? default;

    /// <summary>
    /// The radius for collisions: .1 * .85 = .085, so two such circles meet at .17 between their
    /// centres, not at .2.
    /// </summary>
    float Reach => radius * collisionRatio;

    internal static Vector2 Unit(Vector2 way) => way.Length() > 1e-5f ? Vector2.Normalize(way) : default;

    public void ResetSmoothedPosition() => smoothed = position;

    public void UpdateSmoothedPosition(ISceneBounds bounds, float weight) =>
        smoothed = smoothed is { } before ? bounds.ConstrainCircleToBounds(Vector2.Lerp(before, position, weight), radius) : position;

    public void Move(float seconds, Vector2 newAcceleration, ISceneBounds bounds, Vector2 boundsVelocity, List<CircleMover> others)
    {
        velocity += .2f * boundsVelocity;
        // What is left of the time after a contact is moved on from there.
        for (int i = 0; i < MaxContacts && seconds >= 1e-6f; i++)
        {
            var next = position + velocity * seconds + acceleration * (seconds * seconds / 2);
            float left = 1;
            Vector2 normal = Vector2.UnitY, lastNormal = Vector2.UnitY;
            bool hit = bounds.PerformEmbeddedCheck(next, Reach, ref next, ref normal);
            // HitOthers may push next through a wall, so the walls are tested again after it. |=
            // doesn't short-circuit, so later tests still correct next after a hit.
            hit |= HitOthers(others, ref next, ref left, ref normal);
            hit |= bounds.PerformMovementCollisionCheck(position, Reach, ref next, ref left, ref normal);
            if (bounds.PerformEmbeddedCheck(next, Reach, ref next, ref lastNormal) && !hit) (hit, normal) = (true, lastNormal);
            // Without a hit the velocity is the way covered over the time, which includes
            // corrections to next that weren't reported as hits.
            if (hit) Bounce(newAcceleration, normal, seconds * left);
            else (velocity, acceleration) = ((next - position) / seconds, newAcceleration);
            position = next;
            // Without a hit, left is still 1, which ends the loop. Another circle met at .25 of
            // the way leaves three quarters of the time; an overlap with one gives 0 and uses up
            // none, which is why the loop needs MaxContacts.
            seconds *= 1 - left;
        }
    }

    void Bounce(Vector2 newAcceleration, Vector2 normal, float seconds)
    {
        var falling = velocity + (newAcceleration + acceleration) * (.5f * seconds * dragCoefficient);
        float towards = Vector2.Dot(falling, normal), force = newAcceleration.Length();
        Vector2 straight = normal * towards, along = falling - straight, back = default;
        if (force > 1e-5f && towards < 0)
        {
            float speed = bounce * Vector2.Dot(newAcceleration / force, falling);
            // The left side is the height of the rebound. With a bounce of .3 and a pull of 1,
            // falling at 1 gives .045 and bounces; falling at .3 gives .00405 and rests.
            if (MathF.Abs(speed * speed / 2 / force) > LeastRebound) back = -bounce * straight;
        }
        velocity = back + along * (1 - friction);
        // Takes away the part of the pull that presses into the surface, so a resting circle isn't
        // driven into it; a pull away from it stays.
        acceleration = newAcceleration - normal * MathF.Min(Vector2.Dot(newAcceleration, normal), 0);
    }

    bool HitOthers(List<CircleMover> others, ref Vector2 next, ref float left, ref Vector2 normal)
    {
        var way = next - position;
        if (way.Length() < 1e-5f) return false;
        bool overlaps = false, hit = false;
        foreach (var other in others)
        {
            float distance = Reach + other.Reach;
            if (other == this || Vector2.DistanceSquared(position, other.position) > distance * distance) continue;
            normal = Unit(position - other.position);
            next = other.position + normal * (distance + Padding);
            overlaps = true;
        }
        // The last overlap found decides. Moving away from it is no hit here, but next has been
        // pushed out all the same.
        if (overlaps && Vector2.Dot(way, normal) < 0)
        {
            left = 0;
            return true;
        }
        foreach (var other in others)
        {
            if (other == this || !PhysicsUtilities.RayIntersectsCircle(position, Unit(way), way.Length(), other.position, Reach + other.Reach, out float at)
                || at >= left || Vector2.Dot(way, next - other.position) >= 0) continue;
            normal = Unit(next - other.position);
            next = position + way * at;
            (left, hit) = (at, true);
        }
        return hit;
    }
}

public static class PhysicsUtilities
{
    /// <param name="hitT">The share of the ray until there.</param>
    public static bool RayIntersectsCircle(Vector2 start, Vector2 direction, float length, Vector2 center, float radius, out float hitT)
    {
        hitT = 1;
        // The direction must have unit length. With the centre 3 ahead, a radius of 1 and a length
        // of 4, half the chord is 1 and hitT is (3 - 1) / 4 = .5; a start inside the circle gives
        // 0.
        float along = Vector2.Dot(direction, center - start), inside = radius * radius - (center - start - direction * along).LengthSquared();
        if (inside <= 0) return false;
        float half = MathF.Sqrt(inside);
        if (along + half < 0 || along - half > length) return false;
        hitT = length > 1e-6f ? MathF.Max((along - half - 1e-8f) / length, 0) : 0;
        return true;
    }
}
