namespace Content.Cast;

/// <summary>A smooth function through given pairs of x and y that never overshoots; constant beyond its ends.</summary>
sealed class CastCurve
{
    readonly float[] xs, ys, slopes;

    public CastCurve(params float[] pairs)
    {
        int count = pairs.Length / 2;
        (xs, ys, slopes) = (new float[count], new float[count], new float[count]);
        for (int i = 0; i < count; i++) (xs[i], ys[i]) = (pairs[2 * i], pairs[2 * i + 1]);
        for (int i = 0; i < count; i++)
        {
            float before = Rise(Math.Max(i - 1, 0)), after = Rise(Math.Min(i, count - 2));
            slopes[i] = before * after <= 0 ? 0 : before * after / (before + after) + .25f * (before + after);
        }
    }

    float Rise(int i) => (ys[i + 1] - ys[i]) / (xs[i + 1] - xs[i]);

    public float this[float x]
    {
        get
        {
            if (x <= xs[0]) return ys[0];
            if (x >= xs[^1]) return ys[^1];
            int i = 0;
            while (x > xs[i + 1]) i++;
            float width = xs[i + 1] - xs[i], t = (x - xs[i]) / width, t2 = t * t, t3 = t2 * t;
            return (2 * t3 - 3 * t2 + 1) * ys[i] + (t3 - 2 * t2 + t) * width * slopes[i]
                + (3 * t2 - 2 * t3) * ys[i + 1] + (t3 - t2) * width * slopes[i + 1];
        }
    }

    public CastCurve Plus(Func<float, float> extra) => new([.. xs.SelectMany((x, i) => (float[])[x, ys[i] + extra(x)])]);
}
