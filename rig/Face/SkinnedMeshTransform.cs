namespace Tavit;

/// <summary>Where a skinned mesh lies in the world as one of its bones carries it, at the moment this is made.</summary>
public sealed class SkinnedMeshTransform
{
    public SkinnedMeshTransform(SkinnedRenderer renderer, Transform bone) : this(renderer, Array.IndexOf(renderer.Bones, bone), bone) { }

    public SkinnedMeshTransform(SkinnedRenderer renderer, int boneIndex) : this(renderer, boneIndex, renderer.Bones[boneIndex]!) { }

    SkinnedMeshTransform(SkinnedRenderer renderer, int boneIndex, Transform bone)
    {
        LocalToWorldMatrix = bone.World;
        if (IsBindPoseIndexValid(renderer.Mesh, boneIndex)) LocalToWorldMatrix = renderer.Mesh!.BindPoses[boneIndex] * bone.World;
        else Log.Warning($"<b>{renderer}</b>のボーン<b>{bone}</b>のbind poseが無効です");
        Matrix4x4.Invert(LocalToWorldMatrix, out var inverse);
        WorldToLocalMatrix = inverse;
    }

    public Matrix4x4 LocalToWorldMatrix { get; }

    public Matrix4x4 WorldToLocalMatrix { get; }

    /// <returns>None when there is no mesh or the bone doesn't move it.</returns>
    public static SkinnedMeshTransform? TryCreate(SkinnedRenderer? renderer, Transform? bone)
    {
        if (renderer.Alive()?.Mesh == null || bone.Alive() == null) return null;
        if (renderer!.Bones.Contains(bone)) return new(renderer, bone!);
        Log.Error($"<b>{renderer}</b>にボーン<b>{bone}</b>が登録されていません");
        return null;
    }

    public static bool IsBindPoseIndexValid(Mesh? mesh, int index) => mesh != null && index >= 0 && index < mesh.BindPoses.Length;

    public Vector3 TransformPoint(Vector3 point) => Vector3.Transform(point, LocalToWorldMatrix);

    public Vector3 InverseTransformPoint(Vector3 point) => Vector3.Transform(point, WorldToLocalMatrix);
}
