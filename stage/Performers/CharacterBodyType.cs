/*
 * Names the parts of a body that authored data can refer to and turns each into the name of a
 * skeleton node. GetJointName looks in Joints first, whose bones get their names from the usual
 * skeleton, and then in Points, which holds node names directly. Each part of the enum stands in
 * exactly one of the two maps, so a new part needs an entry as well, or its lookup ends in null.
 */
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
    /// <summary>
    /// Fingers count on in tens from 21: the joint ends in 1 and its tip in 2, so RightHandMiddle
    /// is 61 and its tip 62.
    /// </summary>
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
    /// <summary>
    /// A joint is found through the bone that begins there: the elbow through the lower arm, the
    /// knee through the lower leg. Index and middle finger use their intermediate bone and the
    /// thumb its distal one, not the first bone of the finger.
    /// </summary>
    static readonly Dictionary<CharacterBodyType, HumanBone> Joints = new()
    {
        [CharacterBodyType.Head] = HumanBone.Head, [CharacterBodyType.Hip] = HumanBone.Hips,
        [CharacterBodyType.LeftUpperArm] = HumanBone.LeftUpperArm, [CharacterBodyType.RightUpperArm] = HumanBone.RightUpperArm,
        [CharacterBodyType.LeftElbow] = HumanBone.LeftLowerArm, [CharacterBodyType.RightElbow] = HumanBone.RightLowerArm,
        [CharacterBodyType.LeftHand] = HumanBone.LeftHand, [CharacterBodyType.RightHand] = HumanBone.RightHand,
        [CharacterBodyType.LeftUpperLeg] = HumanBone.LeftUpperLeg, [CharacterBodyType.RightUpperLeg] = HumanBone.RightUpperLeg,
        [CharacterBodyType.LeftKnee] = HumanBone.LeftLowerLeg, [CharacterBodyType.RightKnee] = HumanBone.RightLowerLeg,
        [CharacterBodyType.LeftFoot] = HumanBone.LeftFoot, [CharacterBodyType.RightFoot] = HumanBone.RightFoot,
        [CharacterBodyType.LeftToes] = HumanBone.LeftToes, [CharacterBodyType.RightToes] = HumanBone.RightToes,
        [CharacterBodyType.LeftHandIndex] = HumanBone.LeftIndexIntermediate, [CharacterBodyType.RightHandIndex] = HumanBone.RightIndexIntermediate,
        [CharacterBodyType.LeftHandMiddle] = HumanBone.LeftMiddleIntermediate, [CharacterBodyType.RightHandMiddle] = HumanBone.RightMiddleIntermediate,
        [CharacterBodyType.LeftHandThumb] = HumanBone.LeftThumbDistal, [CharacterBodyType.RightHandThumb] = HumanBone.RightThumbDistal,
    };

    /// <summary>These are no bones.</summary>
    static readonly Dictionary<CharacterBodyType, string> Points = new()
    {
        [CharacterBodyType.LookPivot] = "Look Pivot",
        [CharacterBodyType.LeftHandIndexTip] = "LeftHandIndex4_end", [CharacterBodyType.RightHandIndexTip] = "RightHandIndex4_end",
        [CharacterBodyType.LeftHandMiddleTip] = "LeftHandMiddle4_end", [CharacterBodyType.RightHandMiddleTip] = "RightHandMiddle4_end",
        [CharacterBodyType.LeftHandThumbTip] = "LeftHandThumb4_end", [CharacterBodyType.RightHandThumbTip] = "RightHandThumb4_end",
    };

    /// <summary>The node of the skeleton that is meant.</summary>
    public static string? GetJointName(CharacterBodyType bodyType) =>
        Joints.TryGetValue(bodyType, out var bone) ? SkeletonDefinition.Usual.GetBoneName(bone) : Points.GetValueOrDefault(bodyType);
}
