namespace Tavit;

/// <summary>Plays small animations one after the other beside what the body does. Derived classes show them.</summary>
public abstract class SubAnimControllerBase<T> : Component where T : AnimationBase
{
    /// <summary>All that it can play.</summary>
    [Authored] public T[] animationAssets = [];
    [Authored] public string initialAnimation = "";
    [Authored] public CurveWrap initialAnimationWrapMode = CurveWrap.Loop;

    readonly Queue<(T Animation, CurveWrap WrapMode)> animationQueue = [];

    /// <summary>Seconds.</summary>
    public float AnimationTime { get; set; }

    public float Speed { get; set; } = 1;

    public bool IsPlaying => animationQueue.Count > 0;

    public float NormalizedTime
    {
        get => CurrentAnimation is { } animation ? AnimationTime / animation.length : 0;
        set => AnimationTime = value * (CurrentAnimation?.length ?? 0);
    }

    protected T? CurrentAnimation => animationQueue.TryPeek(out var head) ? head.Animation : null;

    protected override void OnStarted()
    {
        if (initialAnimation != "") Play(initialAnimation, initialAnimationWrapMode);
    }

    /// <summary>Begins at once; whatever played or waited is forgotten.</summary>
    /// <returns>False, and nothing changes, when there is no such animation.</returns>
    public bool Play(string animationName, CurveWrap wrapMode = default)
    {
        if (Find(animationName) == null) return false;
        Stop();
        return PlayQueued(animationName, wrapMode);
    }

    /// <summary>Begins when everything before it has ended; a loop never does.</summary>
    public bool PlayQueued(string animationName, CurveWrap wrapMode = default)
    {
        if (Find(animationName) is not { } animation) return false;
        animationQueue.Enqueue((animation, wrapMode));
        if (animationQueue.Count == 1) Begin();
        return true;
    }

    public void Stop() => animationQueue.Clear();

    /// <summary>A loop that loses its mode comes to its end.</summary>
    public void SetCurrentAnimationWrapMode(CurveWrap wrapMode)
    {
        if (CurrentAnimation is { } animation) animation.wrapMode = wrapMode;
    }

    /// <summary>To be called once in a frame.</summary>
    protected void AdvanceAnimationQueue()
    {
        if (CurrentAnimation is not { } animation) return;
        AnimationTime += Time.Delta * Speed;
        if (animation.wrapMode == CurveWrap.Loop || AnimationTime < animation.length) return;
        animationQueue.Dequeue();
        Begin();
    }

    void Begin()
    {
        AnimationTime = 0;
        if (animationQueue.TryPeek(out var head)) head.Animation.wrapMode = head.WrapMode;
    }

    T? Find(string animationName) => Array.Find(animationAssets, animation => animation.Name == animationName);
}
