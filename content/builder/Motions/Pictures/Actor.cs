/*
 * Poses an instructor's cast model from a motion skeleton, for rendering. Get hands out one actor
 * per cast number, built on first request and then reused, and Pose gives its studio one matrix
 * per bone.
 */
using Content.Cast;

namespace Content.Motions;

/// <summary>An instructor who shows poses of clips.</summary>
sealed class Actor
{
    static readonly Dictionary<int, Lazy<Actor>> Known = CastRoom.Everyone().ToDictionary(man => man.Id, man => new Lazy<Actor>(() => new(man)));
    static readonly Vector3[] Rest = [.. Skeleton.Bones.Select(b => ToCast(b.Position))];

    readonly Studio studio;

    Actor(Cast.Instructor man) => studio = new(man, new(man));

    /// <param name="id">His number; others get Nilo.</param>
    public static Actor Get(int id) => (Known.GetValueOrDefault(id) ?? Known[15]).Value;

    /// <summary>The cast is made in centimetres and with x to the left.</summary>
    public static Vector3 ToCast(Vector3 p) => new Vector3(-p.X, p.Y, p.Z) * 100;

    public Model Pose(SkeletonPose pose, string mood)
    {
        var (joints, turns) = pose.World();
        var bones = new Matrix4x4[HairBones.First + HairBones.All.Count];
        for (int i = 0; i < HairBones.First; i++)
        {
            // Mirroring x keeps the turn about x and reverses those about y and z, so this matches
            // ToCast.
            var turn = new Quaternion(turns[i].X, -turns[i].Y, -turns[i].Z, turns[i].W);
            bones[i] = Matrix4x4.CreateTranslation(-Rest[i]) * Matrix4x4.CreateFromQuaternion(turn) * Matrix4x4.CreateTranslation(ToCast(joints[i]));
        }
        // The skeleton has no hair joints, so hair moves rigidly with the head.
        for (int i = HairBones.First; i < bones.Length; i++) bones[i] = bones[HairBones.Head];
        return studio.Pose(bones, mood);
    }
}
