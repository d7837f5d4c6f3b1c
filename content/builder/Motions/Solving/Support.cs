using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>
/// The point above which the body balances; the bent leg carries the weight. It is softened in time, so that the body moves over a foot
/// before the other one leaves the floor.
/// </summary>
sealed class Support
{
    const int PerSecond = 48;
    const float Anticipation = .17f, AnkleToBall = .095f;

    readonly Motion motion;
    readonly Vector3 first, last;
    readonly float[] x, z;

    /// <param name="raw">The point at a moment, without foresight.</param>
    public Support(Motion motion, Func<float, Vector3> raw)
    {
        this.motion = motion;
        int count = Math.Max(2, (int)(motion.Length * PerSecond)), reach = (int)(PerSecond * Anticipation);
        var points = new Vector3[count];
        for (int i = 0; i < count; i++) points[i] = raw(motion.Start + motion.Length * i / (motion.Loops ? count : count - 1));
        (first, last) = (points[0], points[^1]);
        x = Soften([.. points.Select(p => p.X)], reach, motion.Loops);
        z = Soften([.. points.Select(p => p.Z)], reach, motion.Loops);
    }

    /// <param name="channels">The motion's numbers at that moment.</param>
    public static Vector3 Raw(FootPoint[] feet, float[] channels)
    {
        Vector3 sum = default;
        float total = 0, preference = channels[(int)Channel.Weight];
        for (int side = 0; side < 2; side++)
        {
            var foot = feet[side];
            // Hips and spine show on which leg he stands. The whole man may wander by a few centimetres only: cameras are near.
            float chosen = MathF.Pow(1.6f, side == 0 ? -preference : preference);
            float weight = (foot.Load + .01f) * (12 + MathF.Max(0, channels[(int)Channel.LeftKnee + side])) * chosen;
            var (sin, cos) = MathF.SinCos(foot.Turn * Degree);
            // On tiptoe the ball of the foot carries, otherwise its middle.
            float behind = AnkleToBall * (.75f - .7f * MathF.Min(1, channels[(int)Channel.LeftHeel + side] / 30));
            sum += weight * (foot.Ball - new Vector3(sin, 0, cos) * behind);
            total += weight;
        }
        return sum / total;
    }

    /// <summary>At the ends of a motion played once the body stands still, whatever comes next.</summary>
    public Vector3 AtRest(float time) => time <= motion.Start ? first : last;

    public Vector3 At(float time)
    {
        float place = motion.Loops ? Timeline.Wrap(time - motion.Start, motion.Period) / motion.Period * x.Length
            : Math.Clamp((time - motion.Start) / motion.Length, 0, 1) * (x.Length - 1);
        int i = Math.Min((int)place, x.Length - 1), next = Neighbour(i + 1, x.Length, motion.Loops);
        return Vector3.Lerp(new(x[i], 0, z[i]), new(x[next], 0, z[next]), place - i);
    }
}
