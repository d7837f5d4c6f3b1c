using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>
/// How a point of the dance goes along with performers of their own sizes, or with a prop: where something stands, or what a hand reaches
/// for.
/// </summary>
public abstract class FollowSetting
{
    /// <summary>How much more the favoured performers count.</summary>
    const float BalanceFactor = 10;

    [Authored] public List<CharacterCondition> Conditions = [];
    [Authored] public CharacterConditionLogicType ConditionLogicType;
    [Authored] public bool ReverseCondition;
    [Authored] public int PivotPropIndex;
    [Authored] public float PositionVerticalWeight = 1, PositionHorizontalWeight = 1;
    /// <summary>Below a half small performers count more, above it tall ones.</summary>
    [Authored] public float PositionCharacterScaleBalance = .5f;
    /// <summary>How far above or below its usual height the point may come, in metres, and how strictly.</summary>
    [Authored] public float PositionLimitLowerDistance, PositionLimitUpperDistance, PositionLimitWeight;
    [Authored] public Vector3 PositionOffset;
    /// <summary>A share for each performer. Without any, a prop goes along with its owner.</summary>
    [Authored] public float[] PositionCharacterWeights = [];

    public bool Matches(CharacterManager performers, int index) =>
        CharacterCondition.Match(Conditions, ConditionLogicType, ReverseCondition, performers, index);

    /// <param name="owner">Of the prop that follows; below 0 there is none.</param>
    public Vector3 FollowPerformers(Vector3 place, CharacterPositionManager positions, int owner = -1)
    {
        var followed = PositionCharacterWeights.Length == 0 && owner >= 0 ? positions.ApplyActualPivotPosition(place, owner)
            : positions.ApplyCharacterWeightedActualPivotPosition(place, PositionCharacterWeights, PositionCharacterScaleBalance, BalanceFactor);
        var moved = Weigh(place, followed);
        float allowed = Math.Clamp(moved.Y, place.Y - PositionLimitLowerDistance, place.Y + PositionLimitUpperDistance);
        moved.Y += (allowed - moved.Y) * Math.Clamp(PositionLimitWeight, 0, 1);
        return moved;
    }

    /// <param name="normal">Where the prop is in the dance.</param>
    /// <param name="actual">Where it really is.</param>
    public Vector3 FollowProp(Vector3 place, Vector3 normal, Vector3 actual, float scale) => Weigh(place, actual + (place - normal) * scale);

    Vector3 Weigh(Vector3 place, Vector3 moved)
    {
        float horizontal = Math.Clamp(PositionHorizontalWeight, 0, 1);
        return place + (moved - place) * new Vector3(horizontal, Math.Clamp(PositionVerticalWeight, 0, 1), horizontal);
    }
}
