using Content.Cast;
using Tavit;
using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>
/// The tail of his hair in his left hand: from its band straight to the hand, and down from there. Springs let the bones be as long as he holds
/// them, and take over where he lets go.
/// </summary>
static class HeldHair
{
    const int Left = 0;
    const string Held = $"{nameof(SpringBone)}.{nameof(SpringBone.held)}";

    static readonly int Head = Skeleton.IndexOf("Head");

    /// <summary>The bones from the band to the end, and the places between them.</summary>
    static readonly HairBones.Bone[] Bones = [.. HairBones.All.Where(bone => bone.Name.StartsWith("Tail"))];
    static readonly Vector3[] Joints = [.. Bones.Select(bone => bone.Position).Append(Bones[^1].End!.Value).Select(MeshWriter.ToGame)];

    static IEnumerable<string> Paths => Bones.Select((_, i) => string.Join('/', [Skeleton.Bones[Head].Path, .. Bones.Take(i + 1).Select(bone => bone.Name)]));

    static bool IsHeld(Motion motion) => motion.Keys.Any(key => key.Face.Tail > 0);

    public static IEnumerable<ValueTrack> Values(Motion motion) =>
        IsHeld(motion) ? Paths.Select(path => new ValueTrack(path, Held, Faces.Change(motion, face => face.Tail))) : [];

    public static IEnumerable<PoseTrack> Poses(Motion motion, SkeletonPose[] poses)
    {
        if (!IsHeld(motion)) return [];
        Quaternion[][] turns = [.. poses.Select(Hold)];
        return Paths.Select((path, bone) => new PoseTrack(path, (poses.Length - 1) / motion.Length) { Rotations = [.. turns.Select(pose => pose[bone])] });
    }

    /// <summary>The bones of a clip that it moves in place of their springs.</summary>
    public static string[] Find(AnimationClip clip) => [.. clip.Values.Where(track => track.Property == Held).Select(track => Path.GetFileName(track.Path))];

    /// <summary>How each bone is turned in the one before.</summary>
    static Quaternion[] Hold(SkeletonPose pose)
    {
        var (joints, turns) = pose.World();
        int wrist = Skeleton.IndexOf(Figure.Sides[Left] + "Hand");
        Vector3 band = joints[Head] + Vector3.Transform(Joints[0] - Skeleton.Bones[Head].Position, turns[Head]),
            hand = joints[wrist] + Vector3.Transform(Props.Grip(Left).Place, turns[wrist]);
        float straight = Vector3.Distance(band, hand), along = 0;
        var parent = turns[Head];
        var local = new Quaternion[Bones.Length];
        for (int i = 0; i < local.Length; i++)
        {
            var rest = Joints[i + 1] - Joints[i];
            var direction = At(along + rest.Length()) - At(along);
            along += rest.Length();
            local[i] = Turn.Between(Unit(rest), Unit(Vector3.Transform(direction, Quaternion.Conjugate(parent))));
            parent *= local[i];
        }
        return local;

        Vector3 At(float length) => length < straight ? Vector3.Lerp(band, hand, length / straight) : hand - Vector3.UnitY * (length - straight);
    }
}
