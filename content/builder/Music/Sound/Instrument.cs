namespace Content.Music;

/// <summary>A recipe that turns one note into sound. Widths are in cents, times in seconds.</summary>
public abstract record Instrument
{
    /// <summary>How it sounds against what is written.</summary>
    public int Octave { get; init; }

    /// <summary>Middle of the range where it sounds natural as a soloist (MIDI pitch).</summary>
    public int Register { get; init; } = 73;

    /// <summary>Fixed tone curve in dB at 63, 125, 250, 500 Hz, 1, 2, 4 and 8 kHz.</summary>
    public float[] ToneCurve { get; init; } = [];

    /// <summary>Correction of its place in the mix in dB, for sounds that fill a region more than their loudness tells.</summary>
    public float Trim { get; init; }

    /// <summary>Seconds from the start to the moment that the ear takes for the beginning; it belongs on the beat.</summary>
    public float Early { get; init; }

    /// <summary>Two voices that wander against each other.</summary>
    public bool Chorus { get; init; }

    /// <summary>Notes that touch slide into each other.</summary>
    public bool Slurs { get; init; }

    /// <summary>Seconds that it goes on after the key was released.</summary>
    public abstract float Tail { get; }

    /// <summary>Seconds of a note that is held for the given time.</summary>
    public virtual float Lasts(float held) => held + Tail + .03f;

    public abstract void Play(Tone note);
}
