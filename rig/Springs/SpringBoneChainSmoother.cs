namespace Tavit;

/// <summary>Takes the kinks out of a chain of springs, as in a long braid. To be applied after the springs have moved.</summary>
public sealed class SpringBoneChainSmoother : Component
{
    /// <summary>0 leaves the chain as it swings.</summary>
    [Authored] float smoothing = .7f;
    /// <summary>From its root to its end.</summary>
    [Authored] SpringBone[] bones = [];

    public float Smoothing { get => smoothing; set => smoothing = value; }

    public IReadOnlyList<SpringBone> Bones { get => bones; set => bones = [.. value]; }

    /// <summary>Each bone points between its own tail and the middle of itself and the next; the next one then sits on it.</summary>
    public void Apply()
    {
        if (bones.Length < 2) return;
        for (int i = 1; i < bones.Length; i++)
        {
            SpringBone bone = bones[i - 1], next = bones[i];
            var head = bone.GetHeadPosition();
            var wanted = Vector3.Lerp(bone.tailPos, (head + next.tailPos) / 2, smoothing);
            bone.tailPos = head + (wanted - head).Normal() * bone.BoneLength;
            bone.ApplyRotation(head);
            next.Transform.Position = bone.tailPos;
        }
        bones[^1].ApplyRotation(bones[^1].GetHeadPosition());
    }
}

/// <summary>Names the spring bones that a motion moves itself.</summary>
public sealed class CharaAnimatedDynamicsBonesList : DataAsset
{
    [Authored] public string[] boneNames = [];
}
