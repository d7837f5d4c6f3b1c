namespace Tavit;

/// <summary>Switches spring bones for a stretch of a timeline. What the last clip did stays until another one or the stage changes it.</summary>
public abstract class BoneSwitchTrack<TAsset> : Track<SpringManager> where TAsset : BoneSwitchAsset
{
    /// <summary>Whoever binds the track to a character calls this before the first clip plays.</summary>
    public void CacheBones(SpringManager springManager)
    {
        foreach (var clip in Clips) (clip.Asset as TAsset)?.CacheBones(springManager);
    }

    public void ClearCachedBones()
    {
        foreach (var clip in Clips) (clip.Asset as TAsset)?.ClearCachedBones();
    }
}

public abstract class BoneSwitchAsset : ClipAsset
{
    private protected readonly List<SpringBone> bones = [];
    SpringManager? owner;

    private protected abstract bool IsMeant(SpringBone bone);

    private protected abstract void Switch(SpringBone bone);

    public void CacheBones(SpringManager manager)
    {
        owner = manager;
        bones.Clear();
        bones.AddRange(manager.Object.FindAll<SpringBone>(inactive: true).Where(IsMeant));
    }

    public void ClearCachedBones()
    {
        owner = null;
        bones.Clear();
    }

    protected override ClipBehaviour CreateBehaviour() => new Behaviour(this);

    sealed class Behaviour(BoneSwitchAsset source) : ClipBehaviour
    {
        protected override void OnFrame(in TimelineFrame frame)
        {
            if (frame.Target is not SpringManager manager) return;
            // A timeline that was bound without further ado works too.
            if (source.owner != manager) source.CacheBones(manager);
            foreach (var bone in source.bones)
            {
                if (!bone.IsAlive) return;
                source.Switch(bone);
            }
        }
    }
}

public sealed class SetSpringBonesDisabledTrack : BoneSwitchTrack<SetSpringBonesDisabledAsset>;

/// <summary>Switches named bones off and all others on. Names are compared without regard to letter case.</summary>
public sealed class SetSpringBonesDisabledAsset : BoneSwitchAsset
{
    [Authored] public bool disableAllBones;
    /// <summary>Bones that the clip's makers moved themselves: a reset leaves them alone.</summary>
    [Authored] public string[] handMadeAnimationBoneNames = [];
    [Authored] public string[] otherBoneNames = [];

    public IReadOnlyList<SpringBone> AllCachedBones => bones;

    private protected override bool IsMeant(SpringBone bone) => true;

    private protected override void Switch(SpringBone bone) => bone.Switch(disableAllBones, otherBoneNames, handMadeAnimationBoneNames);
}

public sealed class SetSpringBonesEnabledTrack : BoneSwitchTrack<SetSpringBonesEnabledAsset>;

/// <summary>Switches some bones on or off. Names have to fit exactly.</summary>
public sealed class SetSpringBonesEnabledAsset : BoneSwitchAsset
{
    [Authored] public bool enableBones, applyToAllBones;
    [Authored] public string[] boneNames = [];

    public IReadOnlyList<SpringBone> CachedBones => bones;

    private protected override bool IsMeant(SpringBone bone) => applyToAllBones || boneNames.Contains(bone.Object.Name);

    private protected override void Switch(SpringBone bone) => bone.Enabled = enableBones;
}
