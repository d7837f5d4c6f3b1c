namespace DALU2.Live.Character;

/// <summary>Something to look at: anything in the scene, or a part of another performer of the branch.</summary>
public sealed class CharacterLookAtSetting
{
    public enum TargetTypeEnum { Transform = 0, OtherCharacter = 1 }

    [Authored] public TargetTypeEnum TargetType = TargetTypeEnum.OtherCharacter;
    [Authored] public Transform? TargetTransform;
    [Authored] public int OtherCharacterIndex;
    [Authored] public CharacterBodyType OtherCharacterBodyType = CharacterBodyType.LookPivot;

    public Transform? GetTargetTransform() =>
        TargetType == TargetTypeEnum.Transform ? TargetTransform.Alive() : Other?.GetBodyTransform(OtherCharacterBodyType);

    public float GetOtherCharacterScale() => Other?.CurrentBodyScale ?? 1;

    CharacterView? Other => TargetType == TargetTypeEnum.OtherCharacter
        ? LiveTimelineManager.Instance.CurrentTimelineBranch?.CharacterManager.GetCharacterView(OtherCharacterIndex) : null;
}

/// <summary>
/// Lets a performer look at something. His eyes follow it; his head tips up or down to it, or only as far as he is taller or smaller than
/// another performer.
/// </summary>
public sealed class CharacterLookAt : Component, ICharacterLookAt
{
    public enum HeadAngleTypeEnum { HeadPosition = 0, CharacterScale = 1 }

    /// <summary>Eyes with less forget what they should look at.</summary>
    const float MinEyeWeight = .001f;

    /// <summary>His place in the branch.</summary>
    [Authored] public int CharacterIndex { get; set; }
    [Authored] public List<CharacterLookAtSetting> CharacterLookAtSettings { get; private set; } = [];
    /// <summary>Which of them counts.</summary>
    [Authored] public int CharacterLookAtSettingIndex { get; set; }
    /// <summary>Once it is switched off, his eyes do what his dance wants, too.</summary>
    [Authored] public bool IsEnabled
    {
        get;
        set
        {
            if (field && !value) View?.ResetLookAtTarget();
            field = value;
        }
    }

    [Authored] public HeadAngleTypeEnum HeadAngleType { get; set; }
    /// <summary>Degrees.</summary>
    [Authored] public float HeadUpAngleLimit { get; set; } = 15;
    [Authored] public float HeadDownAngleLimit { get; set; } = 10;
    /// <summary>Degrees for each tenth of difference.</summary>
    [Authored] public float HeadAngleIfSmaller { get; set; } = 15;
    [Authored] public float HeadAngleIfLarger { get; set; } = 10;
    /// <summary>The neck takes the rest.</summary>
    [Authored] public float HeadJointWeight { get; set; } = .5f;
    [Authored] public float HeadWeight { get; set; } = 1;
    [Authored] public float EyeWeight { get; set; } = 1;
    /// <summary>Sideways, and up and down.</summary>
    [Authored] public float EyeWeightX { get; set; } = 1;
    [Authored] public float EyeWeightY { get; set; } = 1;

    CharacterView? View => LiveTimelineManager.Instance.CurrentTimelineBranch?.CharacterManager.GetCharacterView(CharacterIndex);

    public void Reset() => View?.LookAtSolver.ResetJoints();

    public void Apply()
    {
        if (!IsEnabled || CharacterLookAtSettingIndex >= CharacterLookAtSettings.Count || View is not { } view) return;
        var setting = CharacterLookAtSettings[CharacterLookAtSettingIndex];
        var target = setting.GetTargetTransform();
        if (target != null) view.LookAtSolver.Resolve(GetAngle(view, setting, target) * Math.Clamp(HeadWeight, 0, 1), Math.Clamp(HeadJointWeight, 0, 1));
        view.SetLookAtTarget(target, Math.Clamp(EyeWeight, MinEyeWeight, 1), new(Math.Clamp(EyeWeightX, 0, 1), Math.Clamp(EyeWeightY, 0, 1)));
    }

    float GetAngle(CharacterView view, CharacterLookAtSetting setting, Transform target)
    {
        if (HeadAngleType == HeadAngleTypeEnum.CharacterScale)
            return CharacterLookAtSolver.AngleBySize(view.CurrentBodyScale, setting.GetOtherCharacterScale(), HeadAngleIfLarger, HeadAngleIfSmaller);
        var eyes = view.GetBodyTransform(CharacterBodyType.LookPivot) ?? view.CharacterHead;
        return CharacterLookAtSolver.AngleTowards(eyes.Position, target.Position, HeadUpAngleLimit, HeadDownAngleLimit);
    }

    protected override void OnEnabled() => LiveCharacterManager.Instance.CharacterLookAts.Add(this);

    protected override void OnDisabled()
    {
        if (LiveCharacterManager.HasInstance) LiveCharacterManager.Instance.CharacterLookAts.Remove(this);
    }
}
