using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>What one key wants from an arm, worked out for the body as it is now.</summary>
static class ArmGoals
{
    public const float WristHeight = .052f, WristBehindPlace = .078f, ElbowHeight = .068f;

    /// <summary>The hinge is the axis of the elbow; without a palm direction the palm follows it.</summary>
    readonly record struct Aim(Vector3 Upper, Vector3 Lower, Vector3 Hinge, Vector3 Fingers, Vector3 Palm = default);

    /// <param name="gait">Which leg is ahead, for a swinging arm.</param>
    public static Limb Resolve(Body body, int side, ArmGoal goal, float gait)
    {
        var aim = goal.Contact switch
        {
            ArmContact.Hand => HandOnFloor(body, side, goal),
            ArmContact.Forearm => ForearmOnFloor(body, side, goal),
            ArmContact.Body => OnBody(body, side, goal),
            ArmContact.Swing => Swinging(body, side, gait, goal),
            _ => Free(body, side, goal),
        };
        var hinge = Unit(Across(aim.Hinge, aim.Lower));
        var fingers = Unit(aim.Fingers);
        var palm = Across(goal.Palm?.In(body.Chest) ?? aim.Palm, fingers);
        if (palm.LengthSquared() < .01f) palm = hinge * Words.Sign(side);
        return Limb.From(body.Chest, aim.Upper, aim.Lower, hinge, Frame(fingers, palm));
    }

    static Aim HandOnFloor(Body body, int side, ArmGoal goal)
    {
        int outward = Words.Sign(side);
        var wrist = goal.Place + new Vector3(0, WristHeight, -WristBehindPlace);
        // Elbows point to the feet; with the chest up, away from them.
        var pole = Vector3.Transform(new(outward * .40f, -.8f, -.8f), body.Chest)
            - Vector3.UnitZ * 2 * Smooth(.1f, .4f, Vector3.Transform(Vector3.UnitZ, body.Chest).Y);
        Reach(body.Shoulder[side], wrist, Figure.UpperArm, Figure.Forearm, pole, out var upper, out var lower, out var hinge);
        return new(upper, lower, hinge, new(-outward * .06f, -.10f, 1), -Vector3.UnitY);
    }

    static Aim ForearmOnFloor(Body body, int side, ArmGoal goal)
    {
        int outward = Words.Sign(side);
        var upper = Unit(goal.Place + new Vector3(0, ElbowHeight, 0) - body.Shoulder[side]);
        var elbow = body.Shoulder[side] + upper * Figure.UpperArm;
        var lower = Unit(goal.Place + new Vector3(-outward * .05f, .057f, Figure.Forearm) - elbow);
        return new(upper, lower, Vector3.Cross(upper, lower), new(-outward * .22f, -.02f, 1), new(-outward, -.25f, 0));
    }

    static Aim OnBody(Body body, int side, ArmGoal goal)
    {
        var anchor = Anchor.Find(goal.Anchor, side);
        var (origin, turn) = anchor.Frame(body);
        var wrist = origin + Vector3.Transform(Flip(anchor.Wrist) + goal.Place, turn);
        var pole = Vector3.Transform(Flip(anchor.Elbow), body.Chest);
        Reach(body.Shoulder[side], wrist, Figure.UpperArm, Figure.Forearm, pole, out var upper, out var lower, out var hinge);
        return new(upper, lower, hinge, Vector3.Transform(Flip(anchor.Fingers), turn), Vector3.Transform(Flip(anchor.Palm), turn));

        Vector3 Flip(Vector3 v) => v with { X = v.X * Words.Sign(side) };
    }

    /// <summary>Against the legs; the elbow closes in front of the body and opens behind it.</summary>
    static Aim Swinging(Body body, int side, float gait, ArmGoal goal)
    {
        int outward = Words.Sign(side);
        float forward = gait * outward * goal.SwingAngle * Degree;
        float bent = forward + goal.SwingElbow * Degree * (forward > 0 ? 1 : .75f);
        var upper = Unit(Vector3.Transform(new(outward * .16f, -MathF.Cos(forward), MathF.Sin(forward)), body.Chest));
        var lower = Unit(Vector3.Transform(new(-outward * .10f, -MathF.Cos(bent), MathF.Sin(bent)), body.Chest));
        return new(upper, lower, Vector3.Cross(upper, lower), lower);
    }

    static Aim Free(Body body, int side, ArmGoal goal)
    {
        Vector3 upper = goal.Upper.In(body.Chest), lower = goal.Lower.In(body.Chest), bent = Vector3.Cross(upper, lower);
        var straight = StraightHinge(Vector3.Transform(upper, Quaternion.Conjugate(body.Chest)), side);
        var hinge = Vector3.Lerp(Vector3.Transform(straight, body.Chest), Unit(bent), Smooth(.12f, .45f, bent.Length()));
        return new(upper, lower, hinge, lower);
    }

    /// <summary>
    /// Which way a nearly straight arm would bend: the elbow points back while it hangs, down when it points ahead, outward when it points
    /// up. Directions are relative to the chest.
    /// </summary>
    public static Vector3 StraightHinge(Vector3 upper, int side)
    {
        float raised = MathF.Max(0, upper.Y);
        var elbow = new Vector3(Words.Sign(side) * (.25f + raised), -.35f, -1 + 1.6f * raised);
        return Unit(Vector3.Cross(Across(elbow, upper), upper));
    }
}
