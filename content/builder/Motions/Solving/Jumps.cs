namespace Content.Motions;

/// <summary>
/// The time in the air follows from the height of a jump. Before take-off the legs sink and push, after landing they give way; speeds
/// match at both ends of the flight, so that the hips fly a true parabola.
/// </summary>
sealed class Jumps
{
    const float Gravity = 9.81f, PushTime = .2f, CatchTime = .18f, RiseTime = .36f, Gather = .3f;

    readonly record struct Knot(float Time, float Value, float Speed);

    readonly Motion motion;
    readonly List<Knot> knots = [];

    public bool Any => knots.Count > 0;

    public Jumps(Motion motion)
    {
        this.motion = motion;
        // A hop on the hands needs no push: the arms carry.
        List<(float Landing, float Height)> jumps = [.. motion.Keys.Where(k => k.Hop > 0 && k.Arms.All(a => a.Contact != ArmContact.Hand))
            .Select(k => (k.Time <= motion.Start && motion.Loops ? k.Time + motion.Period : k.Time, k.Hop)).OrderBy(j => j.Item1)];
        if (motion.Landed is { } landed) jumps.Insert(0, (motion.Start - landed.Ago, landed.Height));
        if (jumps.Count == 0) return;
        if (motion.Loops)
            jumps = [(jumps[^1].Landing - motion.Period, jumps[^1].Height), .. jumps, (jumps[0].Landing + motion.Period, jumps[0].Height)];
        float free = float.MinValue;
        foreach (var (landing, height) in jumps)
        {
            float flight = FlightTime(height), speed = 4 * height / flight, takeOff = landing - flight;
            float room = takeOff - free, push = MathF.Min(PushTime, room * .45f), risen = (room - push) / (RiseTime + Gather);
            // In between he stands up as far as there is time.
            if (free > float.MinValue) knots.Add(new(free + RiseTime * MathF.Min(risen, 1), knots[^1].Value * MathF.Max(1 - risen, 0), 0));
            if (risen > 1) knots.Add(new(takeOff - push - Gather, 0, 0));
            knots.Add(new(takeOff - push, -speed * push * .5f, 0));
            knots.Add(new(takeOff, 0, speed));
            knots.Add(new(landing, 0, -speed));
            knots.Add(new(landing + CatchTime, -speed * CatchTime * .5f, 0));
            free = landing + CatchTime;
        }
        knots.Add(new(free + RiseTime, 0, 0));
    }

    /// <summary>Metres by which the legs are shorter than authored.</summary>
    public float LegChange(float time)
    {
        if (!Any) return 0;
        if (motion.Loops) time = motion.Start + Timeline.Wrap(time - motion.Start, motion.Period);
        int next = knots.FindIndex(k => k.Time > time);
        if (next <= 0) return 0;
        Knot a = knots[next - 1], b = knots[next];
        if (a.Speed > 0 && b.Speed < 0) return 0;
        float length = b.Time - a.Time, u = (time - a.Time) / length, u2 = u * u, u3 = u2 * u;
        return a.Value * (2 * u3 - 3 * u2 + 1) + a.Speed * length * (u3 - 2 * u2 + u) + b.Value * (3 * u2 - 2 * u3)
            + b.Speed * length * (u3 - u2);
    }

    static float FlightTime(float height) => MathF.Sqrt(8 * height / Gravity);

    /// <summary>0 to 1 during the flight that ends in so many seconds.</summary>
    public static float Progress(float timeToLanding, float height) => Math.Clamp(1 - timeToLanding / FlightTime(height), 0, 1);

    public static float Lift(float progress, float height) => 4 * height * progress * (1 - progress);
}
