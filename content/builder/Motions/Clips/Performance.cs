using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>A solved motion whose ends meet its neighbours: ask it for the pose at a moment.</summary>
sealed class Performance
{
    const float JoinTime = .5f;

    /// <summary>What is missing to the neighbours' poses at both ends.</summary>
    readonly SkeletonPose? first, last;
    readonly Lazy<SkeletonPose> beginning;

    /// <summary>As its neighbours see it.</summary>
    public SkeletonPose Beginning => beginning.Value;

    public Motion Motion { get; }
    public Solver Solver { get; }

    /// <param name="before">A motion with whose first pose this one begins.</param>
    /// <param name="after">A motion with whose first pose this one ends.</param>
    public Performance(Motion motion, Performance? before = null, Performance? after = null)
    {
        Motion = motion;
        Solver = new(motion, before?.Solver, after?.Solver);
        (first, last) = (Missing(before, motion.Start), Missing(after, motion.Start + motion.Length));
        beginning = new(() => SkeletonPose.Calm([.. Enumerable.Range(-SkeletonPose.Inertia, 2 * SkeletonPose.Inertia + 1)
            .Select(i => Raw(motion.Start + (motion.Loops ? (float)i / ClipMaker.PerSecond : 0)))]));
    }

    public SkeletonPose At(float time)
    {
        var pose = Raw(time);
        float since = time - Motion.Start, left = Motion.Length - since;
        if (first != null && since < JoinTime) pose = pose.Add(first, 1 - Smooth(0, JoinTime, since));
        if (last != null && left < JoinTime) pose = pose.Add(last, 1 - Smooth(0, JoinTime, left));
        return pose;
    }

    SkeletonPose? Missing(Performance? neighbour, float time) => neighbour == null ? null : Raw(time).To(neighbour.Beginning);

    SkeletonPose Raw(float time)
    {
        var span = Solver.Timeline.At(time);
        Key from = Motion.Keys[span.From], to = Motion.Keys[span.To];
        return SkeletonPose.From(Solver.At(time), Fingers(0), Fingers(1));

        Grip Fingers(int side) => Grip.Lerp(Grip.For(from, side), Grip.For(to, side), Smooth(.1f, .9f, span.Progress));
    }
}
