namespace DALU2.Live.Character;

/// <summary>
/// A limb meets in its owner's real size what it meets in the dance: another performer, a prop, the headset or the picture's edge. Each clip
/// says how, so that one of these serves a whole dance.
/// </summary>
public sealed class CharacterIKSettingV2 : CharacterIKSetting
{
    /// <summary>What takes the meeting point along.</summary>
    public enum PivotType { None = 0, Character = 10, Prop = 20, Intercom = 30, Viewport = 40 }

    /// <summary>What elbow or knee bend towards.</summary>
    public enum HintType { None = 0, Angle = 10, Transform = 20 }

    /// <summary>What a clip says.</summary>
    public sealed class Setting : FollowSetting
    {
        /// <summary>Otherwise it is only kept for later.</summary>
        [Authored] public bool Enabled;
        /// <summary>Which of the limb's settings it means.</summary>
        [Authored] public int CharacterIKSettingIndex;
        [Authored] public PivotType PivotType;
        [Authored] public float ViewportEdgeWeightLeft, ViewportEdgeWeightRight, ViewportEdgeWeightBottom, ViewportEdgeWeightTop;

        [Authored] public HintType HintType;
        /// <summary>Degrees about the limb; 0 lies on the side of the hips' upper end.</summary>
        [Authored] public float HintAngle = 135;
        [Authored] public float HintWeight;

        // For each tenth by which he is smaller or larger than those whom he meets
        [Authored] public bool UsePositionAdjustment, UseRotationAdjustment, UseHintAngleAdjustment;
        [Authored] public Vector3 PositionAdjustmentSmaller, PositionAdjustmentLarger;
        /// <summary>About the limb's axes that point ahead, up and to the right; never more than for one tenth.</summary>
        [Authored] public Vector3 RotationAdjustmentSmaller, RotationAdjustmentLarger;
        [Authored] public float HintAngleAdjustmentSmaller, HintAngleAdjustmentLarger;

        /// <summary>How far the limb follows, and how far its end turns along.</summary>
        [Authored] public float Weight = 1, RotationWeight = 1;
        /// <summary>The limb keeps its bend and only swings about its root.</summary>
        [Authored] public bool ShoulderOnly;
        /// <summary>How far the limb stretches, against its length: below 1 elbow or knee stay bent.</summary>
        [Authored] public float MaxTargetDistanceScale = 1;
        /// <summary>The limb carries a prop.</summary>
        [Authored] public bool ApplyToProp;
        [Authored] public int ApplyToPropIndex;
    }

    static readonly Setting Usual = new();

    /// <summary>Where the dance has the meeting point; without one, where it has the limb.</summary>
    [Authored] Transform? _targetPosition;
    [Authored] Transform? _hintPosition;

    public override LimbTarget ComputePositionAndRotation(in Limb limb) => ComputePositionAndRotation(in limb, Usual);

    public LimbTarget ComputePositionAndRotation(in Limb limb, Setting setting)
    {
        var normalHand = limb.Branch.CharacterPositionManager.ToNormalPosition(limb.End.Position, limb.CharacterIndex);
        var target = _targetPosition.Alive()?.Position ?? normalHand;
        var moved = Follow(in limb, setting, target);
        float scaleRate = setting.PivotType == PivotType.Character ? ComputeScaleRate(in limb, setting.PositionCharacterWeights) : limb.Scale;
        var animated = limb.End.Rotation;
        var turn = setting.UseRotationAdjustment ? ComputeRotationAdjustment(setting, scaleRate, animated) : Quaternion.Identity;
        var place = moved + setting.PositionOffset + Vector3.Transform(normalHand - target, turn) * limb.Scale;
        if (setting.UsePositionAdjustment) place += Adjust(scaleRate, setting.PositionAdjustmentSmaller, setting.PositionAdjustmentLarger);
        return new(place, turn * animated, setting.HintType switch
        {
            HintType.Transform => moved - target + _hintPosition.Alive()?.Position,
            HintType.Angle => ComputeHintPositionByAngle(in limb, setting, scaleRate),
            _ => null,
        });
    }

    static Vector3 Follow(in Limb limb, Setting setting, Vector3 target) => setting.PivotType switch
    {
        PivotType.Character => setting.FollowPerformers(target, limb.Branch.CharacterPositionManager),
        PivotType.Prop when limb.Branch.PropManager.GetPropViewFromAll(setting.PivotPropIndex) is { } prop =>
            limb.Branch.PropManager.FollowProp(prop, setting, target),
        PivotType.Intercom when limb.View.IntercomTarget is { } headset => headset.Position,
        PivotType.Viewport => LiveCameraManager.Instance.GetCameraMovement(0) + CharacterPositionManager.ApplyViewportEdgeWeight(target,
            setting.ViewportEdgeWeightLeft, setting.ViewportEdgeWeightRight, setting.ViewportEdgeWeightBottom, setting.ViewportEdgeWeightTop),
        _ => target,
    };

    /// <summary>His size against that of those whom he meets, as far as he follows others.</summary>
    static float ComputeScaleRate(in Limb limb, float[] weights)
    {
        float total = 0, scales = 0, others = 0;
        for (int i = 0; i < Math.Min(weights.Length, limb.Branch.CharacterManager.CharactersCount); i++)
        {
            if (weights[i] <= 0) continue;
            total += weights[i];
            scales += weights[i] * (limb.Branch.CharacterManager.GetCharacterView(i)?.CurrentBodyScale ?? 1);
            if (i != limb.CharacterIndex) others += weights[i];
        }
        return total > .001f ? limb.Scale / float.Lerp(1, scales / total, Math.Min(others, 1)) : limb.Scale;
    }

    static Quaternion ComputeRotationAdjustment(Setting setting, float scaleRate, Quaternion hand)
    {
        var angles = Adjust(Math.Clamp(scaleRate, .9f, 1.1f), setting.RotationAdjustmentSmaller, setting.RotationAdjustmentLarger);
        return Turn.About(Vector3.Transform(Vector3.UnitZ, hand), angles.X) * Turn.About(Vector3.Transform(Vector3.UnitY, hand), angles.Y)
            * Turn.About(Vector3.Transform(Vector3.UnitX, hand), angles.Z);
    }

    static Vector3 ComputeHintPositionByAngle(in Limb limb, Setting setting, float scaleRate)
    {
        Vector3 end = limb.End.Position, root = limb.Root.Position, along = end - root;
        var hips = limb.View.CharacterPositionRoot;
        var across = Vector3.Cross(hips.Up, along.Normal());
        // An arm that hangs down beside the hips has no side towards their upper end, but one ahead.
        across += Vector3.Cross(hips.Forward, along.Normal()) * Math.Max(0, 1 - across.Length() / .3f);
        float angle = setting.HintAngle;
        if (setting.UseHintAngleAdjustment) angle += Adjust(scaleRate, setting.HintAngleAdjustmentSmaller, setting.HintAngleAdjustmentLarger);
        return (end + root) / 2 + Vector3.Transform(Vector3.Cross(along, across.Normal()), Turn.About(along, limb.IsRight ? -angle : angle));
    }
}
