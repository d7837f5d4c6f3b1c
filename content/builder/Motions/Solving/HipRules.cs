using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>
/// What a body wants from its hips, as weighted errors: legs and arms of the right length, balance, lying parts on the floor. The unknowns
/// are the place of the hips and a small turn added to the authored one.
/// </summary>
static class HipRules
{
    /// <summary>Half sizes of pelvis and chest for lying.</summary>
    static readonly Vector3 PelvisSize = new(.15f, .12f, .114f), ChestSize = new(.16f, .175f, .120f);
    static readonly Vector3 PelvisCentre = new(0, -.055f, -.012f), ChestCentre = new(0, 0, .008f);
    const float TiptoeWeight = 1;
    const float ChestPlaceLying = .335f, FeetPlaceLying = -.80f;

    /// <param name="guide">A weak pull towards these hips; null for none.</param>
    public static void Measure(Moment moment, Body body, float[] root, float[]? guide, List<float> errors)
    {
        errors.Clear();
        errors.Add(root[3] * (2.5f * (1 - moment[Channel.FreePitch]) + .05f));
        errors.Add(root[4] * 2.5f);
        errors.Add(root[5] * 2.5f);
        float hands = 0;
        for (int side = 0; side < 2; side++)
        {
            Stand(moment, body, side, errors);
            Kneel(moment, body, side, errors);
            hands += CarryOnHands(moment, body, side, errors);
        }
        Balance(moment, body, errors);
        Lie(moment, body, errors);
        // With the hands on the floor the back must not sag below the line from shoulders to ankles.
        float line = (body.Shoulder[0].Y + body.Shoulder[1].Y + body.Ankle[0].Y + body.Ankle[1].Y) / 4;
        float facingDown = Math.Clamp(-Vector3.Transform(Vector3.UnitZ, body.HipsTurn).Y * 2, 0, 1);
        errors.Add(hands * 4 * facingDown * MathF.Min(0, (body.Hip[0].Y + body.Hip[1].Y) / 2 - line + .05f));
        errors.Add(hands * body.Spine[3].X);
        errors.Add(8 * MathF.Min(0, body.Hips.Y - .11f));
        // Where nothing balances, the hips go straight from key to key.
        float steadiness = .35f + .8f * (1 - moment[Channel.Balance]);
        for (int i = 0; i < 6; i++) errors.Add(guide == null ? 0 : (i < 3 ? steadiness : .2f) * (root[i] - guide[i]));
        errors.Add(.02f * body.Hips.X);
        errors.Add(.02f * body.Hips.Z);
    }

    static void Stand(Moment moment, Body body, int side, List<float> errors)
    {
        float planted = moment.Standing[side], lying = MathF.Max(moment[Channel.RestHips], moment[Channel.RestChest]);
        var foot = moment.Feet[side];
        var ankle = foot.Ball - Vector3.Transform(Figure.Ball[side], body.FootTurn[side]);
        float distance = Vector3.Distance(body.Hip[side], ankle);
        float bend = Math.Clamp(moment.Values[(int)Channel.LeftKnee + side], 3, 150);
        float wanted = Span(Figure.Thigh, Figure.Shin, bend) + moment.LegChange;
        // A foot in the air must not pull the hips about.
        float grip = planted * (1 - lying) * MathF.Max(.03f, foot.Moving && moment.OnHand[side] > 0 ? 0 : foot.Load);
        errors.Add(3 * grip * (distance - wanted));
        // A heel that rises hides that the hips are too high.
        errors.Add(TiptoeWeight * grip * (1 - moment.OnHand[side]) * body.Tiptoe[side] * Degree);
        errors.Add(20 * planted * MathF.Max(0, distance - Figure.StraightLeg));
        errors.Add(8 * Smooth(.9f, 1, planted) * (1 - lying) * MathF.Min(0, body.Knee[side].Y - .085f));
        float plank = Smooth(.9f, 1, moment[Channel.Plank]) * planted * foot.Load;
        var alongLeg = Unit(body.Hip[side] - body.Ankle[side]);
        float pike = Vector3.Dot(alongLeg, Vector3.Transform(Vector3.UnitZ, body.HipsTurn)) - .03f
            + MathF.Sin(moment[Channel.Pike] * Degree);
        errors.Add(1.6f * plank * pike);
    }

    static void Kneel(Moment moment, Body body, int side, List<float> errors)
    {
        float kneeling = moment.Kneeling[side];
        var knee = moment.KneePlace[side] + new Vector3(0, .055f, 0);
        errors.Add(10 * kneeling * (Vector3.Distance(body.Hip[side], knee) - Figure.Thigh));
        errors.Add(1.5f * kneeling * (body.Hip[side].X - knee.X));
        // On all fours the thighs stand upright; in a plank on the knees they go on the line of the trunk.
        float plank = moment[Channel.Plank];
        var trunk = Vector3.Transform(Vector3.UnitY, body.HipsTurn);
        errors.Add(kneeling * ((1 - plank) * .8f * (body.Hip[side].Z - knee.Z)
            + plank * 1.6f * (Vector3.Dot(Unit(body.Hip[side] - knee), Vector3.Transform(Vector3.UnitZ, body.HipsTurn)) + .02f * trunk.Y)));
    }

    /// <returns>How much this arm carries.</returns>
    static float CarryOnHands(Moment moment, Body body, int side, List<float> errors)
    {
        float hand = moment.OnHand[side], forearm = moment.OnForearm[side];
        var shoulder = body.Shoulder[side];
        var wrist = moment.HandPlace[side] + new Vector3(0, ArmGoals.WristHeight, -ArmGoals.WristBehindPlace);
        float distance = Vector3.Distance(shoulder, wrist);
        float bend = Math.Clamp(moment.Values[(int)Channel.LeftElbow + side], 4, 150);
        errors.Add(hand * 3 * (distance - Span(Figure.UpperArm, Figure.Forearm, bend)));
        errors.Add(hand * 20 * MathF.Max(0, distance - (Figure.UpperArm + Figure.Forearm) * .997f));
        errors.Add(hand * 1.1f * (shoulder.Z - wrist.Z));
        var elbow = moment.HandPlace[side] + new Vector3(0, ArmGoals.ElbowHeight, 0);
        errors.Add(forearm * 10 * (Vector3.Distance(shoulder, elbow) - Figure.UpperArm));
        errors.Add(forearm * .6f * (shoulder.Z - elbow.Z));
        return hand + forearm;
    }

    static void Balance(Moment moment, Body body, List<float> errors)
    {
        float balance = moment[Channel.Balance] * 2, steered = moment[Channel.Steered] * 3;
        var centre = body.CentreOfMass();
        errors.Add(balance * (centre.X - moment.Support.X));
        errors.Add(balance * (centre.Z - moment.Support.Z));
        errors.Add(steered * (body.Hips.X - moment.Support.X - moment[Channel.SwayX]));
        errors.Add(steered * (body.Hips.Z - moment.Support.Z - moment[Channel.SwayZ]));
    }

    static void Lie(Moment moment, Body body, List<float> errors)
    {
        float hips = Smooth(.95f, 1, moment[Channel.RestHips]), chest = Smooth(.85f, 1, moment[Channel.RestChest]);
        float feet = Smooth(.85f, 1, moment[Channel.RestFeet]);
        var chestCentre = body.ChestPoint(ChestCentre);
        float pelvisLow = Lowest(body.Hips + Vector3.Transform(PelvisCentre, body.HipsTurn), PelvisSize, body.HipsTurn);
        float chestLow = Lowest(chestCentre, ChestSize, body.Chest);
        errors.Add(8 * hips * pelvisLow);
        errors.Add(8 * chest * chestLow);
        errors.Add(4 * MathF.Min(0, pelvisLow));
        errors.Add(4 * MathF.Min(0, chestLow));
        float headwards = Vector3.Transform(Vector3.UnitY, body.HipsTurn).Z < 0 ? -1 : 1;
        errors.Add(2 * hips * (1 - chest) * body.Hips.Z);
        errors.Add(2 * chest * (chestCentre.Z - headwards * ChestPlaceLying));
        errors.Add((hips + chest) * body.Hips.X);
        int lower = body.Ankle[0].Y < body.Ankle[1].Y ? 0 : 1;
        errors.Add(8 * feet * (body.Ankle[lower].Y - .075f));
        errors.Add(3 * feet * (body.Ankle[lower].Z - FeetPlaceLying));
        errors.Add(3 * feet * body.Ankle[lower].X);
    }

    static float Lowest(Vector3 centre, Vector3 size, Quaternion turn) =>
        centre.Y - (Vector3.Transform(Vector3.UnitY, Quaternion.Conjugate(turn)) * size).Length();
}
