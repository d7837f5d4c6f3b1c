using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>Writes a performance as a clip: every bone and every part of the face, each with just as many samples as it needs.</summary>
static class ClipMaker
{
    public const int PerSecond = 60;
    /// <summary>Sample counts are divided by numbers that leave even steps.</summary>
    const int Steps = 24;
    /// <summary>A place may be off by so many metres.</summary>
    const float PlaceError = .0005f;

    /// <summary>Poses at even times, close together, from the beginning to the end.</summary>
    public static SkeletonPose[] Sample(Performance performance)
    {
        var motion = performance.Motion;
        int count = Math.Max(1, (int)MathF.Round(motion.Length * PerSecond / Steps)) * Steps;
        var poses = new SkeletonPose[count + 1];
        Parallel.For(0, motion.Loops ? count : count + 1, i => poses[i] = performance.At(motion.Start + motion.Length * i / count));
        if (motion.Loops) poses[count] = poses[0];
        return [.. poses.Select((_, i) => SkeletonPose.Calm(Near(i)))];

        // The ends of a motion that is played once stay as they are: they fit its neighbours.
        SkeletonPose[] Near(int index)
        {
            const int inertia = SkeletonPose.Inertia;
            int reach = motion.Loops ? inertia : Math.Min(inertia, Math.Min(index, count - index));
            return [.. Enumerable.Range(index - reach, 2 * reach + 1).Select(i => poses[motion.Loops ? (i + count) % count : i])];
        }
    }

    public static AnimationClip Make(Part part, SkeletonPose[] poses)
    {
        var motion = part.Motion;
        float length = motion.Length;
        var tracks = new List<PoseTrack>();
        for (int bone = 0; bone < Skeleton.Bones.Count; bone++)
        {
            if (Skeleton.Halves.Any(half => half.Helper == bone) || Skeleton.Muscles.Contains(bone)) continue;
            var (name, path) = (Skeleton.Bones[bone].Name, Skeleton.Bones[bone].Path);
            var turns = Thin(Continuous([.. poses.Select(p => p.Turns[bone])]), TurnError(name), Angle, Between);
            var track = new PoseTrack(path, (turns.Length - 1) / length) { Rotations = turns };
            tracks.Add(track);
            if (name != "Hips") continue;
            var places = Thin([.. poses.Select(p => p.Hips)], PlaceError, Vector3.Distance, Vector3.Lerp);
            tracks.Add(new(path, (places.Length - 1) / length) { Positions = places });
        }
        return new()
        {
            Name = part.Name, Length = length - motion.Rest, Loop = motion.Loops, Poses = [.. tracks, .. HeldHair.Poses(motion, poses)],
            Values = [.. Faces.Values(part), .. HeldHair.Values(motion)],
        };
    }

    /// <summary>Degrees. What stands on the floor hangs on hips and legs.</summary>
    static float TurnError(string bone) => bone switch
    {
        "Hips" => .05f,
        _ when bone.EndsWith("ToeBase") => .5f,
        _ when bone.EndsWith("Leg") => .08f,
        _ when bone.EndsWith("Foot") => .1f,
        _ when bone.Contains("Hand") && !bone.EndsWith("Hand") => 1,
        _ => .1f,
    };

    static Quaternion[] Continuous(Quaternion[] turns)
    {
        for (int i = 1; i < turns.Length; i++) if (Quaternion.Dot(turns[i - 1], turns[i]) < 0) turns[i] = -turns[i];
        return turns;
    }

    static Quaternion Between(Quaternion a, Quaternion b, float share) => Quaternion.Lerp(a, b, share);

    /// <summary>The fewest samples from which straight lines come near enough to all of them.</summary>
    static T[] Thin<T>(T[] samples, float error, Func<T, T, float> difference, Func<T, T, float, T> between)
    {
        if (samples.All(s => difference(samples[0], s) <= error)) return [samples[0]];
        int count = samples.Length - 1;
        for (int step = count; step > 1; step--)
            if (count % step == 0 && IsEnough(step)) return [.. Enumerable.Range(0, count / step + 1).Select(i => samples[i * step])];
        return samples;

        bool IsEnough(int step)
        {
            for (int i = 0; i < count; i++)
            {
                int start = i - i % step;
                if (difference(samples[i], between(samples[start], samples[start + step], (float)(i - start) / step)) > error) return false;
            }
            return true;
        }
    }
}
