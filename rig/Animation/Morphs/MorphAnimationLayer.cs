namespace Tavit.Legacy;

/// <summary>Plays one animation of a face and lets those before fade out.</summary>
/// <param name="objectCount">How many meshes the face has.</param>
public sealed class MorphAnimationLayer(int objectCount)
{
    /// <summary>Where a fading animation is given up.</summary>
    const float LeastWeight = .001f;

    public sealed class Slot
    {
        public readonly TavitAnimationTrack<MorphAnimation> Track = new();
        public float Weight { get; internal set; }
        internal bool IsFadingOut;
        /// <summary>What it had when it began to fade out.</summary>
        internal float FadedFrom;
    }

    /// <summary>As many as have ever been seen at once; empty ones are used again.</summary>
    public List<Slot> tracks { get; } = [new(), new()];

    public float weight = 1;
    /// <summary>How much the layer has to say about each mesh.</summary>
    public readonly float[] objectWeights = [.. Enumerable.Repeat(1f, objectCount)];
    public bool isPaused;
    /// <summary>What others are told about the time; the animation itself runs on.</summary>
    public float? overriddenAnimationTime;

    int mainTrackIndex;
    float fadeTimeRemaining, fadeWeightPerSecond;

    public MorphAnimation? GetActiveAnimation() => tracks[mainTrackIndex].Track.animation;

    public float GetAnimationTime() => overriddenAnimationTime ?? tracks[mainTrackIndex].Track.currentTime;

    public void SetAnimationTime(float newTime)
    {
        if (overriddenAnimationTime != null) overriddenAnimationTime = newTime;
        tracks[mainTrackIndex].Track.currentTime = newTime;
    }

    public void CrossFadeAnimation(MorphAnimation animation, float crossFadeTime, IAnimationSyncSource? syncSource, bool looping)
    {
        FadeOutAnimation(crossFadeTime);
        mainTrackIndex = tracks.FindIndex(static slot => slot.Track.animation == null);
        if (mainTrackIndex < 0)
        {
            mainTrackIndex = tracks.Count;
            tracks.Add(new());
        }
        var slot = tracks[mainTrackIndex];
        Empty(slot);
        slot.Track.Play(animation, syncSource, looping);
    }

    public void FadeOutAnimation(float fadeOutTime)
    {
        foreach (var slot in tracks)
        {
            (slot.IsFadingOut, slot.FadedFrom) = (true, slot.Weight);
            // The body may be in another clip by now.
            slot.Track.StopSyncing();
        }
        (fadeTimeRemaining, fadeWeightPerSecond) = (fadeOutTime, 1 / MathF.Max(fadeOutTime, 1e-4f));
    }

    public void StopAnimation()
    {
        foreach (var slot in tracks) Empty(slot);
    }

    public void Update(float deltaTime)
    {
        if (isPaused || deltaTime < 1e-5f) return;
        bool isFading = fadeTimeRemaining > 0;
        fadeTimeRemaining -= deltaTime;
        foreach (var slot in tracks)
        {
            if (slot.Track.animation == null) continue;
            slot.Track.Update(deltaTime);
            float step = isFading ? fadeWeightPerSecond * deltaTime : 1;
            // All that fade out together make room for what comes in, no more.
            slot.Weight = Math.Clamp(slot.Weight + (slot.IsFadingOut ? -step * slot.FadedFrom : step), 0, 1);
            if (slot.IsFadingOut && slot.Weight <= LeastWeight) Empty(slot);
        }
    }

    static void Empty(Slot slot)
    {
        slot.Track.Stop();
        (slot.Weight, slot.IsFadingOut) = (0, false);
    }
}
