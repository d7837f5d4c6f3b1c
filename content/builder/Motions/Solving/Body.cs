using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>The figure at one moment: joints and directions in the world. Index 0 is the left side, 1 the right side.</summary>
sealed class Body
{
    public Vector3 Hips, Neck, Head;
    public Quaternion HipsTurn, NeckTurn, HeadTurn;
    public readonly Vector3[] Spine = new Vector3[4];
    public readonly Quaternion[] SpineTurn = new Quaternion[4];

    public readonly Vector3[] Hip = new Vector3[2], Knee = new Vector3[2], Ankle = new Vector3[2], Ball = new Vector3[2];
    public readonly Vector3[] ThighHinge = new Vector3[2];
    public readonly Quaternion[] FootTurn = new Quaternion[2];
    public readonly float[] ToeBend = new float[2];
    /// <summary>Degrees by which the heel had to leave the floor although the text doesn't ask for it and the hips are above the foot.</summary>
    public readonly float[] Tiptoe = new float[2];

    public readonly Vector3[] Collar = new Vector3[2], Shoulder = new Vector3[2], Elbow = new Vector3[2], Wrist = new Vector3[2];
    public readonly Vector3[] ElbowHinge = new Vector3[2], HandDirection = new Vector3[2], Palm = new Vector3[2];
    public readonly Quaternion[] CollarTurn = new Quaternion[2];

    public Quaternion Chest => SpineTurn[3];

    public Vector3 ChestPoint(Vector3 local) => Spine[3] + Vector3.Transform(local, Chest);

    /// <summary>Shares of the weight after common tables of body segments.</summary>
    public Vector3 CentreOfMass()
    {
        var sum = (Head + Vector3.Transform(new(0, .09f, 0), HeadTurn)) * .08f
            + Vector3.Lerp(Spine[2], Spine[3], .7f) * .27f + Spine[1] * .12f + Hips * .13f;
        for (int side = 0; side < 2; side++)
            sum += Segment(Hip[side], Knee[side]) * .105f + Segment(Knee[side], Ankle[side]) * .047f + Ball[side] * .014f
                + Segment(Shoulder[side], Elbow[side]) * .028f + Segment(Elbow[side], Wrist[side]) * .016f + Wrist[side] * .006f;
        return sum / 1.032f;

        static Vector3 Segment(Vector3 a, Vector3 b) => Vector3.Lerp(a, b, .43f);
    }
}

/// <summary>A limb relative to the trunk: a turn at its root, a bend, a turn at its end. Blending these cannot flip.</summary>
readonly record struct Limb(Quaternion Root, float Bend, Quaternion End)
{
    const float MostBend = 150, MostLivelyBend = 140;

    public static Limb From(Quaternion trunk, Vector3 upper, Vector3 lower, Vector3 hinge, Quaternion end) =>
        new(Quaternion.Conjugate(trunk) * Frame(upper, hinge), Angle(upper, lower), Quaternion.Conjugate(Frame(lower, hinge)) * end);

    public void Place(Quaternion trunk, out Vector3 upper, out Vector3 lower, out Vector3 hinge, out Quaternion end)
    {
        var root = trunk * Root;
        upper = Vector3.Transform(Vector3.UnitX, root);
        hinge = Vector3.Transform(Vector3.UnitY, root);
        lower = Vector3.Transform(upper, About(hinge, MathF.Min(Bend, MostBend)));
        end = Frame(lower, hinge) * End;
    }

    public static Limb Blend(in Span span, in Limb before, in Limb from, in Limb to, in Limb after)
    {
        if (from == to) return from;
        Limb next = to.Near(from), first = span.StartsStill ? from : before.Near(from), last = span.EndsStill ? next : after.Near(next);
        return new(Mix(span, first.Root, from.Root, next.Root, last.Root), span.Cubic(first.Bend, from.Bend, next.Bend, last.Bend),
            Mix(span, first.End, from.End, next.End, last.End));
    }

    public static Limb Lerp(in Limb a, in Limb b, float share)
    {
        var next = b.Near(a);
        return new(Quaternion.Slerp(a.Root, next.Root, share), a.Bend + (next.Bend - a.Bend) * share, Quaternion.Slerp(a.End, next.End, share));
    }

    /// <summary>Goes beyond the pose, away from its surroundings in time: wind-up and overshoot.</summary>
    public Limb Exaggerate(Limb before, Limb after, float amount)
    {
        (before, after) = (before.Near(this), after.Near(this));
        return new(Push(before.Root, Root, after.Root), Math.Clamp(Bend + amount * (2 * Bend - before.Bend - after.Bend), 2, MathF.Max(Bend, MostLivelyBend)),
            Push(before.End, End, after.End));

        Quaternion Push(Quaternion a, Quaternion b, Quaternion c) => Quaternion.Normalize(b * (1 + 2 * amount) + (a + c) * -amount);
    }

    /// <summary>Both signs of a quaternion are the same rotation; blending needs the nearer one.</summary>
    Limb Near(in Limb other) => new(Quaternion.Dot(Root, other.Root) < 0 ? -Root : Root, Bend,
        Quaternion.Dot(End, other.End) < 0 ? -End : End);

    static Quaternion Mix(in Span s, Quaternion a, Quaternion b, Quaternion c, Quaternion d) => Quaternion.Normalize(new(
        s.Cubic(a.X, b.X, c.X, d.X), s.Cubic(a.Y, b.Y, c.Y, d.Y), s.Cubic(a.Z, b.Z, c.Z, d.Z), s.Cubic(a.W, b.W, c.W, d.W)));
}
