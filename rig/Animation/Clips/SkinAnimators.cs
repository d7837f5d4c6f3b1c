namespace Tavit.Legacy;

/// <summary>Plays clips on the animator of a figure by their names; of two with one name, the later one counts.</summary>
public abstract class ClipSkinAnimator(Animator animator) : ISkinAnimator
{
    protected readonly Animator animator = animator;
    protected readonly Dictionary<string, AnimationClip> clips = [];

    public abstract int LayerCount { get; }

    public abstract IAnimationSyncSource? GetSyncSource(int layer);

    public abstract bool Play(int layer, string animationName, CurveWrap wrapMode, float crossFadeTime);

    public abstract void Stop(int layer);

    public virtual void Update() { }

    public IReadOnlyCollection<string> GetAnimationNames() => clips.Keys;

    public virtual void AddAnimationSet(CharaAnimationSet set)
    {
        foreach (var clip in set.Clips) clips[clip.Name] = clip;
    }

    public virtual void RemoveAllAnimations() => clips.Clear();

    /// <summary>It still moves the figure: nothing else has taken its place, and it has not come to its end.</summary>
    protected bool IsPlaying(ClipState? state, AnimationClip clip) =>
        state is { IsCurrent: true } && state.Clip == clip && animator.Playing.Contains(state) && (state.Loops || state.NormalizedTime < 1);
}

/// <summary>Clips in layers: one over the other, and each fades into the next of its layer.</summary>
public sealed class LegacySkinAnimator(Animator animator, int layerCount) : ClipSkinAnimator(animator)
{
    readonly ClipSyncSource[] syncSourceLayers = [.. Enumerable.Range(0, layerCount).Select(_ => new ClipSyncSource())];

    public override int LayerCount => syncSourceLayers.Length;

    public override IAnimationSyncSource? GetSyncSource(int layer) => Source(layer);

    public override bool Play(int layer, string animationName, CurveWrap wrapMode, float crossFadeTime)
    {
        if (Source(layer) is not { } source || !clips.TryGetValue(animationName, out var clip)) return false;
        // What plays already goes on; anything else begins.
        if (!IsPlaying(source.State, clip)) source.State = animator.Play(clip, crossFadeTime, layer);
        source.WrapMode = wrapMode;
        return true;
    }

    public override void Stop(int layer)
    {
        if (Source(layer) is not { State: not null } source) return;
        animator.Stop(layer);
        (source.State, source.SyncSource) = (null, null);
    }

    public override void Update()
    {
        foreach (var source in syncSourceLayers)
            if (source.SyncSource is { } other) source.Time = other.Time;
    }

    ClipSyncSource? Source(int layer) => (uint)layer < LayerCount ? syncSourceLayers[layer] : null;
}

/// <summary>The named states of an animator. Whether they loop and how they follow each other is written there.</summary>
public sealed class StateMachineSkinAnimator(Animator animator) : ClipSkinAnimator(animator)
{
    readonly ClipSyncSource syncSource = new();

    public override int LayerCount => 1;

    public override IAnimationSyncSource? GetSyncSource(int layer) => syncSource;

    public override bool Play(int layer, string animationName, CurveWrap wrapMode, float crossFadeTime)
    {
        if (!clips.TryGetValue(animationName, out var clip)) return false;
        if (!IsPlaying(syncSource.State, clip)) syncSource.State = animator.Play(animationName);
        return true;
    }

    public override void Stop(int layer)
    {
        animator.Stop(0);
        syncSource.State = null;
    }

    /// <summary>One set at a time: its states replace those of the one before.</summary>
    public override void AddAnimationSet(CharaAnimationSet set)
    {
        RemoveAllAnimations();
        animator.States = set.animatorController;
        foreach (var state in animator.States) clips[state.Name] = state.Clip;
    }

    public override void RemoveAllAnimations()
    {
        base.RemoveAllAnimations();
        animator.States = [];
        Stop(0);
    }
}

/// <summary>One clip at a time, without fades. Each goes on where it was left.</summary>
public sealed class ClipGraphSkinAnimator(Animator animator) : ClipSkinAnimator(animator)
{
    readonly Dictionary<AnimationClip, double> times = [];
    readonly ClipSyncSource syncSource = new();

    public override int LayerCount => 1;

    public override IAnimationSyncSource? GetSyncSource(int layer) => layer == 0 ? syncSource : null;

    public override bool Play(int layer, string animationName, CurveWrap wrapMode, float crossFadeTime)
    {
        if (layer != 0 || !clips.TryGetValue(animationName, out var clip)) return false;
        if (IsPlaying(syncSource.State, clip)) return true;
        Leave();
        syncSource.State = animator.Play(clip);
        syncSource.State.Time = times.GetValueOrDefault(clip);
        syncSource.WrapMode = wrapMode;
        return true;
    }

    public override void Stop(int layer)
    {
        Leave();
        animator.Stop(0);
    }

    /// <summary>A clip that was seen to its end begins anew next time.</summary>
    void Leave()
    {
        if (syncSource.State is { } left) times[left.Clip] = left.Loops || left.NormalizedTime < 1 ? left.Time : 0;
        syncSource.State = null;
    }

    public override void RemoveAllAnimations()
    {
        base.RemoveAllAnimations();
        syncSource.State = null;
    }
}
