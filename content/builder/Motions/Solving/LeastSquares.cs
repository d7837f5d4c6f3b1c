namespace Content.Motions;

/// <summary>Damped Gauss-Newton with numeric slopes, for the six unknowns of the hips.</summary>
/// <param name="measure">Writes the errors at a point; always the same number of them.</param>
sealed class LeastSquares(Action<float[], List<float>> measure)
{
    const int Unknowns = 6, Rounds = 25, Attempts = 5;
    const float Step = 1e-3f, LargestMove = .4f;

    List<float> current = [], trial = [];
    readonly float[][] slopes = [[], [], [], [], [], []];
    readonly double[] move = new double[Unknowns];

    public float Error { get; private set; }

    public float[] Solve(float[] start)
    {
        float[] x = [.. start], next = new float[Unknowns];
        measure(x, current);
        Error = Sum(current);
        float damping = 1e-3f;
        for (int round = 0; round < Rounds; round++)
        {
            FindSlopes(x);
            float gain = 0;
            for (int attempt = 0; attempt < Attempts && gain == 0; attempt++)
            {
                Improve(damping);
                for (int i = 0; i < Unknowns; i++) next[i] = x[i] + (float)Math.Clamp(move[i], -LargestMove, LargestMove);
                measure(next, trial);
                float error = Sum(trial);
                if (error < Error)
                {
                    (gain, Error) = (Error - error, error);
                    (x, next) = (next, x);
                    (current, trial) = (trial, current);
                    damping = MathF.Max(1e-6f, damping * .2f);
                }
                else damping *= 8;
            }
            if (gain < 1e-6f) break;
        }
        return x;
    }

    void FindSlopes(float[] x)
    {
        int count = current.Count;
        for (int c = 0; c < Unknowns; c++)
        {
            if (slopes[c].Length < count) slopes[c] = new float[count];
            float original = x[c];
            x[c] += Step;
            measure(x, trial);
            x[c] = original;
            for (int i = 0; i < count; i++) slopes[c][i] = (trial[i] - current[i]) / Step;
        }
    }

    static float Sum(List<float> values)
    {
        float sum = 0;
        foreach (float v in values) sum += v * v;
        return sum;
    }

    /// <summary>The move that a straight model of the errors asks for.</summary>
    void Improve(float damping)
    {
        const int N = Unknowns, Row = N + 1;
        int count = current.Count;
        Span<double> m = stackalloc double[N * Row];
        m.Clear();
        for (int a = 0; a < N; a++)
        {
            for (int b = 0; b <= a; b++)
            {
                double sum = 0;
                for (int i = 0; i < count; i++) sum += slopes[a][i] * slopes[b][i];
                m[a * Row + b] = m[b * Row + a] = sum;
            }
            m[a * Row + a] += damping * (1 + m[a * Row + a]);
            for (int i = 0; i < count; i++) m[a * Row + N] -= slopes[a][i] * current[i];
        }
        // The matrix is symmetric and positive, so no pivoting is needed.
        for (int i = 0; i < N; i++)
            for (int j = i + 1; j < N; j++)
            {
                double factor = m[j * Row + i] / m[i * Row + i];
                for (int k = i; k <= N; k++) m[j * Row + k] -= factor * m[i * Row + k];
            }
        for (int i = N - 1; i >= 0; i--)
        {
            double sum = m[i * Row + N];
            for (int k = i + 1; k < N; k++) sum -= m[i * Row + k] * move[k];
            move[i] = sum / m[i * Row + i];
        }
    }
}
