using Engine;
using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>A thing that moves along with an exercise.</summary>
/// <param name="Name">Unique among all things, also where two look alike.</param>
/// <param name="Mesh">What it looks like.</param>
/// <param name="Hand">0 for the left hand, 1 for the right one, null for a thing on the floor.</param>
sealed record Thing(string Name, string Mesh, int? Hand);

/// <summary>
/// Clips of the things that exercises need. Each thing is an object of its own, whose node "GodNull" a clip moves in the instructor's space.
/// </summary>
static class Props
{
    const string Node = "GodNull";
    const int PerSecond = 30;
    /// <summary>The mat unrolls from its end at the feet, in seconds.</summary>
    const float HalfMat = .92f, Unrolling = .5f, Rolled = .02f;

    /// <summary>By the word in a motion's title.</summary>
    static readonly Dictionary<string, Thing[]> All = new()
    {
        ["mat"] = [new("mat", "mat", null)],
        ["bottles"] = [new("bottle_left", "bottle", 0), new("bottle_right", "bottle", 1)],
    };

    public static IEnumerable<string> Names => All.Keys;

    public static IEnumerable<Thing> Things => All.Values.SelectMany(things => things);

    public static Thing[] Of(Motion motion) => All.GetValueOrDefault(motion.Prop, []);

    /// <summary>Away with a thing that nobody uses now.</summary>
    public static AnimationClip Hidden => new() { Name = "hidden", Length = 1, Values = [Visible(false)] };

    public static AnimationClip Make(Thing thing, Part part, SkeletonPose[] poses)
    {
        var motion = part.Motion;
        var track = thing.Hand is { } side ? Held(side, motion.Length, poses) : Mat(part.Kind, motion.Length);
        return new() { Name = $"{thing.Name} {part.Name}", Length = motion.Length - motion.Rest, Loop = motion.Loops, Poses = [track], Values = [Visible(true)] };
    }

    static ValueTrack Visible(bool visible) => new(Node, "active", new(new CurveKey(0, visible ? 1 : 0)));

    static PoseTrack Mat(PartKind kind, float length)
    {
        // He rests on it at the end.
        if (kind != PartKind.Start) return new(Node, 0) { Positions = [default], Rotations = [Quaternion.Identity], Scales = [Vector3.One] };
        int count = (int)MathF.Round(length * PerSecond);
        float[] open = [.. Enumerable.Range(0, count + 1).Select(i =>
            MathF.Max(Rolled, Smooth(0, Unrolling, i * length / count)))];
        return new(Node, count / length)
        {
            Positions = [.. open.Select(o => new Vector3(0, 0, HalfMat * (o - 1)))], Rotations = [Quaternion.Identity],
            Scales = [.. open.Select(o => new Vector3(1, 1, o))],
        };
    }

    /// <summary>In the middle of the grip, upright towards the thumb.</summary>
    static PoseTrack Held(int side, float length, SkeletonPose[] poses)
    {
        int hand = Skeleton.IndexOf(Figure.Sides[side] + "Hand");
        var track = new PoseTrack(Node, (poses.Length - 1) / length)
        {
            Positions = new Vector3[poses.Length], Rotations = new Quaternion[poses.Length], Scales = [Vector3.One],
        };
        for (int i = 0; i < poses.Length; i++)
        {
            var (joints, turns) = poses[i].World();
            Vector3 along = Vector3.Transform(Figure.Arm[side], turns[hand]), palm = Vector3.Transform(Figure.Palm[side], turns[hand]);
            track.Positions[i] = joints[hand] + along * .078f + palm * .03f;
            track.Rotations[i] = Turn.Look(palm, Vector3.Cross(along, palm) * -Words.Sign(side));
            if (i > 0 && Quaternion.Dot(track.Rotations[i - 1], track.Rotations[i]) < 0) track.Rotations[i] = -track.Rotations[i];
        }
        return track;
    }
}
