namespace DALU2.Live.Character;

/// <summary>Shows or hides parts of a performer.</summary>
public sealed class CharacterActivationTimelineTrack : Track;

public sealed class CharacterActivationTimelineClip : TellingClip
{
    public enum TargetTypeEnum { Renderer = 0, Intercom = 1 }

    /// <summary>His place in the branch.</summary>
    [Authored] public int CharacterIndex;
    [Authored] public bool IsActive = true;
    [Authored] public TargetTypeEnum TargetType;
    /// <summary>The renderers' objects; his headset needs none.</summary>
    [Authored] public string[] TargetTransformNames = [];

    protected override void Tell(in TimelineFrame frame)
    {
        if (LiveTimelineManager.Instance.CurrentTimelineBranch?.CharacterManager.GetCharacterView(CharacterIndex) is not { } view) return;
        bool isHeadset = TargetType == TargetTypeEnum.Intercom;
        var renderers = isHeadset ? view.IntercomRenderers : view.CharacterRenderers;
        for (int i = 0; i < renderers.Count; i++)
            if (renderers[i].IsAlive && (isHeadset || TargetTransformNames.Contains(renderers[i].Object.Name))) renderers[i].Enabled = IsActive;
    }
}

/// <summary>Bound to a <see cref="CharacterAttach"/>.</summary>
public sealed class CharacterAttachTimelineTrack() : Track<CharacterAttach>("Character Attach");

public sealed class CharacterAttachTimelineClip : TellingClip<CharacterAttach>
{
    [Authored] public bool IsEnabled;

    protected override void Tell(CharacterAttach target, in TimelineFrame frame) => target.IsEnabled = IsEnabled;
}

/// <summary>Steers what swings on a performer and his props.</summary>
public sealed class CharacterSpringTimelineTrack() : Track("Character Spring");

public sealed class CharacterSpringTimelineClip : ClipAsset
{
    public enum ApplyTypeEnum { All = 0, CharacterOnly = 1, PropOnly = 2 }

    [Authored] public bool IsEnabled;
    /// <summary>His place in the branch.</summary>
    [Authored] public int CharacterIndex;
    [Authored] public List<CharacterCondition> Conditions = [];
    [Authored] public CharacterConditionLogicType ConditionLogicType;
    [Authored] public bool ReverseCondition;
    [Authored] public ApplyTypeEnum ApplyType;

    // In every frame
    /// <summary>Nothing swings from the way he makes, or only from going up and down.</summary>
    [Authored] public bool RemoveRootPositionMovementOneFrame, VerticalOnly = true;
    [Authored] public Vector3? RootPositionMovementMultiplier;
    /// <summary>A long step brings hair to where it hangs in the end.</summary>
    [Authored] public float? TimeStep;

    // When the clip begins, or begins again
    [Authored] public bool ResetToAnimation;
    [Authored] public int ResetToAnimationIterationCount = 5;
    [Authored] public float ResetToAnimationIterationDeltaTime = 1 / 30f;
    [Authored] public bool OverrideDisabledSpringBones, DisableAllSpringBones;
    /// <summary>The motion moves them itself: a reset leaves them alone.</summary>
    [Authored] public string[] DisableHandMadeAnimationBoneNames = [];
    [Authored] public string[] DisableOtherBoneNames = [];
    /// <summary>All others are switched on.</summary>
    [Authored] public bool OverrideEnabledSpringBones, EnableTargetSpringBones;
    [Authored] public string[] TargetSpringBones = [];
    [Authored] public bool? EnableDrivenKeys;

    protected override ClipBehaviour CreateBehaviour() => new Behaviour(this);

    sealed class Behaviour(CharacterSpringTimelineClip clip) : ClipBehaviour
    {
        double lastTime = double.PositiveInfinity;

        protected override void OnFrame(in TimelineFrame frame)
        {
            // A performer who comes later, or is meant later, begins then.
            if (clip.Steer(isFirst: frame.Time < lastTime)) lastTime = frame.Time;
        }
    }

    /// <returns>False while no performer is meant.</returns>
    bool Steer(bool isFirst)
    {
        if (!IsEnabled || !LiveApplication.Initialized) return false;
        var branch = LiveTimelineManager.Instance.CurrentTimelineBranch!;
        if (branch.CharacterManager.GetCharacterView(CharacterIndex) is not { } view) return false;
        if (!CharacterCondition.Match(Conditions, ConditionLogicType, ReverseCondition, branch.CharacterManager, CharacterIndex)) return false;
        if (ApplyType != ApplyTypeEnum.PropOnly) Steer(view.Rig, isFirst);
        if (ApplyType == ApplyTypeEnum.CharacterOnly) return true;
        for (int i = 0; i < branch.PropManager.GetPropsCount(CharacterIndex); i++)
            if (branch.PropManager.GetPropView(CharacterIndex, i) is { } prop) Steer(prop.Rig, isFirst);
        return true;
    }

    void Steer(PerformerRig rig, bool isFirst)
    {
        if (RemoveRootPositionMovementOneFrame) rig.RemoveRootPositionMovementOneFrame(VerticalOnly);
        if (RootPositionMovementMultiplier is { } multiplier) rig.RootPositionMovementMultiplier = multiplier;
        if (TimeStep is { } step) rig.OverrideTimestepThisFrame(step);
        if (!isFirst) return;
        if (ResetToAnimation) rig.Reset(ResetToAnimationIterationCount, ResetToAnimationIterationDeltaTime);
        if (OverrideDisabledSpringBones) rig.SwitchBones(DisableAllSpringBones, DisableOtherBoneNames, DisableHandMadeAnimationBoneNames);
        if (OverrideEnabledSpringBones) rig.SwitchBones(DisableAllSpringBones, EnableTargetSpringBones ? [] : TargetSpringBones);
        if (EnableDrivenKeys is { } isOn) rig.EnableDrivenKeys(isOn);
    }
}

/// <summary>Tells authors for which performer and which clothes it was made; nothing plays it.</summary>
public sealed class CharacterSwitchTimelineTrack() : Track("Character Switch")
{
    [Authored] public int CharacterIndex;
    [Authored] public string CostumeName = "";
}

public sealed class CharacterSwitchTimelineClip : ClipAsset
{
    [Authored] public bool IsEnabled = true;
    [Authored] public int LiveCharacterId = 1, ClipId = -1;

    protected override ClipBehaviour? CreateBehaviour() => null;
}

/// <summary>Marks an object to which such a track is bound.</summary>
public sealed class CharacterSwitch : Component;
