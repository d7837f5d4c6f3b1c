namespace Content.Motions;

/// <summary>The two keys around a moment, their outer neighbours, and how values are blended between them.</summary>
readonly record struct Span(int Before, int From, int To, int After, float LengthBefore, float Length, float LengthAfter, float Progress,
    bool StartsStill, bool EndsStill)
{
    /// <summary>
    /// The monotone cubic of Fritsch and Carlson: extremes ease in and out, middle keys flow, equal neighbours stay exactly constant.
    /// </summary>
    public float Cubic(float before, float from, float to, float after)
    {
        if (from == to) return from;
        float slope = (to - from) / Length, u = Progress, u2 = u * u, u3 = u2 * u;
        float start = StartsStill ? 0 : Slope((from - before) / LengthBefore, slope, LengthBefore, Length) * Length;
        float end = EndsStill ? 0 : Slope(slope, (after - to) / LengthAfter, Length, LengthAfter) * Length;
        return from * (2 * u3 - 3 * u2 + 1) + start * (u3 - 2 * u2 + u) + to * (3 * u2 - 2 * u3) + end * (u3 - u2);
    }

    static float Slope(float left, float right, float leftLength, float rightLength)
    {
        if (left * right <= 1e-12f) return 0;
        float a = 2 * rightLength + leftLength, b = rightLength + 2 * leftLength;
        return (a + b) / (a / left + b / right);
    }
}

/// <summary>Finds the keys around any moment of a motion.</summary>
sealed class Timeline
{
    readonly int[] keys;
    readonly float[] times;
    readonly bool loops;
    readonly float period;

    /// <param name="uses">Keys that are left out do not exist for this part of the body.</param>
    public Timeline(Motion motion, Func<Key, bool>? uses = null)
    {
        keys = [.. Enumerable.Range(0, motion.Keys.Count).Where(i => uses?.Invoke(motion.Keys[i]) ?? true)];
        times = [.. keys.Select(i => motion.Keys[i].Time)];
        (loops, period) = (motion.Loops, motion.Period);
    }

    public Span At(float time)
    {
        int count = keys.Length;
        if (count == 1) return new(keys[0], keys[0], keys[0], keys[0], 1, 1, 1, 0, true, true);
        time = loops ? times[0] + Wrap(time - times[0], period) : Math.Clamp(time, times[0], times[^1]);
        int from = loops ? count - 1 : count - 2;
        while (from > 0 && times[from] > time) from--;
        float length = Moment(from + 1) - times[from];
        bool first = !loops && from == 0, last = !loops && from == count - 2;
        return new(Key(first ? from : from - 1), keys[from], Key(from + 1), Key(last ? from + 1 : from + 2),
            first ? 1 : times[from] - Moment(from - 1), length, last ? 1 : Moment(from + 2) - Moment(from + 1),
            (time - times[from]) / length, first, last);
    }

    int Key(int i) => keys[(i + keys.Length) % keys.Length];

    float Moment(int i) => i < 0 ? times[i + times.Length] - period : i >= times.Length ? times[i - times.Length] + period : times[i];

    public static float Wrap(float time, float period) => time - period * MathF.Floor(time / period);
}
