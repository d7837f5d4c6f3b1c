using System.Diagnostics;
using System.Runtime.InteropServices;
using SDL;
using Xunit;

namespace Tests.Engine;

/// <summary>Real time and a device that writes down what it is given.</summary>
public sealed class SpeakersTests : SoundTest
{
    static readonly Func<int, float> Rising = i => .01f + i / 960000f;

    /// <summary>Whatever driver the tests were started with.</summary>
    static void Choose(string driver) => SDL3.SDL_SetHintWithPriority(SDL3.SDL_HINT_AUDIO_DRIVER, driver, SDL_HintPriority.SDL_HINT_OVERRIDE);

    /// <summary>The left side of what the device got while something happened.</summary>
    static float[] Listen(Action happens)
    {
        string file = Path.GetTempFileName();
        Choose("disk");
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DISK_OUTPUT_FILE, file);
        Sound.Open();
        try
        {
            happens();
        }
        finally
        {
            Thread.Sleep(20);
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
        Assert.True(SpinWait.SpinUntil(() => playback.Status == PlaybackStatus.Playing, 5000));
        playback.Resume();
        Assert.True(SpinWait.SpinUntil(() => playback.Time > .2, 5000));
    }

    [Fact]
    public void Taps_are_heard_at_once_and_leave_the_song_whole()
    {
        var bank = Bank((new("song", "A", IsStreamed: true), Wav(10, Rising)), (new("tap", "A"), Wav(.001, _ => .3f)));
        using var song = new CuePlayer { Cue = bank.Cue("song") };
        using var tap = new CuePlayer { Cue = bank.Cue("tap") };
        var heard = Listen(() =>
        {
            Begin(song);
            for (int i = 0; i < 5; i++)
            {
                tap.Start();
                Assert.True(SpinWait.SpinUntil(() => tap.Status == PlayerStatus.PlayEnd, 5000));
                Thread.Sleep(7);
            }
        });
        int first = Array.FindIndex(heard, s => s > 0), taps = 0, breaks = 0;
        float last = heard[first];
        for (int i = first + 1; i < heard.Length; i++)
        {
            float rising = heard[i] > .2f ? heard[i] - .3f : heard[i];
            if (heard[i] > .2f && heard[i - 1] < .2f) taps++;
            if (Math.Abs(rising - last - Rising(1) + Rising(0)) > 5e-5f) breaks++;
            last = rising;
        }
        Assert.Equal(5, taps);
        // A machine with too much to do may hold up the device itself now and then, but not at every tap.
        Assert.InRange(breaks, 0, 3);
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
                    Thread.Sleep(15);
                    nothing.Start();
                }
                Thread.Sleep(150);
            }
        });
        float[] since = heard[Array.FindIndex(heard, s => s > .29f)..];
        Assert.Contains(0, since);
        Assert.Equal(.3f, since[^1], 1e-3f);
        Assert.InRange(since.Zip(since.Skip(1)).Count(pair => Math.Abs(pair.First - pair.Second) > .001f), 0, 2);
    }

    /// <summary>Where nobody hears anything, the clock runs all the same: evenly, and right after a start.</summary>
    [Fact]
    public void Without_a_device_the_song_keeps_real_time()
    {
        Choose("dummy");
        var bank = Bank((new("song", "A", IsStreamed: true), Wav(5, Rising)));
        using var song = new CuePlayer { Cue = bank.Cue("song"), StartTime = 1000 };
        Sound.Open();
        try
        {
            var playback = song.Prepare();
            Assert.True(SpinWait.SpinUntil(() => playback.Status == PlaybackStatus.Playing, 5000));
            playback.Resume();
            Assert.True(SpinWait.SpinUntil(() => playback.Time > 1, 1000));
            long since = Stopwatch.GetTimestamp();
            double start = playback.Time;
            for (int i = 0; i < 20; i++)
            {
                Thread.Sleep(7);
                double before = Stopwatch.GetElapsedTime(since).TotalSeconds, heard = playback.Time - start;
                Assert.InRange(heard, before - .003, Stopwatch.GetElapsedTime(since).TotalSeconds + .003);
            }
        }
        finally
        {
            Sound.Close();
            SDL3.SDL_ResetHint(SDL3.SDL_HINT_AUDIO_DRIVER);
        }
    }
}
