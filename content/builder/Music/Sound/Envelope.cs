using static System.MathF;

namespace Content.Music;

/// <summary>Rises quickly, decays to a level that it holds. Times are in seconds.</summary>
public struct Envelope(float attack, float decay, float sustain)
{
    readonly float attackStep = 1 - Exp(-1 / (attack * Tone.Rate * .4f)), decayStep = 1 - Exp(-1 / (decay * Tone.Rate * .5f));
    bool decaying;

    public float Value { get; private set; }

    public float Next()
    {
        if (decaying) return Value += (sustain - Value) * decayStep;
        Value += (1.05f - Value) * attackStep;
        if (Value < 1) return Value;
        decaying = true;
        return Value = 1;
    }
}

/// <summary>Falls from 1 to 1/e in the given seconds, and on.</summary>
public struct Fade(float seconds)
{
    readonly float factor = Exp(-1 / (seconds * Tone.Rate));
    float value = 1;

    public float Next()
    {
        float now = value;
        value = now < 1e-9f ? 0 : now * factor;
        return now;
    }
}
