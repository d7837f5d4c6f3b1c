namespace DALU2.Live.Character;

/// <summary>Hands of several performers meet. The meeting point rises and sinks with their sizes, and each comes to it on his own way.</summary>
public abstract class CharacterIKGroupSetting : CharacterIKSetting
{
    /// <summary>One hand, and where it is among men of the usual size.</summary>
    public sealed class CharacterData
    {
        [Authored] public int CharacterIndex;
        [Authored] public CharacterBodyType BodyType;
        /// <summary>From here another performer's target grows with him.</summary>
        [Authored] public Transform? BasePosition;
        [Authored] public Transform? HandPosition;
        /// <summary>What the hand touches.</summary>
        [Authored] public Transform? TargetPosition;

        internal Vector3 Hand => HandPosition.Alive()?.Position ?? Target;

        internal Vector3 Target => TargetPosition.Alive()?.Position ?? default;
    }

    [Authored] public List<CharacterData> _characterDatas = [];
    /// <summary>How much the taller ones count; the smaller ones have the rest.</summary>
    [Authored] public float _characterScaleWeight = .5f;

    protected static float ScaleOf(in Limb limb, CharacterData data) =>
        limb.Branch.CharacterManager.GetCharacterView(data.CharacterIndex)?.CurrentBodyScale ?? 1;

    protected float ComputeAverageScale(in Limb limb)
    {
        float sum = 0;
        foreach (var data in _characterDatas) sum += ScaleOf(in limb, data);
        return sum / _characterDatas.Count;
    }

    protected float ComputeWeightedScale(in Limb limb)
    {
        float average = ComputeAverageScale(in limb), sum = 0, weights = 0;
        foreach (var data in _characterDatas)
        {
            float scale = ScaleOf(in limb, data), weight = scale < average ? 1 - _characterScaleWeight : _characterScaleWeight;
            (sum, weights) = (sum + scale * weight, weights + weight);
        }
        return weights > 0 ? sum / weights : average;
    }

    protected static Vector3 Raise(in Limb limb, Vector3 place, float scale) => place with { Y = limb.FloorHeight + (place.Y - limb.FloorHeight) * scale };

    /// <summary>Where a hand has to be to touch the meeting point.</summary>
    protected Vector3 Shake(in Limb limb, CharacterData data) =>
        Raise(in limb, data.Target, ComputeWeightedScale(in limb)) + (data.Hand - data.Target) * ScaleOf(in limb, data);

    /// <summary>How far a small man's hand sinks that lies on a larger one's.</summary>
    protected static float Lower(float factor, float ratio) => ratio < 1 ? -factor * (1 - ratio) / (ratio * ratio) : 0;

    /// <summary>A pile of hands comes down to a small man at its top.</summary>
    protected static Vector3 Gather(in Limb limb, Vector3 place, float topScale, float factor) =>
        topScale < 1 ? Raise(in limb, place, 1 + (topScale - 1) * factor) : place;

    protected CharacterData? FindFirst(int characterIndex)
    {
        foreach (var data in _characterDatas)
            if (data.CharacterIndex == characterIndex) return data;
        return null;
    }

    protected CharacterData? FindLast(int characterIndex)
    {
        for (int i = _characterDatas.Count - 1; i >= 0; i--)
            if (_characterDatas[i].CharacterIndex == characterIndex) return _characterDatas[i];
        return null;
    }

    /// <summary>A performer who isn't among them keeps his pose.</summary>
    protected static LimbTarget Stay(in Limb limb) => new(limb.End.Position, limb.End.Rotation);

    protected static Quaternion RotationOf(in Limb limb, CharacterData data) =>
        Limb.Find(limb.Branch, data.CharacterIndex, data.BodyType)?.End.Rotation ?? limb.End.Rotation;
}

/// <summary>All ways in which hands can meet.</summary>
public sealed class CharacterIKSettingStandard : CharacterIKGroupSetting
{
    public enum SettingType
    {
        // One hand; the second entry is another performer
        HandPositionNormal = 0,
        HandPositionOffset = 10,
        HandPositionOtherCharacter = 20,
        /// <summary>One on top of the other.</summary>
        HandCross = 30,
        HandGathering = 40,
        HandShake = 50,
    }

    [Authored] public SettingType _settingType = SettingType.HandPositionOtherCharacter;
    /// <summary>How far a small man brings the pile down.</summary>
    [Authored] public float _topSmallCharacterFactor;

    // Both hands turn about one of them when its owner is smaller or larger than the others.
    [Authored] public bool _enableHandShakeRotationAdjustment;
    [Authored] public int _handShakeRotationAxisCharacterIndex;
    /// <summary>Degrees for a tenth.</summary>
    [Authored] public float _handShakeRotationAdjustmentSmall, _handShakeRotationAdjustmentLarge;

    public override LimbTarget ComputePositionAndRotation(in Limb limb)
    {
        if (_characterDatas.Count == 0) return Stay(in limb);
        CharacterData first = _characterDatas[0], second = _characterDatas.Count > 1 ? _characterDatas[1] : first;
        if (_settingType < SettingType.HandCross)
        {
            var hand = Limb.Find(limb.Branch, first.CharacterIndex, first.BodyType) ?? limb;
            var type = _settingType switch
            {
                SettingType.HandPositionNormal => CharacterIKSettingHandPosition.PositionType.Normal,
                SettingType.HandPositionOffset => CharacterIKSettingHandPosition.PositionType.Offset,
                _ => CharacterIKSettingHandPosition.PositionType.OtherCharacter,
            };
            return new(CharacterIKSettingHandPosition.Place(type, in hand, first.HandPosition, first.TargetPosition, second.BasePosition,
                ScaleOf(in limb, second)), hand.End.Rotation);
        }
        if (FindFirst(limb.CharacterIndex) is not { } own) return Stay(in limb);
        var rotation = RotationOf(in limb, own);
        switch (_settingType)
        {
            case SettingType.HandCross:
                float lower = own == second ? Lower(_topSmallCharacterFactor, ScaleOf(in limb, first) / ScaleOf(in limb, second)) : 0;
                return new(Raise(in limb, own.Hand, ComputeWeightedScale(in limb)) + new Vector3(0, lower, 0), rotation);
            case SettingType.HandGathering:
                return new(Gather(in limb, own.Hand, ScaleOf(in limb, first), _topSmallCharacterFactor), rotation);
        }
        var place = Shake(in limb, own);
        if (!_enableHandShakeRotationAdjustment) return new(place, rotation);
        var (center, turn) = ComputeHandShakeTurn(in limb);
        return new(center + Vector3.Transform(place - center, turn), turn * rotation);
    }

    (Vector3 Center, Quaternion Turn) ComputeHandShakeTurn(in Limb limb)
    {
        var center = Vector3.Zero;
        float weighted = ComputeWeightedScale(in limb);
        foreach (var data in _characterDatas) center += Raise(in limb, data.Target, weighted) / _characterDatas.Count;
        if (FindFirst(_handShakeRotationAxisCharacterIndex) is not { } leader) return (center, Quaternion.Identity);
        float ratio = ScaleOf(in limb, leader) / ComputeAverageScale(in limb);
        float angle = ratio < 1 ? Math.Min((1 - ratio) / .1f, 1) * _handShakeRotationAdjustmentSmall
            : Math.Min(ratio - 1, 1) / .1f * _handShakeRotationAdjustmentLarge;
        return (center, Turn.About(Vector3.Transform(Vector3.UnitZ, RotationOf(in limb, leader)), angle));
    }
}

/// <summary>Hands shake.</summary>
public sealed class CharacterIKSettingHandShake : CharacterIKGroupSetting
{
    public override LimbTarget ComputePositionAndRotation(in Limb limb) =>
        FindLast(limb.CharacterIndex) is { } own ? new(Shake(in limb, own), RotationOf(in limb, own)) : Stay(in limb);
}

/// <summary>Hands lie on each other; the last one on top.</summary>
public sealed class CharacterIKSettingHandVerticalGathering : CharacterIKGroupSetting
{
    [Authored] public float _topCharacterScaleFactor = .3f;

    public override LimbTarget ComputePositionAndRotation(in Limb limb) => FindLast(limb.CharacterIndex) is { } own
        ? new(Gather(in limb, own.Target, ScaleOf(in limb, _characterDatas[^1]), _topCharacterScaleFactor), RotationOf(in limb, own)) : Stay(in limb);
}

/// <summary>Two hands cross; the first one on top.</summary>
public sealed class CharacterIKSettingVerticalCross : CharacterIKGroupSetting
{
    [Authored] public float _upperSmallCharacterFactor = 1;

    public override LimbTarget ComputePositionAndRotation(in Limb limb)
    {
        if (_characterDatas.Count != 2 || FindLast(limb.CharacterIndex) is not { } own) return Stay(in limb);
        float lower = own == _characterDatas[0]
            ? Lower(_upperSmallCharacterFactor, ScaleOf(in limb, _characterDatas[1]) / ScaleOf(in limb, _characterDatas[0])) : 0;
        return new(Raise(in limb, own.Target, ComputeWeightedScale(in limb)) + new Vector3(0, lower, 0), RotationOf(in limb, own));
    }
}
