using System.Diagnostics;
using System.Runtime.InteropServices;
using SDL;

namespace Tests.Engine;

/// <summary>Real time and a device that writes down what it is given.</summary>
public sealed class SpeakersTests : SoundTest
{
    /// <summary>
    /// The device takes so much longer for everything, and our clock knows: what a machine with too much to do holds up, it holds up by a moment.
    /// </summary>
    const int Slowness = 6;

    /// <summary>How much a sample of the song differs from the next one.</summary>
    const float Slope = .001f;

    static readonly Func<int, float> Waves = i => .01f + Math.Abs(i % 360 - 180) * Slope;

    /// <summary>The sound asks for the time every few milliseconds. When it hasn't, the system let us stand still, and the device as well.</summary>
    sealed class SlowTime : TimeProvider
    {
        readonly Lock gate = new();
        long last, passed;

        public override long GetTimestamp()
        {
            lock (gate)
            {
                long now = base.GetTimestamp();
                passed += Math.Min(now - last, TimestampFrequency / 10);
                last = now;
                return passed / Slowness;
            }
        }
    }

    static readonly SlowTime Watch = new();

    /// <summary>Whatever driver the tests were started with.</summary>
    static void Choose(string driver) => SDL3.SDL_SetHintWithPriority(SDL3.SDL_HINT_AUDIO_DRIVER, driver, SDL_HintPriority.SDL_HINT_OVERRIDE);

    /// <summary>The left side of what the device got while something happened.</summary>
    static float[] Listen(Action happens)
    {
        string file = Path.GetTempFileName();
        Choose("disk");
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DISK_OUTPUT_FILE, file);
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DISK_TIMESCALE, $"{Slowness}");
        Sound.Open(Watch);
        try
        {
            happens();
        }
        finally
        {
            Pass(20);
            Sound.Close();
            SDL3.SDL_ResetHint(SDL3.SDL_HINT_AUDIO_DRIVER);
        }
        var heard = MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(file)).ToArray().Where((_, i) => i % 2 == 0).ToArray();
        File.Delete(file);
        return heard;
    }

    static void Begin(CuePlayer song)
    {
        var playback = song.Prepare();
        Await(() => playback.Status == PlaybackStatus.Playing);
        playback.Resume();
        Await(() => playback.Time > .2);
    }

    static void Await(Func<bool> isSo) => Assert.True(SpinWait.SpinUntil(isSo, 60_000));

    static void Pass(int milliseconds)
    {
        long start = Watch.GetTimestamp();
        Await(() => Watch.GetElapsedTime(start).TotalMilliseconds >= milliseconds);
    }

    [Fact]
    public void Taps_are_heard_at_once_and_leave_the_song_whole()
    {
        const int taps = 8;
        var bank = Bank((new("song", "A", IsStreamed: true), Wav(10, Waves)), (new("tap", "A"), Wav(.001, _ => .3f)));
        using var song = new CuePlayer { Cue = bank.Cue("song") };
        using var tap = new CuePlayer { Cue = bank.Cue("tap") };
        var heard = Listen(() =>
        {
            Begin(song);
            for (int i = 0; i < taps; i++)
            {
                tap.Start();
                Await(() => tap.Status == PlayerStatus.PlayEnd);
                Pass(7);
            }
        });
        int first = Array.FindIndex(heard, s => s > 0), heardTaps = 0, breaks = 0;
        float last = heard[first];
        for (int i = first + 1; i < heard.Length; i++)
        {
            float sample = heard[i] > .2f ? heard[i] - .3f : heard[i];
            if (heard[i] > .2f && heard[i - 1] < .2f) heardTaps++;
            if (Math.Abs(Math.Abs(sample - last) - Slope) > Slope / 10) breaks++;
            last = sample;
        }
        Assert.Equal((taps, 0), (heardTaps, breaks));
    }

    [Fact]
    public void Silence_comes_and_goes_softly_whatever_begins_meanwhile()
    {
        var bank = Bank((new("song", "A", IsLoop: true), Wav(1, _ => .3f)), (new("nothing", "A"), Wav(.001, _ => 0)));
        using var song = new CuePlayer { Cue = bank.Cue("song") };
        using var nothing = new CuePlayer { Cue = bank.Cue("nothing") };
        var heard = Listen(() =>
        {
            Begin(song);
            foreach (bool isSilent in new[] { true, false })
            {
                Sound.IsSilent = isSilent;
                for (int i = 0; i < 6; i++)
                {
                    Pass(15);
                    nothing.Start();
                }
                Pass(150);
            }
        });
        float[] since = heard[Array.FindIndex(heard, s => s > .29f)..];
        Assert.Contains(0, since);
        Assert.Equal(.3f, since[^1], .001f);
        Assert.DoesNotContain(since.Zip(since.Skip(1)), pair => Math.Abs(pair.First - pair.Second) > .001f);
    }

    /// <summary>As after a sleep, when the game is awake before the device.</summary>
    [Fact]
    public void A_device_that_refuses_at_first_is_asked_again()
    {
        string folder = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName()), file = Path.Combine(folder, "heard");
        Choose("disk");
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DISK_OUTPUT_FILE, file);
        Sound.Open();
        try
        {
            Thread.Sleep(500);
            Directory.CreateDirectory(folder);
            Await(() => new FileInfo(file) is { Exists: true, Length: > 0 });
        }
        finally
        {
            Sound.Close();
            SDL3.SDL_ResetHint(SDL3.SDL_HINT_AUDIO_DRIVER);
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>Where nothing can be heard, the clock runs all the same: evenly, and right after a start.</summary>
    [Fact]
    public void Without_a_device_the_song_keeps_real_time()
    {
        Choose("dummy");
        var bank = Bank((new("song", "A", IsStreamed: true), Wav(5, Waves)));
        using var song = new CuePlayer { Cue = bank.Cue("song"), StartTime = 1000 };
        Sound.Open();
        try
        {
            var playback = song.Prepare();
            Await(() => playback.Status == PlaybackStatus.Playing);
            playback.Resume();
            Await(() => playback.Time > 1);
            // Other programs may come between any two of these lines.
            long before = Stopwatch.GetTimestamp();
            double start = playback.Time;
            long after = Stopwatch.GetTimestamp();
            for (int i = 0; i < 20; i++)
            {
                Thread.Sleep(7);
                double least = Stopwatch.GetElapsedTime(after).TotalSeconds, heard = playback.Time - start;
                Assert.InRange(heard, least - .003, Stopwatch.GetElapsedTime(before).TotalSeconds + .003);
            }
        }
        finally
        {
            Sound.Close();
            SDL3.SDL_ResetHint(SDL3.SDL_HINT_AUDIO_DRIVER);
        }
    }
}
