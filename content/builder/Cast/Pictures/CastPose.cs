/*
 * Holds poses as turns per bone and makes from them the matrices with which PosedMesh moves
 * vertices. Poses are built in layers: With lays the turns of one pose over a copy of another,
 * Fists supplies the fingers, and Named collects the results for Find. BoneTransforms walks the
 * skeleton from the root outwards, asks TurnOf for the rotation of a bone and chains it to the
 * matrix of its parent. No method here changes the turns of an existing pose, so one can serve as
 * the base of several others.
 */
using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>How a figure stands for a picture: turns of bones in degrees, x = forwards or back, y = around, z = sideways.</summary>
sealed record CastPose(IReadOnlyDictionary<string, Vector3> Turns)
{
    /// <summary>
    /// A bone named twice in one list throws, since ToDictionary takes no duplicate keys. A name
    /// that no bone has is never looked up by BoneTransforms, so it has no effect and raises no
    /// error.
    /// </summary>
    CastPose(params (string Bone, float X, float Y, float Z)[] turns) : this(turns.ToDictionary(t => t.Bone, t => new Vector3(t.X, t.Y, t.Z))) { }

    /// <summary>
    /// Turns of the other pose replace whole vectors and are not added: Stand bends LeftForeArm by
    /// 14, "wave" names 128, and the result is 128, not 142. Bones that the other doesn't name keep
    /// their turn.
    /// </summary>
    CastPose With(CastPose other)
    {
        // Must be a copy: Stand and Relaxed are shared, and writing to their turns would change
        // the poses built on them.
        var turns = Turns.ToDictionary();
        foreach (var (bone, turn) in other.Turns) turns[bone] = turn;
        return this with { Turns = turns };
    }

    CastPose With(params (string Bone, float X, float Y, float Z)[] turns) => With(new CastPose(turns));

    /// <summary>
    /// Keys look like RightHandThumb1. Fingers only bend, by 62, 82 and 50 degrees, while the thumb
    /// bends by 8 and mostly twists, because TurnOf reads y as a twist for hands. No arm bone is
    /// named, so fists can be laid over an arm pose without disturbing it.
    /// </summary>
    static CastPose Fists(params string[] sides)
    {
        var turns = new Dictionary<string, Vector3>();
        foreach (string side in sides)
            foreach (string finger in Skeleton.Fingers)
                for (int joint = 1; joint <= 3; joint++)
                    turns[$"{side}Hand{finger}{joint}"] = finger == "Thumb"
                        ? joint switch { 1 => new(8, 112, 0), 2 => new(0, 18, 0), _ => new(0, 12, 0) }
                        : joint switch { 1 => new(62, 0, 0), 2 => new(82, 0, 0), _ => new(50, 0, 0) };
        return new(turns);
    }

    /// <summary>
    /// Arms take the same signs on both sides because TurnOf mirrors them. Shoulders and legs are
    /// not mirrored there, so a symmetric pose needs opposite y and z for them, as with 8, 2 and
    /// -8, -2 here.
    /// </summary>
    public static readonly CastPose Stand = new(("LeftArm", 0, -12, 11), ("RightArm", 0, -12, 11), ("LeftForeArm", 14, 0, 0),
        ("RightForeArm", 14, 0, 0), ("LeftUpLeg", 0, 8, 2), ("RightUpLeg", 0, -8, -2));

    /// <summary>Weight on one leg, shoulders and hips tilted against each other.</summary>
    static readonly CastPose Relaxed = Stand.With(("Hips", 0, 0, 2.5f), ("Spine1", 0, 0, -3), ("Spine3", 0, 3, -2), ("Head", 1, -4, 4),
        ("LeftUpLeg", 0, 12, 5), ("RightUpLeg", 0, -6, -3.5f), ("LeftLeg", 5, 0, 0));

    static readonly CastPose HandOnHip = Relaxed.With(("RightArm", 20, -58, 47), ("RightForeArm", 88, 0, 0)).With(Fists("Right"));

    /// <summary>
    /// Static fields are initialised in the order of the text, so this table must stay below Stand,
    /// Relaxed and HandOnHip. Poses that start from a bare list inherit nothing from Stand: a bone
    /// they leave out keeps its rest position, which for an upper arm is not hanging down.
    /// </summary>
    static readonly Dictionary<string, CastPose> Named = new()
    {
        ["stand"] = Stand,
        ["wave"] = HandOnHip.With(("LeftShoulder", 0, 0, 6), ("LeftArm", -22, 42, 24), ("LeftForeArm", 128, 0, 0)),
        ["hip"] = HandOnHip,
        ["hips"] = HandOnHip.With(("LeftArm", 20, -58, 47), ("LeftForeArm", 88, 0, 0)).With(Fists("Left")),
        ["calm"] = Relaxed.With(("Head", 3, 6, -4), ("LeftArm", 4, -20, 13), ("RightArm", -6, -20, 10), ("LeftForeArm", 20, 0, 0)),
        ["shy"] = Relaxed.With(("LeftArm", -24, -52, 16), ("LeftForeArm", 80, 0, 0), ("RightArm", 2, -14, 9), ("RightForeArm", 10, 0, 0),
            ("Head", 5, 8, -7), ("Spine3", 4, 0, 0)),
        ["towel"] = Relaxed.With(("RightArm", -20, -16, 15), ("RightForeArm", 116, 0, 0), ("LeftArm", 4, -20, 13),
            ("LeftForeArm", 18, 0, 0), ("Head", -2, 6, 3)).With(Fists("Right")),
        ["guard"] = Relaxed.With(("LeftArm", -38, -10, 14), ("LeftForeArm", 112, 0, 0), ("RightArm", -26, -10, 14),
            ("RightForeArm", 124, 0, 0), ("Spine1", 4, -8, 0), ("Hips", 0, 6, 0)).With(Fists("Left", "Right")),
        ["jump"] = HandOnHip.With(("LeftShoulder", 0, 0, 18), ("LeftArm", 0, 0, 150), ("LeftForeArm", 26, 0, 0), ("Head", -4, 0, -5))
            .With(Fists("Left")),
        ["explain"] = Relaxed.With(("LeftArm", -8, 30, 14), ("LeftForeArm", 112, 0, 0), ("Head", 2, 4, 3),
            ("LeftHandMiddle1", 70, 0, 0), ("LeftHandMiddle2", 80, 0, 0), ("LeftHandRing1", 75, 0, 0), ("LeftHandRing2", 80, 0, 0),
            ("LeftHandPinky1", 75, 0, 0), ("LeftHandPinky2", 80, 0, 0)),
        ["stretch"] = Relaxed.With(("LeftShoulder", 0, 0, 20), ("LeftArm", 14, 10, 158), ("LeftForeArm", 118, 0, 0),
            ("RightShoulder", 0, 0, -14), ("RightArm", 10, 0, 128), ("RightForeArm", 96, 0, 0), ("Spine2", 0, 0, 5), ("Head", 0, 0, 5)),
        ["glad"] = Relaxed.With(("LeftShoulder", 0, 0, 20), ("RightShoulder", 0, 0, -20), ("LeftArm", 0, 0, 138), ("RightArm", 0, 0, 138),
            ("LeftForeArm", 30, 0, 0), ("RightForeArm", 30, 0, 0), ("Head", -4, 0, 6)),
        ["guts"] = Relaxed.With(("RightShoulder", 0, 0, -8), ("RightArm", -14, 78, 66), ("RightForeArm", 98, 0, 0), ("LeftArm", 14, -40, 34),
            ("LeftForeArm", 84, 0, 0), ("Spine1", 3, 8, 0), ("Head", 4, -4, 0)).With(Fists("Left", "Right")),
        ["squat"] = new(("Hips", 28, 0, 0), ("LeftUpLeg", -122, -20, 6), ("RightUpLeg", -122, 20, -6), ("LeftLeg", 128, 0, 0),
            ("RightLeg", 128, 0, 0), ("LeftFoot", -34, 0, 0), ("RightFoot", -34, 0, 0), ("Spine1", 4, 0, 0), ("Neck", -14, 0, 0),
            ("Head", -8, 0, 0), ("LeftArm", -62, -20, 8), ("RightArm", -62, -20, 8), ("LeftForeArm", 78, 0, 0), ("RightForeArm", 78, 0, 0)),
        ["plank"] = new(("Reference", 68, 0, 0), ("LeftArm", -70, 0, 6), ("RightArm", -70, 0, 6), ("LeftForeArm", 4, 80, 0),
            ("RightForeArm", 4, 80, 0), ("LeftHand", -82, 0, 0), ("RightHand", -82, 0, 0), ("LeftFoot", -18, 0, 0), ("RightFoot", -18, 0, 0),
            ("LeftToeBase", -38, 0, 0), ("RightToeBase", -38, 0, 0), ("Neck", -22, 0, 0), ("Head", -20, 0, 0)),
        ["up"] = new(("LeftShoulder", 0, 0, 22), ("RightShoulder", 0, 0, -22), ("LeftArm", 0, 0, 146), ("RightArm", 0, 0, 146),
            ("LeftForeArm", 12, 0, 0), ("RightForeArm", 12, 0, 0), ("Spine1", -4, 0, 0), ("LeftUpLeg", 0, 8, 8), ("RightUpLeg", 0, -8, -8)),
        ["lunge"] = new CastPose(("Hips", 6, 0, 0), ("LeftUpLeg", -88, 0, 3), ("LeftLeg", 85, 0, 0), ("RightUpLeg", 18, 0, -2),
            ("RightLeg", 72, 0, 0), ("RightFoot", 25, 0, 0), ("RightToeBase", -45, 0, 0), ("LeftArm", 10, -58, 45), ("LeftForeArm", 90, 0, 0),
            ("RightArm", 10, -58, 45), ("RightForeArm", 90, 0, 0)).With(Fists("Left", "Right")),
    };

    /// <summary>
    /// Case counts. An unknown name throws instead of falling back to another pose.
    /// </summary>
    public static CastPose Find(string name) =>
        Named.TryGetValue(name, out var pose) ? pose : throw new InvalidDataException($"There is no pose \"{name}\".");

    /// <summary>For each bone of <see cref="VertexWeights"/>: from its place at rest to the posed one, in the space of the pieces.</summary>
    public Matrix4x4[] BoneTransforms(SmallFigure? size = null)
    {
        // Bones of the skeleton come first and those of the hair after them, the same numbering
        // that PosedMesh.NumberOf uses to pick a matrix.
        var result = new Matrix4x4[HairBones.First + HairBones.All.Count];
        for (int i = 0; i < HairBones.First; i++)
        {
            var bone = Skeleton.Bones[i];
            bool half = bone.Name.EndsWith("Half", StringComparison.Ordinal);
            var turn = TurnOf(half ? bone.Name[..^4] : bone.Name);
            // Such a bone takes half the turn of the bone named without the ending, so 90 degrees
            // become 45 and the bend is spread over two bones.
            if (half) turn = Quaternion.Slerp(Quaternion.Identity, turn, .5f);
            var pivot = size?.Joint(i) ?? BodyShape.Joint(bone.Name);
            // With row vectors the leftmost matrix acts first: the joint moves to the origin, the
            // bone turns there, and the joint moves back. Without the two shifts the bone would
            // swing around the origin.
            var local = Matrix4x4.CreateTranslation(-pivot) * Matrix4x4.CreateFromQuaternion(turn) * Matrix4x4.CreateTranslation(pivot);
            // The bone's own turn comes before its parent's, which already contains all turns
            // further up. This needs parents to stand before their children in Skeleton.Bones.
            result[i] = bone.Parent < 0 ? local : local * result[bone.Parent];
        }
        // Hair follows the head rigidly. The head's matrix is final only after the loop above.
        for (int i = HairBones.First; i < result.Length; i++) result[i] = result[HairBones.Head];
        return result;
    }

    Quaternion TurnOf(string bone)
    {
        if (!Turns.TryGetValue(bone, out var turn)) return Quaternion.Identity;
        // Bones in the middle get -1 too, but only the branches for arms and hands use it.
        int side = bone[0] == 'L' ? 1 : -1;
        if (bone is "LeftArm" or "RightArm")
        {
            // Angles count from the hanging arm: z lifts it sideways, x swings it back, y turns it.
            const float rest = 46.05f;
            // Matrices act from left to right, so the arm is first brought down from its rest
            // angle and then posed. In "glad", z = 138 gives -46.05 + 138 = 91.95 degrees from
            // rest on the left and -91.95 on the right.
            return Quaternion.CreateFromRotationMatrix(Matrix4x4.CreateRotationZ(-rest * side * Degree)
                * Matrix4x4.CreateRotationY(turn.Y * side * Degree) * Matrix4x4.CreateRotationX(turn.X * Degree)
                * Matrix4x4.CreateRotationZ(turn.Z * side * Degree));
        }
        bool elbow = bone.EndsWith("ForeArm", StringComparison.Ordinal);
        if (elbow || bone.Contains("Hand"))
        {
            // Elbow, wrist and fingers bend about an axis across the arm and twist about the arm.
            var flip = new Vector3(side, 1, 1);
            var arm = BodyShape.ArmDirection * flip;
            // The cross product of mirrored directions already turns the mirrored way, so x needs
            // no sign for the side. The arm's direction itself is merely mirrored, which is why
            // the twist below takes one.
            var axis = Unit(Vector3.Cross(arm, elbow ? Vector3.UnitZ : BodyShape.PalmDirection * flip));
            // Quaternions act from right to left, unlike the matrices above: the twist comes
            // first, then the bend about an axis that the twist doesn't move. Here z is not read.
            return Quaternion.CreateFromAxisAngle(axis, turn.X * Degree) * Quaternion.CreateFromAxisAngle(arm, turn.Y * side * Degree);
        }
        // Sideways first, then forwards, then around, each about the fixed axes of the figure.
        return Quaternion.CreateFromRotationMatrix(Matrix4x4.CreateRotationZ(turn.Z * Degree) * Matrix4x4.CreateRotationX(turn.X * Degree)
            * Matrix4x4.CreateRotationY(turn.Y * Degree));
    }
}
