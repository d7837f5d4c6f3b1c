using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>The way of the hips through a motion: for each of the six unknowns one value per sample.</summary>
sealed class HipPath
{
    const float JoinTime = .5f;
    const int DipRounds = 3, DipReach = 8;
    /// <summary>A little more than needed, so that no foot moves by even a millimetre.</summary>
    const float DipMargin = .0015f;

    readonly Motion motion;
    readonly float[][] values;

    public int Count { get; }

    /// <param name="reach">Over how many neighbours the path is softened.</param>
    public HipPath(Motion motion, float[][] samples, int reach)
    {
        (this.motion, Count) = (motion, samples.Length);
        values = [.. Enumerable.Range(0, 6).Select(c => Soften([.. samples.Select(s => s[c])], reach, motion.Loops))];
    }

    public float TimeOf(int sample) => TimeOf(motion, sample, Count);

    public static float TimeOf(Motion motion, int sample, int count) =>
        motion.Start + motion.Length * sample / (motion.Loops ? count : count - 1);

    public float[] At(float time)
    {
        float place = motion.Loops ? Timeline.Wrap(time - motion.Start, motion.Period) / motion.Period * Count
            : Math.Clamp((time - motion.Start) / motion.Length, 0, 1) * (Count - 1);
        int i = Math.Min((int)place, Count - 1), next = Neighbour(i + 1, Count, motion.Loops);
        float share = place - i;
        return [.. values.Select(v => v[i] + (v[next] - v[i]) * share)];
    }

    /// <summary>Moves one end of the path to given hips; the change fades quickly.</summary>
    /// <param name="step">1 from the beginning, -1 from the end.</param>
    public void Meet(float[] target, int step)
    {
        int end = step > 0 ? 0 : Count - 1, reach = Math.Min((int)(Count / motion.Length * JoinTime), Count);
        for (int c = 0; c < 6; c++)
        {
            float difference = target[c] - values[c][end];
            for (int i = 0; i < reach; i++) values[c][end + i * step] += difference * (1 - Smooth(0, 1, (float)i / reach));
        }
    }

    /// <summary>
    /// Where a leg would be too short for its planted foot, the hips dip. The dips are wider than needed and rounded, so that the knees give
    /// way before the step instead of snapping.
    /// </summary>
    /// <param name="missing">By how much the hips are too high at a moment.</param>
    public void Dip(Func<float, float> missing)
    {
        for (int round = 0; round < DipRounds; round++)
        {
            float[] needed = [.. Enumerable.Range(0, Count).Select(i => missing(TimeOf(i)))];
            if (needed.Max() < .0005f) return;
            float[] wide = [.. Enumerable.Range(0, Count).Select(i =>
                Enumerable.Range(i - DipReach, 2 * DipReach + 1).Max(k => needed[Neighbour(k, Count, motion.Loops)]))];
            float[] dips = Soften(wide, DipReach, motion.Loops);
            for (int i = 0; i < Count; i++) values[1][i] -= dips[i];
        }
    }

    /// <summary>By how much the hips are too high for the feet that carry them.</summary>
    public static float Missing(Body body, FootPoint[] feet)
    {
        float longest = (Figure.Thigh + Figure.Shin) * (Figure.StraightestLeg - DipMargin), most = 0;
        for (int side = 0; side < 2; side++)
        {
            if (feet[side].Load < .3f) continue;
            var hip = body.Hip[side];
            var ankle = feet[side].Ball + body.Ankle[side] - body.Ball[side];
            float aside = new Vector2(hip.X - ankle.X, hip.Z - ankle.Z).Length();
            if (aside < longest * .95f) most = MathF.Max(most, hip.Y - ankle.Y - MathF.Sqrt(longest * longest - aside * aside));
        }
        return most;
    }
}
