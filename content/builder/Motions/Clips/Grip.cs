/*
 * Turns named hand shapes into parent-relative turns of one hand's finger bones. For picks the
 * shape: a grip written in the key wins, while "relaxed" gives way to what suits the arm's contact
 * or anchor. Performance blends the shapes of two keys with Lerp, and SkeletonPose.From lets Apply
 * write the result into its array of turns.
 */
using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>A pose of the fingers: a bend for each, how far the thumb stands off and turns in front of the palm, and their spread.</summary>
sealed record Grip(float Index, float Middle, float Ring, float Pinky, float Thumb, float ThumbTurn, float Spread = 0)
{
    /// <summary>
    /// For looks its names up here directly, so each name that its switch can yield must stay, and
    /// an unknown grip in a key throws.
    /// </summary>
    public static readonly Dictionary<string, Grip> All = new()
    {
        ["relaxed"] = new(8, 14, 19, 24, 0, 10),
        ["open"] = new(-6, -6, -5, -3, 10, 0, 5),
        ["flat"] = new(-10, -12, -12, -10, 12, 0, 7),
        ["fist"] = new(78, 82, 84, 84, -4, 108),
        ["hold"] = new(66, 70, 72, 74, 0, 96),
        ["point"] = new(-8, 76, 82, 84, -4, 104),
        ["thumb"] = new(76, 80, 82, 84, 42, 0),
        ["two"] = new(-6, -4, 80, 84, -4, 104, 2),
        ["cup"] = new(34, 36, 38, 40, 4, 40),
        ["hook"] = new(26, 30, 34, 38, 0, 24),
        ["pinch"] = new(44, 48, 58, 66, 0, 64),
        ["spread"] = new(-10, -10, -8, -6, 24, -4, 11),
    };

    /// <summary>
    /// The first row runs along a finger, the second from index to pinky: a Spread of 5 turns them
    /// by 5, 1, -3 and -7.5.
    /// </summary>
    static readonly float[] JointShare = [.9f, 1.15f, .7f], SpreadShare = [1, .2f, -.6f, -1.5f];

    /// <summary>A contact brings its own fingers unless the text says otherwise.</summary>
    public static Grip For(Key key, int side) => All[key.Grips[side] != "relaxed" ? key.Grips[side] : key.Arms[side] switch
    {
        { Contact: ArmContact.Hand } => "flat",
        { Contact: ArmContact.None } when key.Posture is "supine" or "prone" => "flat",
        { Contact: ArmContact.Forearm } => "fist",
        { Contact: ArmContact.Swing } => "cup",
        { Anchor: "hips" or "cup" or "across" } => "hook",
        { Anchor: "guard" } => "fist",
        { Anchor: "front" or "ears" or "nape" or "brow" } => "open",
        _ => "relaxed",
    }];

    public static Grip Lerp(Grip a, Grip b, float share)
    {
        return new(Mix(a.Index, b.Index), Mix(a.Middle, b.Middle), Mix(a.Ring, b.Ring), Mix(a.Pinky, b.Pinky), Mix(a.Thumb, b.Thumb),
            Mix(a.ThumbTurn, b.ThumbTurn), Mix(a.Spread, b.Spread));

        float Mix(float x, float y) => x + (y - x) * share;
    }

    /// <summary>Writes the turns of one hand's fifteen bones.</summary>
    public void Apply(int side, Quaternion[] turns)
    {
        string hand = Figure.Sides[side] + "Hand";
        Vector3 arm = Figure.Arm[side], palm = Figure.Palm[side];
        // A turn about this axis moves the fingers towards the palm.
        var closing = Vector3.Normalize(Vector3.Cross(arm, palm));
        int sign = Words.Sign(side);
        float[] bends = [Index, Middle, Ring, Pinky];
        for (int finger = 0; finger < 4; finger++)
            for (int joint = 0; joint < 3; joint++)
            {
                var turn = About(closing, bends[finger] * JointShare[joint]);
                // Only the first joint spreads. The product bends first and spreads second, so the
                // spread's axis stays fixed to the palm however far the finger is bent.
                if (joint == 0) turn = About(palm, -sign * Spread * SpreadShare[finger]) * turn;
                turns[Skeleton.IndexOf($"{hand}{Skeleton.Fingers[finger]}{joint + 1}")] = turn;
            }
        // The outer two joints follow with 15 percent. A negative Thumb moves the first joint
        // alone: -4 leaves the others at 0, while 42 gives them 6.3.
        for (int joint = 0; joint < 3; joint++)
            turns[Skeleton.IndexOf($"{hand}Thumb{joint + 1}")] = joint == 0 ? About(arm, sign * ThumbTurn) * About(palm, sign * Thumb)
                : About(arm, sign * ThumbTurn * .15f) * About(palm, sign * MathF.Max(0, Thumb) * .15f);
    }
}
