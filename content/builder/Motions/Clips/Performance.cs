using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>A solved motion whose ends meet its neighbours: ask it for the pose at a moment.</summary>
sealed class Performance
{
    const float JoinTime = .5f;
    /// <summary>Hips and legs meet already, and their feet must not slide.</summary>
    static readonly bool[] AboveHips = [.. Skeleton.Bones.Select(b => b.Path.Contains("/Spine"))];

    /// <summary>What is missing to the neighbours' poses at both ends.</summary>
    readonly Quaternion[]? first, last;

    public Motion Motion { get; }
    public Solver Solver { get; }

    /// <param name="before">A motion with whose first pose this one begins.</param>
    /// <param name="after">A motion with whose first pose this one ends.</param>
    public Performance(Motion motion, Performance? before = null, Performance? after = null)
    {
        Motion = motion;
        Solver = new(motion, before?.Solver, after?.Solver);
        (first, last) = (Missing(before, motion.Start), Missing(after, motion.Start + motion.Length));
    }

    public SkeletonPose At(float time)
    {
        var pose = Raw(time);
        float since = time - Motion.Start, left = Motion.Length - since;
        if (first != null && since < JoinTime) Correct(pose, first, 1 - Smooth(0, JoinTime, since));
        if (last != null && left < JoinTime) Correct(pose, last, 1 - Smooth(0, JoinTime, left));
        return pose;
    }

    Quaternion[]? Missing(Performance? neighbour, float time) => neighbour == null ? null
        : [.. Raw(time).Turns.Zip(neighbour.At(neighbour.Motion.Start).Turns, (own, other) => Quaternion.Conjugate(own) * other)];

    SkeletonPose Raw(float time)
    {
        var span = Solver.Timeline.At(time);
        Key from = Motion.Keys[span.From], to = Motion.Keys[span.To];
        return SkeletonPose.From(Solver.At(time), Fingers(0), Fingers(1));

        Grip Fingers(int side) => Grip.Lerp(Grip.For(from, side), Grip.For(to, side), Smooth(.1f, .9f, span.Progress));
    }

    static void Correct(SkeletonPose pose, Quaternion[] missing, float share)
    {
        for (int i = 0; i < missing.Length; i++)
            if (AboveHips[i]) pose.Turns[i] *= Quaternion.Slerp(Quaternion.Identity, missing[i], share);
    }
}
