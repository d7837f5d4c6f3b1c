namespace Engine;

/// <summary>How much of each Japanese vowel is heard, 0 to 1; what is missing to 1 is silence or a consonant.</summary>
public readonly record struct Vowels(float A, float I, float U, float E, float O)
{
    public float Sum => A + I + U + E + O;

    /// <summary>The same mixture, whose sum is at most 1.</summary>
    public Vowels AtMostWhole => Sum is > 1 and var sum ? new(A / sum, I / sum, U / sum, E / sum, O / sum) : this;
}

/// <summary>Listens to one player and names the vowels that are spoken this moment.</summary>
public sealed class VowelAnalyser
{
    /// <summary>A voice is at its full share this much above the threshold.</summary>
    const float FullVoice = 12;

    // Lips move a little before and after what they form, so three moments count.
    const int Moments = 3, Apart = Sound.Rate / 45;

    /// <summary>Samples of the game's sound that it takes to hear a vowel.</summary>
    public const int Listened = SpeechSpectrum.Length + (Moments - 1) * Apart;

    readonly SpeechSpectrum spectrum = new();
    readonly float[] heard = new float[Listened];
    CuePlayer? player;

    /// <summary>Decibels below which a voice counts as silent.</summary>
    public float SilenceThreshold { get; set; } = -40;

    public void Attach(CuePlayer player) => this.player = player;

    public void Detach() => player = null;

    public Vowels Read()
    {
        if (player?.Latest is not { Settings.Throat: > 0 } playback || !playback.Listen(heard)) return default;
        return Hear(heard, playback.Settings);
    }

    /// <param name="sound">Mono, as the game plays speech.</param>
    /// <param name="speaker">His throat and clarity.</param>
    public Vowels Hear(ReadOnlySpan<float> sound, CueSettings speaker)
    {
        Span<float> weights = stackalloc float[5];
        weights.Clear();
        for (int moment = 0; moment < Moments; moment++)
        {
            float loudness = spectrum.Read(sound.Slice(moment * Apart, SpeechSpectrum.Length), speaker);
            float voice = Math.Clamp((loudness - SilenceThreshold) / FullVoice, 0, 1);
            if (voice > 0) VowelModel.Add(spectrum.Shape, voice / Moments, weights);
        }
        return new(weights[0], weights[1], weights[2], weights[3], weights[4]);
    }
}
