namespace Tavit;

/// <summary>Switches spring bones for a stretch of a timeline. What the last clip did stays until another one or the stage changes it.</summary>
public abstract class BoneSwitchAsset : ClipAsset
{
    private protected abstract bool IsMeant(SpringBone bone);

    private protected abstract void Switch(SpringBone bone);

    protected override ClipBehaviour CreateBehaviour() => new Behaviour(this);

    /// <summary>Finds the bones of the character that its own timeline moves, and anew when the character has changed.</summary>
    sealed class Behaviour(BoneSwitchAsset clip) : ClipBehaviour
    {
        SpringManager? manager;
        SpringBone[] bones = [];

        protected override void OnFrame(in TimelineFrame frame)
        {
            if (frame.Target is not SpringManager target) return;
            if (manager != target || Array.Exists(bones, bone => !bone.IsAlive))
                (manager, bones) = (target, [.. target.Object.FindAll<SpringBone>(inactive: true).Where(clip.IsMeant)]);
            foreach (var bone in bones) clip.Switch(bone);
        }
    }
}

public sealed class SetSpringBonesDisabledTrack : Track<SpringManager>;

/// <summary>Switches named bones off and all others on. Names are compared without regard to letter case.</summary>
public sealed class SetSpringBonesDisabledAsset : BoneSwitchAsset
{
    [Authored] public bool disableAllBones;
    /// <summary>Bones that the clip's makers moved themselves: a reset leaves them alone.</summary>
    [Authored] public string[] handMadeAnimationBoneNames = [];
    [Authored] public string[] otherBoneNames = [];

    private protected override bool IsMeant(SpringBone bone) => true;

    private protected override void Switch(SpringBone bone) => bone.Switch(disableAllBones, otherBoneNames, handMadeAnimationBoneNames);
}

public sealed class SetSpringBonesEnabledTrack : Track<SpringManager>;

/// <summary>Switches some bones on or off. Names have to fit exactly.</summary>
public sealed class SetSpringBonesEnabledAsset : BoneSwitchAsset
{
    [Authored] public bool enableBones, applyToAllBones;
    [Authored] public string[] boneNames = [];

    private protected override bool IsMeant(SpringBone bone) => applyToAllBones || boneNames.Contains(bone.Object.Name);

    private protected override void Switch(SpringBone bone) => bone.Enabled = enableBones;
}
