/*
 * Checks the life of a playback and of a bank: preparing, resuming, looping, stopping, counting
 * users and refusing bad data. Loading and decoding take their own time, so tests wait through
 * Loop.Wait until a status is reached, and only then step the loop and compare the recording.
 * Streamed sounds are awaited whole first, because steps can outrun the decoder.
 */
namespace Tests.Engine;

public sealed class PlayerTests : SoundTest
{
    /// <summary>
    /// Rises from 0 to .9 within each second, so that a wrong starting point shows as a wrong
    /// value.
    /// </summary>
    static readonly Func<int, float> Ramp = i => i % 48000 / 48000f * .9f;

    /// <summary>A prepared sound is silent, counts as playing, and begins with exactly the sample it was prepared for.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_prepared_sound_waits_and_then_begins_where_it_should(bool isStreamed)
    {
        var bank = Bank((new("song", "A", IsStreamed: isStreamed), Wav(5, Ramp)));
        using var player = new CuePlayer { Cue = bank.Cue("song"), StartTime = 2500 };
        var playback = player.Prepare();
        Loop.Wait(Frames.Until(() => playback.Status == PlaybackStatus.Playing).AsTask());
        AwaitWhole(bank.Cue("song")!);
        Step(2);
        // Time stays at 2.5 although steps have passed: a prepared playback does not move on.
        Assert.Equal((PlaybackStatus.Playing, PlayerStatus.Playing, 2.5), (playback.Status, player.Status, playback.Time));
        Assert.Equal(0, Recording.Samples[^1]);
        int start = Heard;
        playback.Resume();
        Step(60);
        // Resuming what already plays must change nothing; the time below would show a restart.
        playback.Resume();
        // StartTime is in milliseconds: 2500 is frame 120000, where the ramp stands at .45.
        for (int i = 1000; i < 40000; i += 999) Assert.Equal(Ramp(120000 + i), Recording.Samples[(start + i) * 2], 1e-4f);
        Assert.Equal(3.5, playback.Time, 1e-4);
        // With the 60 steps before, 151 have passed, just over the 2.5 seconds that were left.
        // Time then stays at the full length.
        Step(91);
        Assert.Equal((PlaybackStatus.Removed, PlayerStatus.PlayEnd, 5), (playback.Status, player.Status, playback.Time));
    }

    [Theory]
    [InlineData(false, 48000)]
    [InlineData(true, 48000)]
    [InlineData(true, 44100)]
    public void A_loop_goes_round_without_a_gap(bool isStreamed, int rate)
    {
        var bank = Bank((new("music", "A", IsLoop: true, IsStreamed: isStreamed), Wav(1.5, _ => .3f, rate: rate)));
        using var player = new CuePlayer { Cue = bank.Cue("music") };
        AwaitWhole(bank.Cue("music")!);
        var playback = player.Start();
        Step(5);
        int start = Heard;
        // Five seconds of a 1.5 second loop pass its seam three times. The sound is constant, so
        // any gap there shows as a sample other than .3.
        Step(300);
        Assert.All(Recording.Samples[(start * 2)..].ToArray(), s => Assert.Equal(.3f, s, 5e-5f));
        Assert.InRange(playback.Time, 0, 1.5);
    }

    [Fact]
    public void Stopping_one_playback_leaves_the_others()
    {
        var bank = Bank((new("steady", "A"), Wav(1, _ => .2f)));
        using var player = new CuePlayer { Cue = bank.Cue("steady") };
        var first = player.Start();
        player.Start();
        Step(3);
        first.Stop();
        Step(3);
        // Two playbacks gave .4 together; .2 means that exactly one is left.
        Assert.Equal(.2f, Recording.Samples[^1], 5e-5f);
        Assert.Equal((PlaybackStatus.Removed, PlayerStatus.Playing), (first.Status, player.Status));
    }

    [Fact]
    public void A_bank_stays_until_its_last_user_has_gone()
    {
        var bank = Bank((new("steady", "A"), Wav(1, _ => .2f)));
        // Registering the same name again returns the same bank and counts a second user, so it
        // takes two releases to remove it.
        Assert.Same(bank, SoundBank.Register(bank.Name, bank.File, bank.WaveFile));
        bank.Release();
        Assert.Same(bank, SoundBank.Find(bank.Name));
        bank.Release();
        Assert.Null(SoundBank.Find(bank.Name));
    }

    /// <summary>Decoding it would never end.</summary>
    [Fact]
    public void A_sound_that_claims_to_last_for_days_is_refused()
    {
        byte[] sound = Wav(2, _ => 0);
        // Frames a second.
        BitConverter.TryWriteBytes(sound.AsSpan(24), 1);
        // The header now claims one frame a second, which makes 96000 frames last more than 26
        // hours. The constructor itself has to refuse this.
        Assert.Throws<InvalidDataException>(() => new SoundFile(sound));
    }

    [Fact]
    public void A_damaged_bank_reports_an_error_and_is_tried_again_by_the_next_who_asks()
    {
        // The file is empty and so cannot be read as a bank.
        string file = Path.GetTempFileName();
        SoundBank? before = null;
        for (int i = 0; i < 2; i++)
        {
            var bank = SoundBank.Register("damaged", file);
            // A failed bank must not be handed out again under its name. The first round compares
            // with null; the second is the real check.
            Assert.NotSame(before, bank);
            Loop.Wait(Frames.Until(() => bank.Status == BankStatus.Error).AsTask());
            before = bank;
        }
        File.Delete(file);
    }
}
