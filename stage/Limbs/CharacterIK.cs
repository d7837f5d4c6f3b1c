namespace DALU2.Live.Character;

/// <summary>
/// Lets one limb of a performer reach for what timelines say. Two clips may ask at the same time; each keeps its own wish, so that the limb
/// goes evenly from one to the other.
/// </summary>
public sealed class CharacterIK : Component
{
    /// <summary>His place in the branch.</summary>
    [Authored] public int CharacterIndex;
    [Authored] public CharacterIKSetting.CharacterBodyType BodyType;
    /// <summary>Clips name them by their numbers.</summary>
    [Authored] public List<CharacterIKSetting> _characterIKSettings = [];

    readonly Wish[] wishes = new Wish[CharacterIKSolver.MaxSettingCount];
    int wishCount;
    string? fault;
    PropView? prop;
    Vector3 propOffset;
    Quaternion propTurn;

    /// <summary>What one clip wants.</summary>
    /// <param name="Weight">Of the clip; together they may be less than 1 while the only one begins or ends.</param>
    /// <param name="Record">For settings that leave everything to the clip.</param>
    readonly record struct Wish(float Weight, CharacterIKSetting Setting, CharacterIKSettingV2.Setting? Record, float MotionWeight,
        float RotationWeight, float HintWeight, bool RootRotationOnly, float MaxTargetDistanceScale)
    {
        public LimbTarget GetTarget(in Limb limb) =>
            Record == null ? Setting.ComputePositionAndRotation(in limb) : ((CharacterIKSettingV2)Setting).ComputePositionAndRotation(in limb, Record);
    }

    public bool IsEnabled { get; set; }

    /// <summary>The track whose wishes it follows.</summary>
    public object? Leader { get; private set; }

    static TimelineBranch? Branch => LiveTimelineManager.Instance.CurrentTimelineBranch;

    /// <summary>A track begins to say what it wants in this frame.</summary>
    public void BeginWishes(object leader) => (Leader, wishCount, prop) = (leader, 0, null);

    /// <returns>False when there is no such setting, or it belongs to the other kind of clips.</returns>
    public bool SetSetting(float weight, LiveCharacterIKTimelineClip clip)
    {
        if (Find(clip.CharacterIKSettingIndex) is not { } setting) return false;
        if (setting is CharacterIKSettingV2) return Refuse("CharacterIKSettingV2を使用しないでください。");
        Add(new(weight, setting, null, clip.Weight, clip.ApplyTargetRotation ? clip.TargetRotationWeight : 0, clip.HintWeight,
            clip.RootRotationOnly, clip.MaxTargetDistanceScale), clip.ApplyToProp ? Branch?.PropManager.GetPropView(CharacterIndex, clip.PropIndex) : null);
        return true;
    }

    public bool SetSettingV2(float weight, CharacterIKSettingV2.Setting record)
    {
        if (Find(record.CharacterIKSettingIndex) is not { } setting) return false;
        if (setting is not CharacterIKSettingV2) return Refuse("CharacterIKSettingV2を使用してください");
        Add(new(weight, setting, record, record.Weight, record.RotationWeight, record.HintWeight, record.ShoulderOnly, record.MaxTargetDistanceScale),
            record.ApplyToProp ? Branch?.PropManager.GetPropViewFromAll(record.ApplyToPropIndex) : null);
        return true;
    }

    CharacterIKSetting? Find(int index) => index >= 0 && index < _characterIKSettings.Count && wishCount < wishes.Length ? _characterIKSettings[index] : null;

    void Add(Wish wish, PropView? carried) => (wishes[wishCount++], prop) = (wish, carried ?? prop);

    /// <summary>Says so once.</summary>
    bool Refuse(string message)
    {
        if (fault != message) Log.Error(message);
        fault = message;
        return false;
    }

    /// <summary>After the animation, when every performer stands in his place: finds out where the limb has to go.</summary>
    public void Aim()
    {
        if (!IsEnabled || wishCount == 0 || Branch is not { } branch || Limb.Find(branch, CharacterIndex, BodyType) is not { } limb) return;
        if (limb.End.Object.Get<CharacterIKSolver>() is not { } solver) return;
        float whole = 0;
        for (int i = 0; i < wishCount; i++) whole += wishes[i].Weight;
        float share = Ease.InOutSine.At(Math.Min(whole, 1));
        for (int i = 0; i < wishCount; i++)
        {
            ref readonly var wish = ref wishes[i];
            var target = wish.GetTarget(in limb);
            solver.SetSetting(i, wish.Weight / whole, wish.RotationWeight,
                target.Hint == null ? 0 : wish.HintWeight * wish.Setting.ComputeHintWeightMultiplier(in limb),
                wish.MotionWeight * wish.Setting.ComputeWeightMultiplier(in limb) * share, wish.RootRotationOnly, wish.MaxTargetDistanceScale);
            solver.SetTargetPositionAndRotation(i, target.Position, target.Rotation, target.Hint ?? default);
        }
        solver.SettingCount = wishCount;
        if (prop.Alive() is not { } held) return;
        var turn = Quaternion.Conjugate(limb.End.Rotation);
        var root = held.GetPositionRoot();
        (propOffset, propTurn) = (Vector3.Transform(root.Position - limb.End.Position, turn), turn * root.Rotation);
    }

    /// <summary>What the limb holds comes along.</summary>
    public void CarryProp()
    {
        if (!IsEnabled || wishCount == 0 || prop.Alive() is not { } held || Branch is not { } branch) return;
        if (Limb.Find(branch, CharacterIndex, BodyType) is not { End: var hand }) return;
        held.Carry(hand.Position + Vector3.Transform(propOffset, hand.Rotation), hand.Rotation * propTurn);
    }

    protected override void OnEnabled() => LiveCharacterManager.Instance.CharacterIKs.Add(this);

    protected override void OnDisabled()
    {
        if (LiveCharacterManager.HasInstance) LiveCharacterManager.Instance.CharacterIKs.Remove(this);
    }
}
