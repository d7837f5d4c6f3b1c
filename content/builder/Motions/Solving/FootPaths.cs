using static Content.Motions.Geometry;

namespace Content.Motions;

/// <param name="Ball">Where the ball of the foot is.</param>
/// <param name="Load">How much weight the foot can carry, 0 to 1.</param>
readonly record struct FootPoint(Vector3 Ball, float Turn, float Load, bool Moving);

/// <summary>Where the feet are: planted, stepping one after the other, or jumping together.</summary>
sealed class FootPaths(Motion motion, Timeline timeline)
{
    const float StepHeight = .035f, HeightPerMetre = .16f, HighestStep = .12f;
    /// <summary>However much time there is, no man stands on one leg for long only to move a foot.</summary>
    const float LongestStep = .8f;

    public FootPoint At(int side, float time)
    {
        var span = timeline.At(time);
        Key from = motion.Keys[span.From], to = motion.Keys[span.To];
        LegGoal start = from.Legs[side], end = to.Legs[side];
        float timeLeft = span.Length * (1 - span.Progress);
        if (start.Contact != LegContact.Foot || end.Contact != LegContact.Foot)
        {
            var only = start.Contact == LegContact.Foot ? start : end;
            float lift = to.Hop > 0 ? Jumps.Lift(Jumps.Progress(timeLeft, to.Hop), to.Hop) : 0;
            return new(Raised(only.Place, only.Height + lift), only.Turn, LoadBetween(start, end, span.Progress), lift > 0);
        }
        if (to.Hop > 0)
        {
            // With the hands on the floor the arms carry, so the feet may take their time.
            bool onHands = from.Arms[side].Contact == ArmContact.Hand && to.Arms[side].Contact == ArmContact.Hand;
            return Jump(start, end, to.Hop, onHands ? Smooth(.1f, .9f, span.Progress) : Jumps.Progress(timeLeft, to.Hop));
        }
        float distance = Vector3.Distance(start.Place, end.Place);
        bool still = distance < .001f && MathF.Abs(end.Height - start.Height) < .001f && MathF.Abs(start.Turn - end.Turn) < .5f;
        if (still) return new(Raised(start.Place, start.Height), start.Turn, LoadBetween(start, end, span.Progress), Moving: false);
        var (begin, finish) = StepWindow(from, to, side, distance, span.Length);
        return Step(start, end, span.Progress, Math.Clamp((span.Progress - begin) / (finish - begin), 0, 1));
    }

    static FootPoint Jump(LegGoal start, LegGoal end, float hop, float flight) => new(
        Raised(Vector3.Lerp(start.Place, end.Place, flight),
            start.Height + (end.Height - start.Height) * Smooth(0, 1, flight) + Jumps.Lift(flight, hop)),
        start.Turn + (end.Turn - start.Turn) * flight,
        // The weight flies from the leg that pushed to the one that lands.
        (start.CarriesWeight ? 1 - flight : 0) + (end.CarriesWeight ? flight : 0), flight is > 0 and < 1);

    static FootPoint Step(LegGoal start, LegGoal end, float progress, float moved)
    {
        float distance = Vector3.Distance(start.Place, end.Place), rise = end.Height - start.Height, eased = Smooth(0, 1, moved);
        // A foot that goes up or comes down needs no extra arc, one that travels does, and one that only settles hardly leaves the floor.
        float settling = MathF.Min(1, distance / .07f + MathF.Abs(end.Turn - start.Turn) / 30);
        float arc = MathF.Abs(rise) > .02f ? MathF.Min(.05f, .1f * distance)
            : MathF.Min(HighestStep, StepHeight * settling + HeightPerMetre * distance);
        float height = start.Height + rise * (rise > 0 ? Smooth(0, .85f, moved) : Smooth(.15f, 1, moved)) + arc * 4 * moved * (1 - moved);
        float load = start.CarriesWeight && end.CarriesWeight ? 1 - Smooth(0, .25f, moved) * Smooth(0, .25f, 1 - moved)
            : LoadBetween(start, end, progress);
        return new(Raised(Vector3.Lerp(start.Place, end.Place, eased), height), start.Turn + (end.Turn - start.Turn) * eased, load,
            moved is > 0 and < 1);
    }

    /// <summary>Two feet that change their place take turns, the longer way first.</summary>
    static (float Begin, float End) StepWindow(Key from, Key to, int side, float distance, float time)
    {
        LegGoal start = from.Legs[1 - side], end = to.Legs[1 - side];
        bool otherMoves = start.Contact == LegContact.Foot && end.Contact == LegContact.Foot && start.Height + end.Height < .02f
            && from.Legs[side].Height + to.Legs[side].Height < .02f && Vector3.Distance(start.Place, end.Place) > .01f;
        float share = LongestStep / time, half = MathF.Min(.44f, share / 2);
        if (!otherMoves) return (.5f - half, .5f + half);
        share = MathF.Min(.45f, share);
        float other = Vector3.Distance(start.Place, end.Place);
        bool first = distance > other + .001f || MathF.Abs(distance - other) <= .001f && side == 0;
        return first ? (.5f - share, .5f) : (.5f, .5f + share);
    }

    static float LoadBetween(LegGoal start, LegGoal end, float u) => (start.CarriesWeight, end.CarriesWeight) switch
    {
        (true, true) => 1,
        (true, false) => 1 - Smooth(0, .3f, u),
        (false, true) => Smooth(.7f, 1, u),
        _ => 0,
    };

    static Vector3 Raised(Vector3 place, float height) => place with { Y = Figure.BallHeight + height };
}
