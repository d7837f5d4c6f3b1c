namespace Vemlo;

/// <summary>The clips of a gesture: a start and, for those that go on, a loop.</summary>
public abstract class GestureClips(string address, bool hasLoop)
    : RowAssets<AnimationClip>(hasLoop ? [$"{address}_1", $"{address}_2"] : [$"{address}_1"])
{
    public AnimationClip? StartAnimationClip => this[0];

    public AnimationClip? LoopAnimationClip => hasLoop ? this[1] : null;
}

public sealed class TalkAnimationModel(TalkAnimation talkAnimation)
    : GestureClips(talkAnimation.AssetAddress!, talkAnimation.HasLoopAnimation)
{
    public TalkAnimation TalkAnimation => talkAnimation;
}

/// <summary>How a prop moves along with a gesture.</summary>
public sealed class TalkPropAnimationModel(TalkPropAnimation talkPropAnimation)
    : GestureClips(talkPropAnimation.AssetAddress!, talkPropAnimation.HasLoopAnimation)
{
    public TalkPropAnimation TalkPropAnimation => talkPropAnimation;
}
