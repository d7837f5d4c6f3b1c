namespace Vemlo;

/// <summary>A motion for talking, known to all lines by the name in <see cref="Motion"/>.</summary>
/// <param name="HasLoopAnimation">After the clip "_1" the clip "_2" repeats.</param>
/// <param name="AssetAddress">The clips' address without "_1" and "_2".</param>
[MasterTable("talk_animations")]
public sealed record TalkAnimation(
    long Id = 0,
    string? Name = null,
    string? Motion = null,
    bool HasLoopAnimation = false,
    string? AnimationClipName = null,
    string? AssetAddress = null);
