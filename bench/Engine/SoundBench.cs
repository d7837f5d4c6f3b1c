/*
 * Times a second of mixing 32 looped voices, and starting one very short sound. SetUp writes two
 * generated sounds into a temporary bank, waits until it is loaded and leaves the steady voices
 * running. Second records what the loop produces over them, while Tap starts its cue and runs a
 * single frame.
 */
namespace Bench.Engine;

/// <summary>How much of a second one second of sound takes, and what a tap costs.</summary>
[MemoryDiagnoser]
public class SoundBench
{
    const int Voices = 32;
    CuePlayer steady = null!, tap = null!;

    [GlobalSetup]
    public void SetUp()
    {
        Loop.Begin();
        string file = Path.GetTempFileName();
        var pack = new AssetPack();
        SoundBank.WriteList(pack, new CueSettings("steady", "Bench", Volume: .01f, IsLoop: true), new CueSettings("tap", "Bench"));
        pack.Add("steady", AssetType.Sound, Wav(10));
        pack.Add("tap", AssetType.Sound, Wav(.01));
        File.WriteAllBytes(file, pack.ToBytes());
        var bank = SoundBank.Register("bench", file);
        // The file is deleted right after this, so loading has to be complete.
        Loop.Wait(Frames.Until(() => bank.Status == BankStatus.Complete).AsTask());
        File.Delete(file);
        (steady, tap) = (new() { Cue = bank.Cue("steady") }, new() { Cue = bank.Cue("tap") });
        // One player is started 32 times. The cue loops, so its voices do not run out between
        // measurements.
        for (int i = 0; i < Voices; i++) steady.Start();
    }

    [Benchmark(Description = "a second of 32 voices")]
    public float Second()
    {
        using var recording = Sound.Record();
        for (int i = 0; i < Time.FrameRate; i++) Loop.Step();
        return recording.Samples[^1];
    }

    [Benchmark(Description = "a loaded sound, from start to end")]
    public void Tap()
    {
        tap.Start();
        Loop.Step();
    }

    /// <summary>
    /// Makes a stereo sound of 16 bits with a plain 44-byte header.
    /// </summary>
    static byte[] Wav(double seconds)
    {
        // Four bytes for each moment, two channels of two bytes. The cast comes before the
        // multiplication, so no moment is cut in half.
        int bytes = (int)(seconds * Sound.Rate) * 4;
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write("RIFF"u8);
        // Counts everything after this field: 4 bytes for WAVE, 24 for the format block and 8 for
        // the head of the data.
        writer.Write(36 + bytes);
        writer.Write("WAVEfmt "u8);
        // Pairs of 16-bit fields share one number, the lower half being written first: 1 | 2 << 16
        // is PCM with two channels, 4 | 16 << 16 is four bytes a moment and 16 bits a sample.
        foreach (int value in (int[])[16, 1 | 2 << 16, Sound.Rate, Sound.Rate * 4, 4 | 16 << 16]) writer.Write(value);
        writer.Write("data"u8);
        writer.Write(bytes);
        for (int i = 0; i < bytes / 2; i++) writer.Write((short)(i * 37 % 20000 - 10000));
        return stream.ToArray();
    }
}
