namespace Tavit.Legacy;

/// <summary>Plays the clips of animation sets on a figure's body.</summary>
public interface ISkinAnimator
{
    int LayerCount { get; }

    /// <returns>Null for a layer that isn't there.</returns>
    IAnimationSyncSource? GetSyncSource(int layer);

    IReadOnlyCollection<string> GetAnimationNames();

    /// <returns>False, and nothing changes, when there is no such clip or layer.</returns>
    bool Play(int layer, string animationName, CurveWrap wrapMode, float crossFadeTime);

    void Stop(int layer);

    void Update();

    void AddAnimationSet(CharaAnimationSet set);

    void RemoveAllAnimations();
}

/// <summary>For things without a body: nothing can be played.</summary>
public sealed class NullSkinAnimator : ISkinAnimator
{
    readonly ClipSyncSource syncSource = new();

    public int LayerCount => 0;

    public IAnimationSyncSource? GetSyncSource(int layer) => syncSource;

    public IReadOnlyCollection<string> GetAnimationNames() => [];

    public bool Play(int layer, string animationName, CurveWrap wrapMode, float crossFadeTime) => false;

    public void Stop(int layer) { }

    public void Update() { }

    public void AddAnimationSet(CharaAnimationSet set) { }

    public void RemoveAllAnimations() { }
}
