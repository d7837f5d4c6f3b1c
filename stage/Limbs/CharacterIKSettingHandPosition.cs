namespace DALU2.Live.Character;

/// <summary>A hand keeps its way to a target, as long as its owner's arms; the target may grow with another performer.</summary>
public sealed class CharacterIKSettingHandPosition : CharacterIKSetting
{
    public enum PositionType
    {
        Normal = 0,
        OtherCharacter = 1,
        /// <summary>From where the hand is now.</summary>
        Offset = 2,
    }

    [Authored] Transform? _normalSizeHandPosition, _normalSizeTargetPosition, _otherCharacterNormalSizeBasePosition;
    [Authored] PositionType _positionType;
    [Authored] int _otherCharacterIndex;

    public override LimbTarget ComputePositionAndRotation(in Limb limb) =>
        new(Place(_positionType, in limb, _normalSizeHandPosition, _normalSizeTargetPosition, _otherCharacterNormalSizeBasePosition,
            limb.Branch.CharacterManager.GetCharacterView(_otherCharacterIndex)?.CurrentBodyScale ?? 1), limb.End.Rotation);

    /// <param name="start">From here the target grows with the other one.</param>
    internal static Vector3 Place(PositionType type, in Limb limb, Transform? hand, Transform? target, Transform? start, float othersScale)
    {
        var held = hand.Alive()?.Position ?? limb.End.Position;
        var aim = target.Alive()?.Position ?? held;
        var way = (held - aim) * limb.Scale;
        if (type == PositionType.Offset) return limb.End.Position - way;
        if (type != PositionType.OtherCharacter || start.Alive() is not { Position: var origin }) return aim + way;
        return origin + (aim - origin) * othersScale + way;
    }
}

/// <summary>A hand stays at the headset. Without one it does what the animation wants.</summary>
public sealed class CharacterIKSettingIntercom : CharacterIKSetting
{
    [Authored] Transform? _normalSizeHandPosition, _normalSizeIntercomPosition;

    public override LimbTarget ComputePositionAndRotation(in Limb limb)
    {
        if (limb.View.IntercomTarget is not { } headset || _normalSizeHandPosition.Alive() is not { } hand
            || _normalSizeIntercomPosition.Alive() is not { } usual) return new(limb.End.Position, limb.End.Rotation);
        return new(headset.Position + (hand.Position - usual.Position) * limb.Scale, limb.End.Rotation);
    }
}
