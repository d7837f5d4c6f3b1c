namespace Vemlo;

/// <summary>How a prop moves along with a talk motion.</summary>
[MasterTable("talk_prop_animations")]
public sealed record TalkPropAnimation(
    long Id = 0,
    long TalkAnimationId = 0,
    long PropId = 0,
    bool HasLoopAnimation = false,
    string? AnimationClipName = null,
    string? AssetAddress = null);
