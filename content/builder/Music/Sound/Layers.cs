namespace Content.Music;

/// <summary>Instruments that play in unison and are heard as one.</summary>
public sealed record Layers(params Layer[] Voices) : Instrument
{
    public override float Tail => Voices.Max(voice => Instruments.All[voice.Sound].Tail);

    public override void Play(Tone note)
    {
        var sum = new Stereo(note.Left, note.Right);
        foreach (var (sound, decibels) in Voices) sum.Add(Player.Play(Instruments.All[sound], note), Decibels.ToGain(decibels));
    }
}

/// <summary>One voice of several.</summary>
/// <param name="Level">In dB.</param>
public readonly record struct Layer(string Sound, float Level);
