namespace Tavit.Legacy;

/// <summary>An animation of a face that belongs to no layer; it comes and goes softly, at a pace of its own.</summary>
public sealed class MorphAnimationInstance
{
    /// <summary>Blends are given in frames of this length.</summary>
    const float InversePlaybackFrameRate = 1 / 60f;

    readonly TavitAnimationTrack<MorphAnimation> track = new();
    float timeScale, blendDuration, blendTimeRemaining, blendedFrom;
    bool isLooping;

    public MorphAnimation? Animation => track.animation;

    /// <summary>Seconds.</summary>
    public float CurrentTime => track.currentTime;

    public float Weight { get; private set; }

    public bool IsFadingOut { get; private set; }

    public bool IsPlaying => Animation != null && !IsFadingOut && (isLooping || CurrentTime < Animation.length);

    /// <param name="blendTime">Frames.</param>
    public void SetAnimation(MorphAnimation animation, float blendTime, bool looping, IAnimationSyncSource? syncSource = null, float newTimeScale = 1)
    {
        track.Stop();
        track.Play(animation, syncSource, looping);
        (isLooping, timeScale) = (looping, newTimeScale);
        Blend(0, blendTime * InversePlaybackFrameRate, isOut: false);
    }

    /// <summary>However little of it is seen so far, it becomes less from here on.</summary>
    /// <param name="fadeTime">Seconds.</param>
    public void FadeOut(float fadeTime) => Blend(Weight, fadeTime, isOut: true);

    void Blend(float from, float seconds, bool isOut)
    {
        (blendedFrom, blendDuration, blendTimeRemaining, IsFadingOut) = (from, seconds, seconds, isOut);
        Weight = seconds > 0 ? from : isOut ? 0 : 1;
    }

    public void Update(float deltaTime)
    {
        float passed = deltaTime * timeScale;
        if (blendTimeRemaining > 0)
        {
            blendTimeRemaining -= passed;
            Weight = float.Lerp(IsFadingOut ? 0 : 1, blendedFrom, Math.Clamp(blendTimeRemaining / blendDuration, 0, 1));
        }
        track.Update(passed);
    }
}
