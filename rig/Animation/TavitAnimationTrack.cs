namespace Tavit.Legacy;

/// <summary>An animation and how far it has come, by itself or in step with the body.</summary>
public sealed class TavitAnimationTrack<T> where T : AnimationBase
{
    const float ShortestRound = 1e-4f;

    IAnimationSyncSource? synchedAnimation;
    bool isLooping;

    public T? animation { get; private set; }

    /// <summary>Seconds.</summary>
    public float currentTime { get; set; }

    /// <summary>It ran by itself and stands at its last moment.</summary>
    bool HasEnded => animation != null && synchedAnimation == null && !isLooping && currentTime >= animation.length;

    /// <summary>Begins a new animation; one that still plays goes on.</summary>
    /// <param name="syncSource">It begins, ends and loops with the body; without one it runs by itself.</param>
    public void Play(T newAnimation, IAnimationSyncSource? syncSource, bool looping = false)
    {
        synchedAnimation = syncSource;
        if (animation == newAnimation && !HasEnded) return;
        (animation, isLooping, currentTime) = (newAnimation, looping, 0);
    }

    public void Stop() => animation = null;

    /// <summary>From here on it runs by itself.</summary>
    public void StopSyncing() => synchedAnimation = null;

    public void Update(float deltaTime)
    {
        if (animation == null) return;
        float time = synchedAnimation?.Time ?? currentTime + deltaTime, length = synchedAnimation?.Length ?? animation.length;
        if (time > length && (synchedAnimation == null ? isLooping : synchedAnimation.WrapMode == CurveWrap.Loop))
        {
            length = MathF.Max(length, ShortestRound);
            time -= length * (MathF.Ceiling(time / length) - 1);
        }
        currentTime = MathF.Min(time, length);
    }
}
