using System.Runtime.Intrinsics;

namespace Content.Music;

/// <summary>Filters over the whole band that move with the form.</summary>
public static class Sweeps
{
    /// <summary>Takes the bass away while the music builds up, so that the drop gives it back.</summary>
    public static void Lift(Stereo sound, int from, int to) => Run(sound, from, to, 30, 260, high: true);

    /// <summary>Opens the curtain: dull at first, bright at the end.</summary>
    public static void Open(Stereo sound, int from, int to) => Run(sound, from, to, 350, 16000, high: false);

    static void Run(Stereo sound, int from, int to, float firstHertz, float lastHertz, bool high)
    {
        const int fade = 200;
        var filter = new SweptFilter();
        for (int i = from; i < to; i++)
        {
            float share = (i - from) / (float)(to - from);
            if ((i - from) % 64 == 0) filter.Tune(firstHertz * MathF.Pow(lastHertz / firstHertz, share), .8f);
            var dry = Vector256.Create(Vector128.Create(sound.Left[i], sound.Right[i], 0, 0));
            var wet = filter.LowPass(dry);
            if (high) wet = dry - wet;
            wet += (dry - wet) * Math.Max(0, 1 - (to - i) / (float)fade);              // no click where it lets go
            (sound.Left[i], sound.Right[i]) = (wet[0], wet[1]);
        }
    }
}
