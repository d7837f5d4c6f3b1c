using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>A thing that moves along with an exercise or a gesture.</summary>
/// <param name="Name">Unique among all things, also where two look alike.</param>
/// <param name="Mesh">What it looks like.</param>
/// <param name="Holder">The hands that carry it; none for a thing on the floor.</param>
sealed record Thing(string Name, string Mesh, Holder Holder);

enum Holder { None, Left, Right, Both }

/// <summary>
/// Clips of the things that motions need. Each thing is an object of its own, whose node "GodNull" a clip moves in the instructor's space.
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
        ["mat"] = [new("mat", "mat", Holder.None)],
        ["bottles"] = [new("bottle_left", "bottle", Holder.Left), new("bottle_right", "bottle", Holder.Right)],
        ["cup"] = [new("cup", "cup", Holder.Both)],
        ["wool"] = [new("wool", "needles", Holder.Both)],
    };

    public static IEnumerable<string> Names => All.Keys;

    public static IEnumerable<Thing> Things => All.Values.SelectMany(things => things);

    public static Thing[] Of(Motion motion) => All.GetValueOrDefault(motion.Prop, []);

    /// <summary>Away with a thing that isn't used now.</summary>
    public static AnimationClip Hidden => new() { Name = "hidden", Length = 1, Values = [new(Node, "active", Curve.Constant(0, 1, 0))] };

    public static AnimationClip Make(Thing thing, Part part, SkeletonPose[] poses)
    {
        var motion = part.Motion;
        var track = thing.Holder == Holder.None ? Mat(part.Kind, motion.Length) : Held(thing.Holder, motion.Length, poses);
        return new()
        {
            Name = $"{thing.Name} {part.Name}", Length = motion.Length - motion.Rest, Loop = motion.Loops, Poses = [track],
            Values = [Visible(FirstHeld(thing.Holder, motion.Length, poses))],
        };
    }

    static ValueTrack Visible(float from) => new(Node, "active", from == 0 ? Curve.Constant(0, 1, 1) : Curve.Linear(from - .02f, 0, from, 1));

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

    static PoseTrack Held(Holder holder, float length, SkeletonPose[] poses)
    {
        var track = new PoseTrack(Node, (poses.Length - 1) / length)
        {
            Positions = new Vector3[poses.Length], Rotations = new Quaternion[poses.Length], Scales = [Vector3.One],
        };
        for (int i = 0; i < poses.Length; i++)
        {
            var (joints, turns) = poses[i].World();
            (track.Positions[i], track.Rotations[i]) = holder switch
            {
                Holder.Left => InGrip(0, joints, turns),
                Holder.Right => InGrip(1, joints, turns),
                _ => BetweenGrips(joints, turns),
            };
            if (i > 0 && Quaternion.Dot(track.Rotations[i - 1], track.Rotations[i]) < 0) track.Rotations[i] = -track.Rotations[i];
        }
        return track;
    }

    static (Vector3 Place, Quaternion Turn) InGrip(int side, Vector3[] joints, Quaternion[] turns)
    {
        int hand = Skeleton.IndexOf(Figure.Sides[side] + "Hand");
        var (place, turn) = Grip(side);
        return (joints[hand] + Vector3.Transform(place, turns[hand]), turns[hand] * turn);
    }

    /// <summary>In the middle of a hand's grip, upright towards the thumb; as the hand sees it.</summary>
    public static (Vector3 Place, Quaternion Turn) Grip(int side)
    {
        Vector3 along = Figure.Arm[side], palm = Figure.Palm[side];
        return (along * .078f + palm * .03f, Turn.Look(palm, Vector3.Cross(along, palm) * -Words.Sign(side)));
    }

    /// <summary>Each hand has a side of it.</summary>
    static (Vector3 Place, Quaternion Turn) BetweenGrips(Vector3[] joints, Quaternion[] turns)
    {
        var (left, leftTurn) = InGrip(0, joints, turns);
        var (right, rightTurn) = InGrip(1, joints, turns);
        var up = Unit(Vector3.Transform(Vector3.UnitY, leftTurn) + Vector3.Transform(Vector3.UnitY, rightTurn));
        return ((left + right) / 2, Turn.Look(Vector3.Cross(right - left, up), up));
    }

    /// <summary>What both hands hold is there as soon as they have met for good, and he has come out of whatever he did before.</summary>
    static float FirstHeld(Holder holder, float length, SkeletonPose[] poses)
    {
        const float Near = .2f, WayIn = 1;
        if (holder != Holder.Both) return 0;
        int last = Array.FindLastIndex(poses, pose =>
        {
            var (joints, turns) = pose.World();
            return Vector3.Distance(InGrip(0, joints, turns).Place, InGrip(1, joints, turns).Place) > Near;
        });
        return last < 0 ? 0 : MathF.Max(WayIn, (last + 1) * length / (poses.Length - 1));
    }
}
