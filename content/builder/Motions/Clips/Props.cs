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
    /// <summary>Metres between two hands that still carry nothing together, and that do.</summary>
    const float Apart = .3f, Together = .14f;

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

    /// <summary>Each hand has a side of it. Before they meet, the right one brings it along upright.</summary>
    static (Vector3 Place, Quaternion Turn) BetweenGrips(Vector3[] joints, Quaternion[] turns)
    {
        var (left, leftTurn) = InGrip(0, joints, turns);
        var (right, rightTurn) = InGrip(1, joints, turns);
        float met = Smooth(Apart, Together, Vector3.Distance(left, right));
        var up = Vector3.Transform(Vector3.UnitY, leftTurn) + Vector3.Transform(Vector3.UnitY, rightTurn);
        up = Unit(Vector3.Lerp(Vector3.UnitY, Unit(up), met));
        var across = Vector3.Lerp(-Vector3.UnitX, Unit(right - left), met);
        return (Vector3.Lerp(right, (left + right) / 2, met), Turn.Look(Vector3.Cross(across, up), up));
    }

    /// <summary>
    /// What both hands hold comes from behind his back, where nobody sees it appear. If no hand has been there, it is there as soon as they have met for
    /// good, and he has come out of whatever he did before.
    /// </summary>
    static float FirstHeld(Holder holder, float length, SkeletonPose[] poses)
    {
        const float Near = .2f, Behind = -.1f, WayIn = 1;
        if (holder != Holder.Both) return 0;
        var hands = poses.Select(pose =>
        {
            var (joints, turns) = pose.World();
            return (Left: InGrip(0, joints, turns).Place, Right: InGrip(1, joints, turns).Place);
        }).ToArray();
        int last = Array.FindLastIndex(hands, hand => Vector3.Distance(hand.Left, hand.Right) > Near);
        if (last < 0) return 0;
        int farthest = Enumerable.Range(0, last + 1).MinBy(i => hands[i].Right.Z);
        float perSecond = (poses.Length - 1) / length;
        return hands[farthest].Right.Z < Behind ? farthest / perSecond : MathF.Max(WayIn, (last + 1) / perSecond);
    }
}
