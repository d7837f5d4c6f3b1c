namespace Content.Motions;

/// <summary>
/// Turns keys into bodies. The author says bends and contacts; the solver finds the hips at the keys, then in between, softens their path and
/// places the limbs on it.
/// </summary>
sealed class Solver
{
    const int PerSecond = 64, SoftReach = 7, SharpReach = 3;
    static readonly float[] StartHeights = [.92f, .60f, .35f, .15f];

    readonly Motion motion;
    readonly Score score;
    readonly Legs legs;
    readonly Arms arms;
    readonly HipPath path;

    /// <summary>The largest remaining error and when it happens: finds contradictory text.</summary>
    public (float Value, float Time) WorstError { get; private set; }

    /// <param name="before">A motion whose first hips this one begins with.</param>
    /// <param name="after">A motion whose first hips this one ends with.</param>
    public Solver(Motion motion, Solver? before = null, Solver? after = null)
    {
        this.motion = motion;
        score = new(motion);
        legs = new(motion, score);
        arms = new(motion, score);
        float[][] atKeys = [.. motion.Keys.Select(k => SolveKey(k.Time))];
        // Jumps need their sharp turn at landing, everything else becomes softer. Contacts stay exact: limbs come later.
        path = new(motion, SolveBetween(atKeys), score.Jumps.Any ? SharpReach : SoftReach);
        MeetNeighbours();
        path.Dip(time =>
        {
            var moment = score.At(time);
            return HipPath.Missing(Pose(moment, path.At(time), final: false), moment.Feet);
        });
        MeetNeighbours();

        void MeetNeighbours()
        {
            if (motion.Loops) return;
            path.Meet(before?.path.At(before.motion.Start) ?? atKeys[0], 1);
            path.Meet(after?.path.At(after.motion.Start) ?? atKeys[^1], -1);
        }
    }

    public Timeline Timeline => score.Timeline;

    public FootPoint Foot(int side, float time) => score.Foot(side, time);

    public Body At(float time) => Pose(score.At(time), path.At(time), final: true);

    Body Pose(Moment moment, float[] root, bool final)
    {
        var body = new Body();
        Place(body, moment, root, final);
        return body;
    }

    void Place(Body body, Moment moment, float[] root, bool final)
    {
        Trunk.Place(body, moment, root);
        legs.Place(body, moment);
        arms.Place(body, moment, final);
    }

    float[] Solve(Moment moment, float[] start, float[]? guide, out float error)
    {
        var body = new Body();
        var solver = new LeastSquares((root, errors) =>
        {
            Place(body, moment, root, final: false);
            HipRules.Measure(moment, body, root, guide, errors);
        });
        float[] result = solver.Solve(start);
        error = solver.Error;
        return result;
    }

    /// <summary>Several starts: from a single one the solver may find the mirrored solution under the floor.</summary>
    float[] SolveKey(float time)
    {
        var moment = score.At(time, !motion.Loops && (time <= motion.Start || time >= motion.Keys[^1].Time));
        float best = float.MaxValue;
        float[] result = [];
        foreach (float height in StartHeights)
        {
            float[] root = Solve(moment, [0, height, 0, 0, 0, 0], null, out float error);
            if (error < best - 1e-5f) (best, result) = (error, root);
        }
        return result;
    }

    float[][] SolveBetween(float[][] atKeys)
    {
        int count = Math.Max(2, (int)(motion.Length * PerSecond));
        var result = new float[count][];
        for (int i = 0; i < count; i++)
        {
            var moment = score.At(HipPath.TimeOf(motion, i, count));
            var span = score.Timeline.At(moment.Time);
            var guide = new float[6];
            for (int c = 0; c < 6; c++)
                guide[c] = span.Cubic(atKeys[span.Before][c], atKeys[span.From][c], atKeys[span.To][c], atKeys[span.After][c]);
            result[i] = Solve(moment, guide, guide, out float error);
            if (i > 0 && error > 2e-3f)
            {
                float[] other = Solve(moment, result[i - 1], guide, out float otherError);
                if (otherError < error - 1e-4f) (result[i], error) = (other, otherError);
            }
            if (error > WorstError.Value) WorstError = (error, moment.Time);
        }
        return result;
    }
}
