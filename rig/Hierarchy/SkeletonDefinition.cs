namespace Tavit;

/// <summary>What a bone is in every human body, whatever a skeleton calls it.</summary>
public enum HumanBone
{
    Hips, LeftUpperLeg, RightUpperLeg, LeftLowerLeg, RightLowerLeg, LeftFoot, RightFoot, Spine, Chest, Neck, Head,
    LeftShoulder, RightShoulder, LeftUpperArm, RightUpperArm, LeftLowerArm, RightLowerArm, LeftHand, RightHand, LeftToes, RightToes, LeftEye, RightEye, Jaw,
    LeftThumbProximal, LeftThumbIntermediate, LeftThumbDistal, LeftIndexProximal, LeftIndexIntermediate, LeftIndexDistal,
    LeftMiddleProximal, LeftMiddleIntermediate, LeftMiddleDistal, LeftRingProximal, LeftRingIntermediate, LeftRingDistal,
    LeftLittleProximal, LeftLittleIntermediate, LeftLittleDistal,
    RightThumbProximal, RightThumbIntermediate, RightThumbDistal, RightIndexProximal, RightIndexIntermediate, RightIndexDistal,
    RightMiddleProximal, RightMiddleIntermediate, RightMiddleDistal, RightRingProximal, RightRingIntermediate, RightRingDistal,
    RightLittleProximal, RightLittleIntermediate, RightLittleDistal,
    UpperChest,
}

/// <summary>The names of a skeleton's bones: a line for each, with what it is and what it's called.</summary>
public sealed class SkeletonDefinition
{
    static SkeletonDefinition? usual;

    readonly OrderedDictionary<string, string> names = [];
    /// <summary>By <see cref="HumanBone"/>: asked for in every frame.</summary>
    readonly string[] bones;

    SkeletonDefinition(string configurationText)
    {
        foreach (string line in configurationText.Split('\r', '\n'))
            if (line.Trim().Split(' ', '\t') is [var part, var name, ..]) names[part] = name;
        bones = [.. Enum.GetNames<HumanBone>().Select(part => names.GetValueOrDefault(part) ?? "")];
        SpineBones = [.. new[] { HumanBone.Spine, HumanBone.Chest, HumanBone.UpperChest }.Select(GetBoneName).Where(name => name != "")];
    }

    /// <summary>The one that all instructors share. Tools that run without the game's content set it.</summary>
    public static SkeletonDefinition Usual
    {
        get => usual ??= LoadDefaultSkeleton() ?? throw new FileNotFoundException("The game ships no \"SkeletonDefinition\".");
        set => usual = value;
    }

    public static SkeletonDefinition? LoadDefaultSkeleton() => LoadFromConfiguration(Resources.Load<string>("SkeletonDefinition"));

    public static SkeletonDefinition? LoadFromConfiguration(string? configurationText) =>
        string.IsNullOrEmpty(configurationText) ? null : new(configurationText);

    /// <summary>From the hips upwards.</summary>
    public IReadOnlyList<string> SpineBones { get; }

    public string BottomSpine => SpineBones[0];

    public string TopSpine => SpineBones[^1];

    public IReadOnlyList<string> AllBones => [.. names.Values.Where(name => name != "")];

    /// <summary>"" for a bone that this skeleton lacks.</summary>
    public string GetBoneName(HumanBone boneIndicator) => bones[(int)boneIndicator];

    public Transform? GetBone(SceneObject rootObject, HumanBone boneIndicator) =>
        GetBoneName(boneIndicator) is { Length: > 0 } name ? rootObject.FindChildByName(name) : null;
}
