namespace Engine;

/// <summary>A clip that an <see cref="Animator"/> plays, or fades out.</summary>
public sealed class ClipState(AnimationClip clip)
{
    public AnimationClip Clip { get; } = clip;

    /// <summary>Seconds since the clip's start; goes on counting while it loops or holds its last pose.</summary>
    public double Time { get; set; }

    public float Speed { get; set; } = 1;

    /// <summary>At its ends the clip does as it was recorded, unless something else is said here.</summary>
    public CurveWrap Wrap { get; set; }

    public bool Loops => Wrap == CurveWrap.Clamp ? Clip.Loop : Wrap is CurveWrap.Loop or CurveWrap.PingPong;

    /// <summary>Clips of a higher layer lie over those of lower ones, as far as they move the same things.</summary>
    public int Layer { get; internal init; }

    /// <summary>How much of the pose is this clip's, of what later ones of its layer leave.</summary>
    public float Weight { get; internal set; }

    /// <summary>What becomes of the weight.</summary>
    internal Fading Fading { get; set; }

    /// <summary>How long it takes to come in, and to leave.</summary>
    internal float FadeSeconds { get; set; }

    /// <summary>No later clip has taken its place, and its layer hasn't let go of it.</summary>
    public bool IsCurrent => Fading == Fading.In;

    public bool IsPlaying => Speed != 0 && IsCurrent;

    public float NormalizedTime
    {
        get => Clip.Length > 0 ? (float)(Time / Clip.Length) : 1;
        set => Time = value * Clip.Length;
    }

    /// <summary>Called once, when the clip first reaches its end; then forgotten. A loop reaches it after each round.</summary>
    public Action? Ended { get; set; }

    /// <summary>Where in the clip the time lies.</summary>
    internal float LocalTime
    {
        get
        {
            if (Clip.Length <= 0) return 0;
            if (!Loops) return (float)Math.Clamp(Time, 0, Clip.Length);
            double rounds = Math.Floor(Time / Clip.Length), rest = Time - rounds * Clip.Length;
            return (float)(Wrap == CurveWrap.PingPong && rounds % 2 != 0 ? Clip.Length - rest : rest);
        }
    }
}

enum Fading
{
    In,
    /// <summary>A later clip comes in over it. If the covered ones changed among themselves, an older pose would shine through.</summary>
    Covered,
    Out,
}

/// <summary>A clip at a time, as one part of a mixed pose.</summary>
/// <param name="Layer">Parts of a higher layer lie over those of lower ones: what they move, and as far as they count.</param>
public readonly record struct PoseSample(AnimationClip Clip, float Time, float Weight, int Layer = 0);
