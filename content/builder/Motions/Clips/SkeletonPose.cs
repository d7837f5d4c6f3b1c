/*
 * Holds a whole figure as parent-relative turns, and converts it from and to turns in the figure's
 * space. From builds a pose out of a solved body and two grips; World walks back down the skeleton
 * to find where the joints are. Calm, To and Add let Performance smooth a motion's beginning and
 * fade the gap to a neighbouring motion in or out. Each array of turns is indexed like
 * Skeleton.Bones.
 */
using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>The place of the hips and the turn of every bone in its parent, in the skeleton's order.</summary>
sealed record SkeletonPose(Vector3 Hips, Quaternion[] Turns)
{
    static readonly int HipsIndex = Skeleton.IndexOf("Hips");

    /// <summary>So many pictures before and after a moment have a part in its pose.</summary>
    public const int Inertia = 3;

    /// <summary>Flesh needs a moment to start and to stop: the pose in the middle is a little of its neighbours'.</summary>
    public static SkeletonPose Calm(SkeletonPose[] near)
    {
        // The count must be odd for the shares to add up to 1: seven poses weigh 1, 2, 3, 4, 3, 2
        // and 1 sixteenths.
        int reach = near.Length / 2;
        if (reach == 0) return near[0];
        var middle = near[reach].Turns;
        var hips = Vector3.Zero;
        var turns = new Quaternion[middle.Length];
        for (int i = 0; i < near.Length; i++)
        {
            float share = (reach + 1 - MathF.Abs(i - reach)) / ((reach + 1) * (reach + 1));
            hips += near[i].Hips * share;
            // A quaternion and its negative are the same turn, so each is brought to the middle
            // one's sign first; otherwise equal turns could cancel out in the sum.
            for (int b = 0; b < turns.Length; b++) turns[b] += near[i].Turns[b] * (Quaternion.Dot(near[i].Turns[b], middle[b]) < 0 ? -share : share);
        }
        return new(hips, [.. turns.Select(Quaternion.Normalize)]);
    }

    /// <summary>What has to be added to this pose to make another one.</summary>
    public SkeletonPose To(SkeletonPose other) =>
        new(other.Hips - Hips, [.. Turns.Zip(other.Turns, (own, next) => Quaternion.Conjugate(own) * next)]);

    /// <summary>
    /// The difference goes on the right because To measures it from the bone's own turn: a share of
    /// 1 gives exactly the other pose, 0 leaves this one.
    /// </summary>
    public SkeletonPose Add(SkeletonPose difference, float share) => new(Hips + difference.Hips * share,
        [.. Turns.Zip(difference.Turns, (own, way) => own * Quaternion.Slerp(Quaternion.Identity, way, share))]);

    /// <summary>Joints and turns in the figure's space.</summary>
    public (Vector3[] Joints, Quaternion[] Turns) World()
    {
        var joints = new Vector3[Turns.Length];
        var turns = new Quaternion[Turns.Length];
        // One pass is enough only because a parent stands before its children in Skeleton.Bones.
        for (int i = 0; i < Turns.Length; i++)
        {
            var bone = Skeleton.Bones[i];
            // A bone without a parent stays at the origin; the place of the figure comes in at the
            // hips.
            if (bone.Parent < 0)
            {
                turns[i] = Turns[i];
                continue;
            }
            turns[i] = turns[bone.Parent] * Turns[i];
            var offset = bone.Position - Skeleton.Bones[bone.Parent].Position;
            joints[i] = i == HipsIndex ? Hips : joints[bone.Parent] + Vector3.Transform(offset, turns[bone.Parent]);
        }
        // Helpers wait until the loop is done, as they lie halfway between two finished turns.
        // This replaces the helper's own turn but not its place.
        foreach (var (helper, joint) in Skeleton.Halves)
            turns[helper] = Quaternion.Slerp(turns[Skeleton.Bones[joint].Parent], turns[joint], .5f);
        return (joints, turns);
    }

    public static SkeletonPose From(Body body, Grip left, Grip right)
    {
        // Bones that stay null here get no turn against their parent.
        var world = new Quaternion?[Skeleton.Bones.Count];
        Set("Hips", body.HipsTurn);
        for (int i = 0; i < 4; i++) Set(i == 0 ? "Spine" : $"Spine{i}", body.SpineTurn[i]);
        Set("Neck", body.NeckTurn);
        Set("Head", body.HeadTurn);
        for (int side = 0; side < 2; side++)
        {
            SetArm(side);
            SetLeg(side);
        }
        var turns = new Quaternion[world.Length];
        Array.Fill(turns, Quaternion.Identity);
        // Takes the parent's turn out of each bone's. A parent that wasn't set counts as unturned,
        // and a bone that is set must have a parent.
        for (int i = 0; i < world.Length; i++)
            if (world[i] is { } turn)
                turns[i] = Quaternion.Normalize(Quaternion.Conjugate(world[Skeleton.Bones[i].Parent] ?? Quaternion.Identity) * turn);
        // The grips come last because they write parent-relative turns, which the steps above
        // would overwrite.
        left.Apply(0, turns);
        right.Apply(1, turns);
        return new(body.Hips, turns);

        void Set(string bone, Quaternion turn) => world[Skeleton.IndexOf(bone)] = Quaternion.Normalize(turn);

        void SetArm(int side)
        {
            string name = Figure.Sides[side];
            Vector3 rest = Figure.Arm[side], lower = Unit(body.Wrist[side] - body.Elbow[side]);
            // Undoing the rest frame leaves just the way from rest to now. Upper arm and forearm
            // share it, so both must use the same hinge.
            var fromRest = Quaternion.Conjugate(Frame(rest, Vector3.Cross(rest, Vector3.UnitZ)));
            var forearm = Frame(lower, body.ElbowHinge[side]) * fromRest;
            var hand = Frame(body.HandDirection[side], body.Palm[side]) * Quaternion.Conjugate(Frame(rest, Figure.Palm[side]));
            Set(name + "Shoulder", body.CollarTurn[side]);
            Set(name + "Arm", Frame(body.Elbow[side] - body.Shoulder[side], body.ElbowHinge[side]) * fromRest);
            // The forearm takes half of the hand's twist, as ulna and radius do.
            Set(name + "ForeArm", forearm * Twist(Quaternion.Normalize(Quaternion.Conjugate(forearm) * hand), rest, .5f));
            // The hand keeps its full turn here; since the forearm already has half of the twist,
            // the wrist is left with the other half.
            Set(name + "Hand", hand);
        }

        void SetLeg(int side)
        {
            string name = Figure.Sides[side];
            Set(name + "UpLeg", Bone(body.Knee[side] - body.Hip[side], name + "Leg"));
            Set(name + "Leg", Bone(body.Ankle[side] - body.Knee[side], name + "Foot"));
            Set(name + "Foot", body.FootTurn[side]);
            Set(name + "ToeBase", body.FootTurn[side] * About(Vector3.UnitX, -body.ToeBend[side]));

            // At rest the hinges point to the right.
            Quaternion Bone(Vector3 now, string child) => Frame(now, body.ThighHinge[side])
                * Quaternion.Conjugate(Frame(Figure.Offset(child), Vector3.UnitX));
        }
    }
}
