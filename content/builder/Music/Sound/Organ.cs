namespace Content.Music;

/// <summary>Drawbar organ: eight sines, a key click and a turning loudspeaker.</summary>
public sealed record Organ(float Attack, float Release) : Instrument
{
    static readonly float[] Pipes = [.5f, 1, 1.5f, 2, 3, 4, 6, 8], Drawn = [.5f, .9f, .3f, .7f, .35f, .25f, .12f, .1f];

    public override float Tail => Release;

    public override void Play(Tone note)
    {
        for (int k = 0; k < Pipes.Length && note.Hertz * Pipes[k] < 16000; k++) Ringing.Add(note, note.Hertz * Pipes[k], 1e6, Drawn[k], 1, 0);
        float phase = note.Noise.Share();
        for (int i = 0; i < note.Length; i++)
        {
            float click = i < 400 ? .3f * Waves.Sine(note.Hertz * 6 * i / Tone.Rate) * (1 - i / 400f) : 0;
            float gate = i < note.Held ? Math.Min(1, i / (Attack * Tone.Rate)) : Math.Max(0, 1 - (i - note.Held) / (Release * Tone.Rate));
            float turning = .2f * Waves.Sine(6.2f * i / Tone.Rate + phase), x = (note.Left[i] + click) * gate * note.Velocity * .25f;
            note.Left[i] = x * (1 + turning);
            note.Right[i] = x * (1 - turning);
        }
    }
}
