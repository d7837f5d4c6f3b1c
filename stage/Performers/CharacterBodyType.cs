namespace DALU2.Live.Character;

/// <summary>A part of a performer's body. The numbers stand in authored data.</summary>
public enum CharacterBodyType
{
    Head = 0,
    Hip = 1,
    LeftHand = 2,
    LeftElbow = 3,
    LeftToes = 4,
    LeftFoot = 5,
    LeftKnee = 6,
    RightHand = 7,
    RightElbow = 8,
    RightToes = 9,
    RightFoot = 10,
    RightKnee = 11,
    LeftUpperArm = 12,
    RightUpperArm = 13,
    /// <summary>Between the eyes.</summary>
    LookPivot = 14,
    LeftUpperLeg = 15,
    RightUpperLeg = 16,
    LeftHandIndex = 21,
    LeftHandIndexTip = 22,
    LeftHandMiddle = 31,
    LeftHandMiddleTip = 32,
    LeftHandThumb = 41,
    LeftHandThumbTip = 42,
    RightHandIndex = 51,
    RightHandIndexTip = 52,
    RightHandMiddle = 61,
    RightHandMiddleTip = 62,
    RightHandThumb = 71,
    RightHandThumbTip = 72,
}

public static class CharacterUtil
{
    static readonly Dictionary<CharacterBodyType, string> JointNames = new()
    {
        [CharacterBodyType.Head] = "Head", [CharacterBodyType.Hip] = "Hips", [CharacterBodyType.LookPivot] = "Look Pivot",
        [CharacterBodyType.LeftUpperArm] = "LeftArm", [CharacterBodyType.RightUpperArm] = "RightArm",
        [CharacterBodyType.LeftElbow] = "LeftForeArm", [CharacterBodyType.RightElbow] = "RightForeArm",
        [CharacterBodyType.LeftHand] = "LeftHand", [CharacterBodyType.RightHand] = "RightHand",
        [CharacterBodyType.LeftUpperLeg] = "LeftUpLeg", [CharacterBodyType.RightUpperLeg] = "RightUpLeg",
        [CharacterBodyType.LeftKnee] = "LeftLeg", [CharacterBodyType.RightKnee] = "RightLeg",
        [CharacterBodyType.LeftFoot] = "LeftFoot", [CharacterBodyType.RightFoot] = "RightFoot",
        [CharacterBodyType.LeftToes] = "LeftToeBase", [CharacterBodyType.RightToes] = "RightToeBase",
        [CharacterBodyType.LeftHandIndex] = "LeftHandIndex2", [CharacterBodyType.RightHandIndex] = "RightHandIndex2",
        [CharacterBodyType.LeftHandIndexTip] = "LeftHandIndex4_end", [CharacterBodyType.RightHandIndexTip] = "RightHandIndex4_end",
        [CharacterBodyType.LeftHandMiddle] = "LeftHandMiddle2", [CharacterBodyType.RightHandMiddle] = "RightHandMiddle2",
        [CharacterBodyType.LeftHandMiddleTip] = "LeftHandMiddle4_end", [CharacterBodyType.RightHandMiddleTip] = "RightHandMiddle4_end",
        [CharacterBodyType.LeftHandThumb] = "LeftHandThumb3", [CharacterBodyType.RightHandThumb] = "RightHandThumb3",
        [CharacterBodyType.LeftHandThumbTip] = "LeftHandThumb4_end", [CharacterBodyType.RightHandThumbTip] = "RightHandThumb4_end",
    };

    /// <summary>The node of the skeleton that is meant.</summary>
    public static string? GetJointName(CharacterBodyType bodyType) => JointNames.GetValueOrDefault(bodyType);
}
