using System.Globalization;
using System.Runtime.InteropServices;

namespace Gallery;

/// <summary>
/// Keeps what is heard beside the pictures, with a diary of what was done at which second of it. "heard.f32" is stereo floats without a head:
/// ffmpeg -f f32le -ar 48000 -ac 2 -i heard.f32 heard.wav
/// </summary>
sealed class Soundtrack(string folder)
{
    // Unbuffered, and in pieces: a game may end at any moment, and a day of training is long.
    readonly FileStream sound = new(Path.Combine(folder, "heard.f32"), FileMode.Create, FileAccess.Write, FileShare.Read, 0);
    readonly StreamWriter diary = new(Path.Combine(folder, "heard.txt")) { AutoFlush = true };
    Recording frame = Sound.Record();
    long samples;

    public void Note(string what) => diary.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{samples / 2.0 / Sound.Rate:0.00} {what}"));

    /// <summary>To be called after each frame.</summary>
    public void Listen()
    {
        sound.Write(MemoryMarshal.AsBytes(frame.Samples));
        samples += frame.Samples.Length;
        frame = Sound.Record();
    }
}
