using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>
/// Arms: the goal of every key is worked out in the current body, then the joint angles are blended. If two neighbouring keys hold the same
/// place, the result is that place exactly.
/// </summary>
sealed class Arms(Motion motion, Score score)
{
    /// <summary>Elbow and hand follow the shoulder a little later (seconds).</summary>
    const float ElbowDelay = .025f, HandDelay = .05f;
    /// <summary>Degrees of the elbow while the hand passes the hip.</summary>
    const float AsideBend = 25;

    readonly Timeline[] timelines = [new(motion, k => !k.ArmPasses[0]), new(motion, k => !k.ArmPasses[1])];

    /// <param name="final">Solving the hips needs neither overlap nor exaggeration.</param>
    public void Place(Body body, Moment moment, bool final)
    {
        for (int side = 0; side < 2; side++)
        {
            body.Collar[side] = body.Spine[3] + Vector3.Transform(Figure.Collar[side], body.Chest);
            SetCollar(body, side, Quaternion.Identity);
            // The collarbone follows the upper arm, which moves the shoulder: look once more from there.
            LiftCollar(body, side, At(body, side, moment.Time), moment.Shrug);
            var pose = At(body, side, moment.Time);
            if (final) pose = MakeLively(body, side, moment.Time, pose);
            Set(body, side, pose);
            KeepAboveFloor(body, side);
        }
    }

    Limb MakeLively(Body body, int side, float time, in Limb pose)
    {
        float free = score.FreeArm(side, time);
        if (free < .01f) return pose;
        free *= free;
        Limb elbow = At(body, side, time - ElbowDelay * free), hand = At(body, side, time - HandDelay * free);
        var late = pose with { Bend = elbow.Bend, End = hand.End };
        return motion.Liveliness == 0 ? late
            : late.Exaggerate(At(body, side, time - Score.Reach), At(body, side, time + Score.Reach), motion.Liveliness * free);
    }

    Limb At(Body body, int side, float time)
    {
        var span = timelines[side].At(time);
        if (SlideAlongBody(span, side) is { } between) return ArmGoals.Resolve(body, side, between, 0);
        Limb from = Resolve(span.From);
        if (span.From == span.To || Goal(span.From) == Goal(span.To) && Goal(span.From).Contact != ArmContact.Swing) return from;
        Limb to = Resolve(span.To), direct = Limb.Blend(span, Resolve(span.Before), from, to, Resolve(span.After));
        bool aroundTrunk = IsBehind(Goal(span.From)) != IsBehind(Goal(span.To));
        return GoRound(side, Smooth(0, 1, span.Progress), from, to, direct, aroundTrunk);

        ArmGoal Goal(int key) => motion.Keys[key].Arms[side];

        Limb Resolve(int key) => ArmGoals.Resolve(body, side, Goal(key), motion.Keys[key][Channel.Gait]);
    }

    static bool IsBehind(ArmGoal goal) => goal.Anchor == "back";

    /// <summary>
    /// Between nearly opposite directions, and from behind the back, the arm goes round the outside, not through the body.
    /// </summary>
    static Limb GoRound(int side, float share, in Limb from, in Limb to, in Limb direct, bool aroundTrunk)
    {
        Vector3 upper = Vector3.Transform(Vector3.UnitX, from.Root), next = Vector3.Transform(Vector3.UnitX, to.Root);
        float opposite = aroundTrunk ? 1 : Smooth(-.35f, -.7f, Vector3.Dot(upper, next));
        if (opposite == 0) return direct;
        var outward = new Vector3(Words.Sign(side), 0, .35f);
        var middle = aroundTrunk ? Unit(new(outward.X * .55f, -1, -.1f)) : Unit(upper + next + Unit(Across(outward, Unit(upper - next))) * 1.2f);
        var way = Limb.Lerp(from, to, .5f) with { Root = Frame(middle, ArmGoals.StraightHinge(middle, side)) };
        if (aroundTrunk) way = way with { Bend = AsideBend };
        var round = Limb.Lerp(Limb.Lerp(from, way, share), Limb.Lerp(way, to, share), share);
        return Limb.Lerp(direct, round, opposite);
    }

    /// <summary>Between two offsets from the same place on the body the hand goes straight: clapping, rowing, knitting.</summary>
    ArmGoal? SlideAlongBody(in Span span, int side)
    {
        ArmGoal start = motion.Keys[span.From].Arms[side], end = motion.Keys[span.To].Arms[side];
        if (start.Contact != ArmContact.Body || end.Contact != ArmContact.Body || start.Anchor != end.Anchor) return null;
        Vector3 a = Known(span.Before, start), b = start.Place, c = end.Place, d = Known(span.After, end);
        return start with { Place = new(span.Cubic(a.X, b.X, c.X, d.X), span.Cubic(a.Y, b.Y, c.Y, d.Y), span.Cubic(a.Z, b.Z, c.Z, d.Z)) };

        Vector3 Known(int key, ArmGoal missing)
        {
            var goal = motion.Keys[key].Arms[side];
            return (goal.Anchor == start.Anchor ? goal : missing).Place;
        }
    }

    static void SetCollar(Body body, int side, Quaternion turn)
    {
        body.CollarTurn[side] = Quaternion.Normalize(body.Chest * turn);
        body.Shoulder[side] = body.Collar[side] + Vector3.Transform(Figure.Shoulder[side], body.CollarTurn[side]);
    }

    /// <summary>The collarbone rises with a raised arm (about a third) and reaches with one that points ahead.</summary>
    static void LiftCollar(Body body, int side, in Limb pose, float shrug)
    {
        var upper = Vector3.Transform(Vector3.UnitX, pose.Root);
        int sign = Words.Sign(side);
        float rise = 24 * Math.Clamp(upper.Y + .25f, 0, 1.1f) + shrug;
        float reach = 11 * upper.Z + 6 * Math.Clamp(-upper.X * sign, 0, 1);
        SetCollar(body, side, About(Vector3.UnitY, -sign * reach) * About(Vector3.UnitZ, sign * rise));
    }

    static void Set(Body body, int side, in Limb pose)
    {
        pose.Place(body.Chest, out var upper, out var lower, out var hinge, out var hand);
        SetBones(body, side, upper, lower, hinge);
        body.HandDirection[side] = Vector3.Transform(Vector3.UnitX, hand);
        body.Palm[side] = Vector3.Transform(Vector3.UnitY, hand);
    }

    static void SetBones(Body body, int side, Vector3 upper, Vector3 lower, Vector3 hinge)
    {
        body.Elbow[side] = body.Shoulder[side] + upper * Figure.UpperArm;
        body.Wrist[side] = body.Elbow[side] + lower * Figure.Forearm;
        body.ElbowHinge[side] = hinge;
    }

    static void KeepAboveFloor(Body body, int side)
    {
        float fingertips = body.Wrist[side].Y + body.HandDirection[side].Y * .17f;
        var thumbwards = Vector3.Cross(body.HandDirection[side], body.Palm[side]) * -Words.Sign(side);
        float thumb = body.Wrist[side].Y + body.HandDirection[side].Y * .10f + thumbwards.Y * .065f;
        float lowest = MathF.Min(MathF.Min(body.Wrist[side].Y - .050f, fingertips - .036f), MathF.Min(thumb - .020f, body.Elbow[side].Y - .042f));
        if (lowest > -.002f) return;
        var target = body.Wrist[side] - new Vector3(0, lowest, 0);
        var pole = Vector3.Cross(Unit(target - body.Shoulder[side]), body.ElbowHinge[side]);
        // An elbow under the floor swings outward and up.
        if (body.Elbow[side].Y < .04f) pole += new Vector3(Words.Sign(side), 1, 0) * Smooth(.04f, -.04f, body.Elbow[side].Y) * 2;
        Reach(body.Shoulder[side], target, Figure.UpperArm, Figure.Forearm, pole, out var upper, out var lower, out var hinge);
        SetBones(body, side, upper, lower, Unit(hinge));
    }
}
