using static Content.Motions.Words;

namespace Content.Motions;

/// <summary>Complete poses from which most motions start.</summary>
static class Postures
{
    static readonly Dictionary<string, Action<Key>> All = new()
    {
        ["stand"] = _ => { },
        ["plank"] = key => Plank(key, .71f, side => Hand(side, .21f, .50f)),
        ["elbowplank"] = key => Plank(key, .94f, side => Forearm(side, .17f, .32f)),
        ["kneeplank"] = key =>
        {
            Plank(key, .74f, side => Hand(side, .21f, .50f));
            key.Legs = [Knee(0, .09f, -.25f), Knee(1, .09f, -.25f)];
        },
        ["fours"] = key =>
        {
            (key[Channel.Lean], key[Channel.FreePitch]) = (86, .85f);
            key.Legs = [Knee(0, .10f, -.20f), Knee(1, .10f, -.20f)];
            key.Arms = [Hand(0, .18f, .26f), Hand(1, .18f, .26f)];
        },
        ["kneel"] = key => key.Legs = [Knee(0, .10f, 0), Knee(1, .10f, 0)],
        ["supine"] = key =>
        {
            (key[Channel.Lean], key[Channel.RestHips], key[Channel.RestChest]) = (-90, 1, 1);
            Lie(key, "down+.08out", 20, "ahead+.45away+.08floor/ahead+.22away+.02floor");
        },
        ["prone"] = key =>
        {
            (key[Channel.Lean], key[Channel.RestHips], key[Channel.RestChest], key[Channel.Nod]) = (90, 1, 1, -14);
            Lie(key, "down+.10out", 60, "up+.35out+.03fwd/up+.1out");
        },
        ["crab"] = key =>
        {
            (key[Channel.Lean], key[Channel.FreePitch], key[Channel.LeftKnee], key[Channel.RightKnee]) = (-56, .6f, 84, 84);
            key.Legs = [Foot(0, .12f, .68f, 4), Foot(1, .12f, .68f, 4)];
            key.Arms = [Hand(0, .20f, -.26f), Hand(1, .20f, -.26f)];
        },
    };

    public static Key Make(string name)
    {
        var key = new Key();
        Apply(key, name);
        return key;
    }

    /// <returns>False when there is no such posture.</returns>
    public static bool Apply(Key key, string name)
    {
        if (!All.TryGetValue(name, out var change)) return false;
        key.Posture = name;
        Array.Clear(key.Values);
        key[Channel.Balance] = name == "stand" ? 1 : 0;
        (key[Channel.LeftKnee], key[Channel.RightKnee], key[Channel.LeftElbow], key[Channel.RightElbow]) = (7, 7, 6, 6);
        key.Grips = ["relaxed", "relaxed"];
        key.Legs = [Foot(0, .10f, .12f, 9), Foot(1, .10f, .12f, 9)];
        const string Hanging = "down+.15out+.02back/down+.08out+.24fwd";
        key.Arms = [Arm(0, Hanging), Arm(1, Hanging)];
        change(key);
        return true;
    }

    static void Plank(Key key, float feetBehind, Func<int, ArmGoal> arm)
    {
        (key[Channel.Lean], key[Channel.FreePitch], key[Channel.Plank], key[Channel.Nod]) = (78, .95f, 1, 6);
        (key[Channel.LeftKnee], key[Channel.RightKnee]) = (3, 3);
        key.Legs = [Foot(0, .09f, -feetBehind, 0), Foot(1, .09f, -feetBehind, 0)];
        key.Arms = [arm(0), arm(1)];
    }

    static void Lie(Key key, string legs, float point, string arms)
    {
        for (int side = 0; side < 2; side++)
        {
            key.Legs[side] = Leg(side, legs, point);
            key.Arms[side] = Arm(side, arms) with { Palm = Read("floor", side) };
        }
    }

    public static Vector3 Spot(int side, float outward, float forward) => new(Sign(side) * outward, 0, forward);

    public static LegGoal Foot(int side, float outward, float forward, float turn, float height = 0) =>
        new(LegContact.Foot) { Place = Spot(side, outward, forward), Turn = Sign(side) * turn, Height = height };

    public static LegGoal Knee(int side, float outward, float forward) => new(LegContact.Knee) { Place = Spot(side, outward, forward) };

    public static LegGoal Leg(int side, string words, float point)
    {
        var (thigh, shin) = ReadLimb(words, side);
        return new(LegContact.None) { Thigh = thigh, Shin = shin, Point = point };
    }

    public static ArmGoal Hand(int side, float outward, float forward) => new(ArmContact.Hand) { Place = Spot(side, outward, forward) };

    public static ArmGoal Forearm(int side, float outward, float forward) =>
        new(ArmContact.Forearm) { Place = Spot(side, outward, forward) };

    public static ArmGoal Arm(int side, string words)
    {
        var (upper, lower) = ReadLimb(words, side);
        return new(ArmContact.None) { Upper = upper, Lower = lower };
    }
}
