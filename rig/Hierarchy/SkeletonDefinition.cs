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

    // The names of those that most tools ask for.
    public string HipBone { get => bones[(int)HumanBone.Hips]; set => bones[(int)HumanBone.Hips] = value; }
    public string LeftUpperLeg { get => bones[(int)HumanBone.LeftUpperLeg]; set => bones[(int)HumanBone.LeftUpperLeg] = value; }
    public string LeftLowerLeg { get => bones[(int)HumanBone.LeftLowerLeg]; set => bones[(int)HumanBone.LeftLowerLeg] = value; }
    public string LeftFoot { get => bones[(int)HumanBone.LeftFoot]; set => bones[(int)HumanBone.LeftFoot] = value; }
    public string LeftToes { get => bones[(int)HumanBone.LeftToes]; set => bones[(int)HumanBone.LeftToes] = value; }
    public string RightUpperLeg { get => bones[(int)HumanBone.RightUpperLeg]; set => bones[(int)HumanBone.RightUpperLeg] = value; }
    public string RightLowerLeg { get => bones[(int)HumanBone.RightLowerLeg]; set => bones[(int)HumanBone.RightLowerLeg] = value; }
    public string RightFoot { get => bones[(int)HumanBone.RightFoot]; set => bones[(int)HumanBone.RightFoot] = value; }
    public string RightToes { get => bones[(int)HumanBone.RightToes]; set => bones[(int)HumanBone.RightToes] = value; }
    public string LeftShoulder { get => bones[(int)HumanBone.LeftShoulder]; set => bones[(int)HumanBone.LeftShoulder] = value; }
    public string LeftUpperArm { get => bones[(int)HumanBone.LeftUpperArm]; set => bones[(int)HumanBone.LeftUpperArm] = value; }
    public string LeftLowerArm { get => bones[(int)HumanBone.LeftLowerArm]; set => bones[(int)HumanBone.LeftLowerArm] = value; }
    public string LeftHand { get => bones[(int)HumanBone.LeftHand]; set => bones[(int)HumanBone.LeftHand] = value; }
    public string RightShoulder { get => bones[(int)HumanBone.RightShoulder]; set => bones[(int)HumanBone.RightShoulder] = value; }
    public string RightUpperArm { get => bones[(int)HumanBone.RightUpperArm]; set => bones[(int)HumanBone.RightUpperArm] = value; }
    public string RightLowerArm { get => bones[(int)HumanBone.RightLowerArm]; set => bones[(int)HumanBone.RightLowerArm] = value; }
    public string RightHand { get => bones[(int)HumanBone.RightHand]; set => bones[(int)HumanBone.RightHand] = value; }
    public string Neck { get => bones[(int)HumanBone.Neck]; set => bones[(int)HumanBone.Neck] = value; }
    public string Head { get => bones[(int)HumanBone.Head]; set => bones[(int)HumanBone.Head] = value; }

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
