/*
 * Works out where a hand or foot should go and how strongly, from authored places and the sizes of
 * its owner and, if wanted, a partner. CharacterIK.Aim asks for the target of each wish and
 * multiplies the clip's weights by the two weight multipliers. Nothing is kept between calls, so a
 * result follows from the settings, the limb and the scene at that moment.
 */
namespace DALU2.Live.Character;

/// <summary>A hand or foot keeps to a place of the dance, or to where it is, with what its owner's size and a partner's ask for.</summary>
public sealed class CharacterIKSettingDefault : CharacterIKSetting
{
    public enum WeightCondition { None, IfSmallerThanThreshold, IfLargerThanThreshold, Custom, IfSmallerThanPairCharacter, IfLargerThanPairCharacter }

    static readonly Curve Always = Curve.Constant(.875f, 1.07f, 1);

    /// <summary>Without one, where the limb is now.</summary>
    [Authored] Transform? _handPosition;
    /// <summary>Without one, the hand's own place.</summary>
    [Authored] Transform? _targetPosition;
    [Authored] Transform? _targetPositionOffset, _hintPosition;

    [Authored] bool _usePairCharacter;
    [Authored] int _pairCharacterIndex;
    /// <summary>The target grows with the partner, seen from here.</summary>
    [Authored] bool _usePairCharacterBasePosition;
    [Authored] Transform? _pairCharacterBasePosition;
    /// <summary>Otherwise its height does: the partner's share in it when he is the taller one.</summary>
    [Authored] float _scaleWeight = .5f;

    // For each tenth by which he is smaller or larger
    [Authored] bool _positionAdjustment, _positionAdjustmentByTransform, _rotationAdjustment;
    /// <summary>Metres upwards.</summary>
    [Authored] float _positionAdjustmentHeightSmaller, _positionAdjustmentHeightLarger;
    [Authored] Transform? _positionAdjustmentTransformSmaller, _positionAdjustmentTransformLarger;
    /// <summary>Its forward direction is the axis; without one, the limb's is.</summary>
    [Authored] Transform? _rotationAdjustmentAxis;
    [Authored] float _rotationAdjustmentAngleSmaller, _rotationAdjustmentAngleLarger;

    [Authored] WeightCondition _weightCondition, _hintWeightCondition;
    [Authored] float _weightConditionThreshold = 1, _hintWeightConditionThreshold = 1;
    /// <summary>Over the performer's size.</summary>
    [Authored] Curve _customWeightConditionThreshold = Always, _customHintWeightConditionThreshold = Always;

    public override LimbTarget ComputePositionAndRotation(in Limb limb)
    {
        float scale = limb.Scale, scaleRate = scale;
        var hand = _handPosition.Alive()?.Position ?? limb.End.Position;
        // Without a target the hand is its own target, so the distance between them is zero and
        // only the moves below count.
        var target = _targetPosition.Alive()?.Position ?? hand;
        var moved = target;
        if (_usePairCharacter && GetPairScale(in limb) is { } pair)
        {
            moved = ApplyPairCharacterScale(target, scale, pair, limb.FloorHeight);
            // Measured against the mean of both sizes, so the adjustments answer to the difference
            // between the two: .9 beside 1.1 gives .9, one tenth smaller. When the partner isn't
            // found, the performer's own size stays.
            scaleRate = scale / ((scale + pair) / 2);
        }
        if (_targetPositionOffset.Alive() is { } offset) moved += offset.LocalPosition;
        if (_positionAdjustment) moved += ComputePositionAdjustment(scaleRate);
        var animated = limb.End.Rotation;
        var turn = _rotationAdjustment ? Turn.About(Vector3.Transform(Vector3.UnitZ, _rotationAdjustmentAxis.Alive()?.Rotation ?? animated),
            Adjust(scaleRate, _rotationAdjustmentAngleSmaller, _rotationAdjustmentAngleLarger)) : Quaternion.Identity;
        // The hand keeps its grip: its distance from the target turns along and scales with the
        // owner, so .1 above the target becomes .09 at scale .9. The hint shifts as far as the
        // target does; without a hint transform the sum is null, and Aim then sets the hint weight
        // to 0.
        return new(moved + Vector3.Transform(hand - target, turn) * scale, turn * animated, moved - target + _hintPosition.Alive()?.Position);
    }

    public override float ComputeWeightMultiplier(in Limb limb) =>
        ApplyWeightCondition(in limb, _weightCondition, _weightConditionThreshold, _customWeightConditionThreshold);

    public override float ComputeHintWeightMultiplier(in Limb limb) =>
        ApplyWeightCondition(in limb, _hintWeightCondition, _hintWeightConditionThreshold, _customHintWeightConditionThreshold);

    float? GetPairScale(in Limb limb) => limb.Branch.CharacterManager.GetCharacterView(_pairCharacterIndex)?.CurrentBodyScale;

    Vector3 ApplyPairCharacterScale(Vector3 target, float scale, float pair, float floor)
    {
        if (_usePairCharacterBasePosition && _pairCharacterBasePosition.Alive()?.Position is { } start) return start + (target - start) * pair;
        // The weight belongs to the taller one, so both partners get the same factor. With .7 and
        // sizes .9 and 1.1, the smaller has .9 + .2 * .7 = 1.04 and the taller 1.1 - .2 * .3 =
        // 1.04.
        float share = Math.Clamp(scale < pair ? _scaleWeight : 1 - _scaleWeight, 0, 1);
        return target with { Y = floor + (target.Y - floor) * float.Lerp(scale, pair, share) };
    }

    /// <summary>
    /// By transform, the change for each tenth is the transform's Position, not its LocalPosition,
    /// so moving its parent alters it too.
    /// </summary>
    Vector3 ComputePositionAdjustment(float scaleRate) => _positionAdjustmentByTransform
        ? Adjust(scaleRate, _positionAdjustmentTransformSmaller.Alive()?.Position ?? default, _positionAdjustmentTransformLarger.Alive()?.Position ?? default)
        : new(0, Adjust(scaleRate, _positionAdjustmentHeightSmaller, _positionAdjustmentHeightLarger), 0);

    float ApplyWeightCondition(in Limb limb, WeightCondition condition, float threshold, Curve custom)
    {
        float scale = limb.Scale;
        // Equal sizes meet both threshold conditions but neither partner condition. A comparison
        // with a missing partner is false, and the negation turns that into a met condition, so
        // the weight is then 1.
        bool isMet = condition switch
        {
            WeightCondition.IfSmallerThanThreshold => scale <= threshold,
            WeightCondition.IfLargerThanThreshold => scale >= threshold,
            WeightCondition.IfSmallerThanPairCharacter => !(scale >= GetPairScale(in limb)),
            WeightCondition.IfLargerThanPairCharacter => !(scale <= GetPairScale(in limb)),
            _ => true,
        };
        return condition == WeightCondition.Custom ? custom.Evaluate(scale) : isMet ? 1 : 0;
    }
}
