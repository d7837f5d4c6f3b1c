using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>What a motion says about one moment, worked out once: everything that does not depend on where the hips are.</summary>
sealed class Moment
{
    public required float Time { get; init; }
    /// <summary>The numbers of all channels.</summary>
    public required float[] Values { get; init; }
    public required FootPoint[] Feet { get; init; }

    /// <summary>The turn of the hips in the world as authored, and of each spine joint in its parent.</summary>
    public Quaternion Hips;
    public readonly Quaternion[] Spine = new Quaternion[4];
    /// <summary>The head's own movement; the trunk's lean comes on top.</summary>
    public float Nod, Look, Tilt, Shrug;

    /// <summary>For each side, how much something is so: 1 when both keys around say it.</summary>
    public readonly float[] Standing = new float[2], Kneeling = new float[2], OnHand = new float[2], OnForearm = new float[2];
    public readonly Vector3[] HandPlace = new Vector3[2], KneePlace = new Vector3[2];

    /// <summary>The point above which the body balances.</summary>
    public Vector3 Support;
    /// <summary>Metres by which a jump shortens the legs.</summary>
    public float LegChange;

    public float this[Channel channel] => Values[(int)channel];
}

/// <summary>Reads a motion at any moment.</summary>
sealed class Score
{
    /// <summary>Seconds over which wind-up and overshoot look back and ahead.</summary>
    public const float Reach = .11f;

    /// <summary>How the four spine joints share a bend, and how much later each one follows (seconds).</summary>
    static readonly float[] SpineShare = [.20f, .28f, .30f, .22f];
    const float DelayPerJoint = .018f, HeadLead = .05f;
    /// <summary>Seconds of a breath, and the degrees by which it bends the back and lifts the shoulders. After an exercise he breathes hard.</summary>
    const float BreathTime = 4, RestBreathTime = 2, BreathBend = 2.2f, BreathShrug = 2.5f, RestBreath = 1.7f;
    /// <summary>In walking the hips turn with the leading leg and the chest turns against them.</summary>
    const float GaitHips = 5, GaitChest = 15;
    /// <summary>Standing on one leg: its hip rises, the shoulders tilt the other way.</summary>
    const float WeightRoll = 5, WeightSide = 7, WeightTilt = 3;

    readonly Motion motion;
    readonly FootPaths feet;
    readonly Support support;

    public Timeline Timeline { get; }
    public Jumps Jumps { get; }

    public Score(Motion motion)
    {
        this.motion = motion;
        Timeline = new(motion);
        feet = new(motion, Timeline);
        Jumps = new(motion);
        support = new(motion, time => Support.Raw(FeetAt(time), ValuesAt(time)));
    }

    /// <param name="atRest">The body neither comes from anywhere nor goes anywhere.</param>
    public Moment At(float time, bool atRest = false)
    {
        var span = Timeline.At(time);
        var moment = new Moment { Time = time, Values = ValuesAt(time), Feet = FeetAt(time), LegChange = Jumps.LegChange(time) };
        moment.Support = atRest ? support.AtRest(time) : support.At(time);
        ReadTrunk(moment);
        for (int side = 0; side < 2; side++)
        {
            int s = side;
            moment.Standing[side] = Share(span, k => k.Legs[s].Contact == LegContact.Foot);
            moment.Kneeling[side] = Share(span, k => k.Legs[s].Contact == LegContact.Knee);
            // A contact counts only when both keys have it: fading ones pull the body through the floor.
            moment.OnHand[side] = Smooth(.96f, 1, Share(span, k => k.Arms[s].Contact == ArmContact.Hand));
            moment.OnForearm[side] = Smooth(.96f, 1, Share(span, k => k.Arms[s].Contact == ArmContact.Forearm));
            moment.KneePlace[side] = Place(span, k => k.Legs[s].Contact == LegContact.Knee, k => k.Legs[s].Place);
            moment.HandPlace[side] = Place(span, k => k.Arms[s].Contact is ArmContact.Hand or ArmContact.Forearm, k => k.Arms[s].Place);
        }
        return moment;
    }

    public FootPoint Foot(int side, float time) => feet.At(side, time);

    /// <summary>How free an arm is to wind up and swing past.</summary>
    public float FreeArm(int side, float time) =>
        Share(Timeline.At(time), k => k.Arms[side].Contact is ArmContact.None or ArmContact.Swing);

    FootPoint[] FeetAt(float time) => [feet.At(0, time), feet.At(1, time)];

    float[] ValuesAt(float time)
    {
        var span = Timeline.At(time);
        var values = new float[(int)Channel.Count];
        for (int i = 0; i < values.Length; i++) values[i] = Value(span, i);
        return values;
    }

    float Value(in Span span, int channel) => span.Cubic(motion.Keys[span.Before].Values[channel], motion.Keys[span.From].Values[channel],
        motion.Keys[span.To].Values[channel], motion.Keys[span.After].Values[channel]);

    float Value(Channel channel, float time) => Value(Timeline.At(time), (int)channel);

    /// <summary>
    /// Free parts of the body wind up before a movement and swing past its end: the curve minus a little of its own curvature. A delay
    /// lets one joint follow the other.
    /// </summary>
    float Lively(Channel channel, float time, float delay = 0)
    {
        time -= delay;
        float now = Value(channel, time);
        return motion.Liveliness == 0 ? now
            : now + motion.Liveliness * (2 * now - Value(channel, time - Reach) - Value(channel, time + Reach));
    }

    float Share(in Span span, Func<Key, bool> holds)
    {
        return span.Cubic(Of(span.Before), Of(span.From), Of(span.To), Of(span.After));

        float Of(int key) => holds(motion.Keys[key]) ? 1 : 0;
    }

    /// <summary>The place of a contact, taken from those neighbouring keys that have it.</summary>
    Vector3 Place(in Span span, Func<Key, bool> touches, Func<Key, Vector3> place)
    {
        Key from = motion.Keys[span.From], to = motion.Keys[span.To];
        return !touches(from) ? place(to) : !touches(to) ? place(from) : Vector3.Lerp(place(from), place(to), Smooth(0, 1, span.Progress));
    }

    void ReadTrunk(Moment m)
    {
        float gait = m[Channel.Gait], weight = m[Channel.Weight];
        m.Hips = About(Vector3.UnitZ, m[Channel.Tip]) * About(Vector3.UnitY, m[Channel.Turn] + GaitHips * gait)
            * About(Vector3.UnitX, m[Channel.Lean]) * About(Vector3.UnitZ, m[Channel.Roll] + WeightRoll * weight);
        float breath = Breath(m.Time - motion.Start);
        for (int i = 0; i < 4; i++)
        {
            float delay = DelayPerJoint * i, share = SpineShare[i];
            float bend = Lively(Channel.Bend, m.Time, delay) - BreathBend * breath, side = Lively(Channel.Side, m.Time, delay) + WeightSide * weight;
            float twist = Lively(Channel.Twist, m.Time, delay) - GaitChest * gait;
            m.Spine[i] = About(Vector3.UnitY, twist * share) * About(Vector3.UnitZ, -side * share) * About(Vector3.UnitX, bend * share);
        }
        // The head takes back half of the trunk's twist and turns a little ahead of the body.
        m.Nod = Lively(Channel.Nod, m.Time, -HeadLead);
        m.Look = Lively(Channel.Look, m.Time, -HeadLead) - .5f * (m[Channel.Twist] - (GaitChest - GaitHips) * gait);
        m.Tilt = Lively(Channel.Tilt, m.Time, .025f) + m[Channel.Side] * .4f - WeightTilt * weight;
        m.Shrug = Lively(Channel.Shrug, m.Time) + BreathShrug * breath;
    }

    /// <summary>How full the lungs are: in on the way to the effort, out with it, empty where one motion goes over into another.</summary>
    float Breath(float since)
    {
        float way = motion.Length - motion.Rest;
        return since < way ? Wave(since / way * MathF.Max(1, MathF.Round(way / BreathTime))) : RestBreath * Wave((since - way) / RestBreathTime);

        static float Wave(float breaths) => .5f - .5f * MathF.Cos(MathF.Tau * breaths);
    }
}
