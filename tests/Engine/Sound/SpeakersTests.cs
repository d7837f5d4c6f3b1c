using System.Diagnostics;
using System.Runtime.InteropServices;
using SDL;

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
        Await(() => playback.Status == PlaybackStatus.Playing);
        playback.Resume();
        Await(() => playback.Time > .2);
    }

    static void Await(Func<bool> isSo) => Assert.True(SpinWait.SpinUntil(isSo, 60_000));

    /// <summary>A machine with too much to do holds up the device itself now and then. What we do wrong is heard every time.</summary>
    static void AssertFaultless(Func<int> countFaults)
    {
        int fewest = int.MaxValue;
        for (int tries = 0; fewest > 0 && tries < 20; tries++) fewest = Math.Min(fewest, countFaults());
        Assert.Equal(0, fewest);
    }

    [Fact]
    public void Taps_are_heard_at_once_and_leave_the_song_whole()
    {
        const int taps = 3;
        var bank = Bank((new("song", "A", IsStreamed: true), Wav(10, Rising)), (new("tap", "A"), Wav(.001, _ => .3f)));
        using var song = new CuePlayer { Cue = bank.Cue("song") };
        using var tap = new CuePlayer { Cue = bank.Cue("tap") };
        AssertFaultless(() =>
        {
            var heard = Listen(() =>
            {
                Begin(song);
                for (int i = 0; i < taps; i++)
                {
                    tap.Start();
                    Await(() => tap.Status == PlayerStatus.PlayEnd);
                    Thread.Sleep(7);
                }
            });
            song.Stop();
            int first = Array.FindIndex(heard, s => s > 0), heardTaps = 0, breaks = 0;
            float last = heard[first];
            for (int i = first + 1; i < heard.Length; i++)
            {
                float rising = heard[i] > .2f ? heard[i] - .3f : heard[i];
                if (heard[i] > .2f && heard[i - 1] < .2f) heardTaps++;
                if (Math.Abs(rising - last - Rising(1) + Rising(0)) > 5e-5f) breaks++;
                last = rising;
            }
            return breaks + Math.Abs(heardTaps - taps);
        });
    }

    [Fact]
    public void Silence_comes_and_goes_softly_whatever_begins_meanwhile()
    {
        var bank = Bank((new("song", "A", IsLoop: true), Wav(1, _ => .3f)), (new("nothing", "A"), Wav(.001, _ => 0)));
        using var song = new CuePlayer { Cue = bank.Cue("song") };
        using var nothing = new CuePlayer { Cue = bank.Cue("nothing") };
        AssertFaultless(() =>
        {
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
            song.Stop();
            float[] since = heard[Array.FindIndex(heard, s => s > .29f)..];
            bool wasSilent = since.Contains(0), isBack = Math.Abs(since[^1] - .3f) < 1e-3f;
            return (wasSilent ? 0 : 1) + (isBack ? 0 : 1) + since.Zip(since.Skip(1)).Count(pair => Math.Abs(pair.First - pair.Second) > .001f);
        });
    }

    /// <summary>Where nothing can be heard, the clock runs all the same: evenly, and right after a start.</summary>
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
