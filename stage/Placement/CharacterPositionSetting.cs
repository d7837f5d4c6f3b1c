using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>
/// Where a performer's place on the floor is fastened while his size differs from the one for which the dance was made.
/// </summary>
public sealed class CharacterPositionSetting
{
    public enum PivotTypeEnum
    {
        /// <summary>Where he stands.</summary>
        Default = 0,
        WorldPosition = 1,
        /// <summary>Where another performer's place is fastened.</summary>
        OtherCharacter = 2,
        /// <summary>At a place of the picture, whatever its shape.</summary>
        Viewport = 10,
    }

    [Authored] public PivotTypeEnum PivotType;
    [Authored] public int OtherCharacterIndex;
    [Authored] public float ViewportEdgeWeightLeft, ViewportEdgeWeightRight, ViewportEdgeWeightBottom, ViewportEdgeWeightTop;
    [Authored] public List<CharacterCondition> Conditions = [];
    [Authored] public CharacterConditionLogicType ConditionLogicType;
    [Authored] public bool ReverseCondition;

    /// <summary>Over the clip's length, from 0 to 1.</summary>
    [Authored] public Curve PivotPositionX = Zero, PivotPositionY = Zero, PivotPositionZ = Zero;
    /// <summary>How far it counts instead of where he stands.</summary>
    [Authored] public Curve PivotVerticalWeight = One, PivotHorizontalWeight = One;

    internal static readonly Curve Zero = Curve.Constant(0, 1, 0), One = Curve.Constant(0, 1, 1);

    public Vector3 GetPivotPosition(float clipRate) =>
        new(PivotPositionX.Evaluate(clipRate), PivotPositionY.Evaluate(clipRate), PivotPositionZ.Evaluate(clipRate));

    /// <summary>A share for each axis.</summary>
    public Vector3 GetPivotWeight(float clipRate)
    {
        float horizontal = Math.Clamp(PivotHorizontalWeight.Evaluate(clipRate), 0, 1);
        return new(horizontal, Math.Clamp(PivotVerticalWeight.Evaluate(clipRate), 0, 1), horizontal);
    }
}

/// <summary>Moves a performer who meets conditions.</summary>
public sealed class CharacterPositionOffset
{
    [Authored] public List<CharacterCondition> Conditions = [];
    [Authored] public CharacterConditionLogicType ConditionLogicType;
    [Authored] public bool ReverseCondition;
    [Authored] public Curve PositionOffsetX = CharacterPositionSetting.Zero, PositionOffsetY = CharacterPositionSetting.Zero,
        PositionOffsetZ = CharacterPositionSetting.Zero;

    public Vector3 GetPositionOffset(float clipRate) =>
        new(PositionOffsetX.Evaluate(clipRate), PositionOffsetY.Evaluate(clipRate), PositionOffsetZ.Evaluate(clipRate));
}

/// <summary>The rules for one performer; the first that fits counts.</summary>
public sealed class CharacterPositionSettingList
{
    [Authored] public List<CharacterPositionSetting> Settings = [];
}

public sealed class CharacterPositionOffsetList
{
    [Authored] public List<CharacterPositionOffset> Offsets = [];
}

/// <summary>Its clips say where performers of other sizes stand. Nothing plays them: the placement reads them.</summary>
public sealed class CharacterPositionTimelineTrack() : Track("Character Position");

public sealed class CharacterPositionTimelineClip : ClipAsset
{
    /// <summary>One for each performer.</summary>
    [Authored] public List<CharacterPositionSettingList> CharacterPositionSettingLists = [];
    [Authored] public List<CharacterPositionOffsetList> CharacterPositionOffsetLists = [];

    protected override ClipBehaviour? CreateBehaviour() => null;
}
