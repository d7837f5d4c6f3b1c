using static System.MathF;

namespace Content.Music;

/// <summary>An instrument without a pitch: a mono stroke at a place of the drum set.</summary>
public abstract record Drum : Instrument
{
    /// <summary>-1 left, 1 right.</summary>
    public float Pan { get; init; }
    /// <summary>The right side hears it a blink later, which makes it wide.</summary>
    public bool Wide { get; init; }
    public float Seconds { get; init; } = .5f;

    public override float Tail => 0;

    public override float Lasts(float held) => Seconds;

    /// <summary>Fills the buffer; the level does not matter.</summary>
    protected abstract void Strike(float[] to, Tone note);

    public override void Play(Tone note)
    {
        float[] stroke = new float[note.Length];
        Strike(stroke, note);
        float peak = .01f;
        foreach (float x in stroke) peak = Max(peak, Abs(x));
        float gain = .85f * note.Velocity / peak * Sqrt(2), left = gain * Cos((Pan + 1) * PI / 4), right = gain * Sin((Pan + 1) * PI / 4);
        int late = Wide ? 13 : 0;
        for (int i = 0; i < stroke.Length; i++)
        {
            note.Left[i] = stroke[i] * left;
            if (i >= late) note.Right[i] = stroke[i - late] * right;
        }
    }
}
