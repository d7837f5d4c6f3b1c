/*
 * Checks the mixed sound sample by sample: volumes, timing, ducking, limiting, fades, routing and
 * resampling. Each test makes a bank of computed waves, starts a player, steps the loop and reads
 * the recording. Samples alternate left and right, so frame n lies at n * 2 and n * 2 + 1, and one
 * step yields 800 frames. Heard is taken before the start to mark where the sound begins.
 */
namespace Tests.Engine;

public sealed class MixingTests : SoundTest
{
    /// <summary>What is heard of a steady sound is the product of all volumes, on each speaker.</summary>
    [Theory]
    [InlineData(1, 1, 1, .2f, .1f)]
    [InlineData(1, .5f, 1, .1f, .05f)]
    [InlineData(.5f, 1, 1.3f, .13f, .065f)]
    [InlineData(1, 1, 0, 0, 0)]
    public void Volumes_multiply(float ofCue, float ofPlayer, float ofCategory, float left, float right)
    {
        Sound.Category("Volumes").Volume = ofCategory;
        var bank = Bank((new("steady", "Volumes", ofCue), Wav(1, _ => .2f, _ => .1f)));
        using var player = new CuePlayer { Cue = bank.Cue("steady"), Volume = ofPlayer };
        int start = Heard;
        player.Start();
        Step(10);
        // Frame 100 lies within the first step, so the volumes must hold from the beginning. For
        // the third case, left is .2 * .5 * 1.3 = .13.
        Assert.Equal(left, Recording.Samples[(start + 100) * 2], 1e-4f);
        Assert.Equal(right, Recording.Samples[(start + 100) * 2 + 1], 1e-4f);
    }

    [Fact]
    public void A_cue_sounds_from_its_first_sample_in_the_frame_that_starts_it_and_once_more_for_every_start()
    {
        var bank = Bank((new("ramp", "A"), Wav(.1, i => i / 48000f)));
        using var player = new CuePlayer { Cue = bank.Cue(null) };
        int start = Heard;
        player.Start();
        Step(1);
        player.Start();
        Step(1);
        Assert.Equal(100 / 48000f, Recording.Samples[(start + 100) * 2], 5e-5f);
        // The second start comes one step, or 800 frames, after the first. Ten frames later the
        // first is at 810 and the second at 10, and their ramps add up to 820 / 48000.
        Assert.Equal((800 + 10 + 10) / 48000f, Recording.Samples[(start + 800 + 10) * 2], 5e-5f);
        // The ramp lasts six steps, so both playbacks are over by now; the player reports PlayEnd
        // only then.
        Step(10);
        Assert.Equal(PlayerStatus.PlayEnd, player.Status);
        Assert.Equal(0, Recording.Samples[^1]);
    }

    [Fact]
    public void Music_steps_back_while_somebody_speaks_and_returns_without_a_jump()
    {
        Sound.SetUp(Markup.Read<SoundSetup>("<SoundSetup Categories='Song Voice Else' Music='Song' Speech='Voice' />", "setup"));
        // What is spoken is silent here: only the song is heard.
        var bank = Bank((new("song", "Song"), Wav(3, _ => .5f)), (new("line", "Voice"), Wav(.5, _ => 0)), (new("tap", "Else"), Wav(.5, _ => 0)));
        using CuePlayer song = new() { Cue = bank.Cue("song") }, other = new() { Cue = bank.Cue("tap") };
        int start = Heard;
        song.Start();
        other.Start();
        Step(30);
        // The tap belongs to neither music nor speech, so the song must not have stepped back for
        // it.
        Assert.Equal(.5f, Recording.Samples[^1], 1e-4f);
        other.Cue = bank.Cue("line");
        other.Start();
        // A third of a second: the line, which lasts half a second, is still being spoken.
        Step(20);
        Assert.InRange(Recording.Samples[^1], .1f, .35f);
        Step(90);
        Assert.Equal(.5f, Recording.Samples[^1], 1e-4f);
        var heard = Recording.Samples[(start * 2 + 2)..].ToArray();
        // Skipping two samples compares neighbours on the same speaker. With at most .001 a frame,
        // the way from .5 down to .35 takes at least 150 frames.
        Assert.InRange(heard.Zip(heard.Skip(2)).Max(p => Math.Abs(p.First - p.Second)), 0, .001f);
    }

    [Fact]
    public void A_loud_sum_is_turned_down_without_breaking_its_shape()
    {
        var category = Sound.Category("Loud");
        category.Volume = 1.5f;
        var bank = Bank((new("tone", "Loud"), Wav(1, i => .9f * MathF.Sin(i * .05f))));
        using var player = new CuePlayer { Cue = bank.Cue("tone") };
        int start = Heard;
        player.Start();
        // Two starts at volume 1.5 add up to a peak of 2 * 1.5 * .9 = 2.7, far above the 1 that
        // may come out.
        player.Start();
        Step(30);
        var heard = Recording.Samples[(start * 2)..].ToArray().Where((_, i) => i % 2 == 0).ToArray();
        Assert.InRange(heard.Max(), .9f, 1);
        // A clipped or stepping wave has sharp corners: its second difference is far above the tone's own.
        float corner = heard.Skip(400).Take(20000).Zip(heard.Skip(401), heard.Skip(402)).Max(p => Math.Abs(p.First - 2 * p.Second + p.Third));
        // The second difference of a sine with step .05 is at most .05 * .05 times its height. The
        // factor 1.5 leaves room for a slowly moving gain, and the first 400 frames are left out.
        Assert.InRange(corner, 0, .05f * .05f * 1.5f);
        category.Volume = 1;
    }

    [Fact]
    public void Changes_of_volume_and_sudden_stops_dont_click()
    {
        var bank = Bank((new("steady", "A"), Wav(1, _ => .5f)));
        using var player = new CuePlayer { Cue = bank.Cue("steady") };
        int start = Heard;
        player.Start();
        Step(5);
        player.Volume = .1f;
        player.UpdateAll();
        Step(5);
        player.StopWithoutRelease();
        // The status changes at once, before any step, though the sound still has to fade in the
        // frames that follow.
        Assert.Equal(PlayerStatus.Stop, player.Status);
        Step(5);
        var heard = Recording.Samples[(start * 2 + 2)..].ToArray();
        Assert.Equal(0, heard[^1]);
        // Going from .5 to .05 must therefore spread over at least 90 frames.
        Assert.InRange(heard.Zip(heard.Skip(2)).Max(p => Math.Abs(p.First - p.Second)), 0, .005f);
    }

    [Fact]
    public void A_channel_can_be_sent_to_one_speaker_alone()
    {
        var bank = Bank((new("voice", "A"), Wav(1, _ => .4f)));
        using var player = new CuePlayer { Cue = bank.Cue("voice") };
        player.SetSendLevel(0, .5f, 0);
        player.Start();
        Step(5);
        // The last frame's left sample is .4 * .5 = .2; its right one must be silent.
        Assert.Equal(.2f, Recording.Samples[^2], 5e-5f);
        Assert.Equal(0, Recording.Samples[^1]);
    }

    /// <summary>The same tone, stored at another rate, is the same tone.</summary>
    [Theory]
    [InlineData(44100)]
    [InlineData(24000)]
    [InlineData(96000)]
    public void Sounds_of_any_rate_keep_their_pitch_and_shape(int rate)
    {
        const float Pitch = 3000;
        var bank = Bank((new("tone", "A"), Wav(1, i => .5f * MathF.Sin(i * Pitch / rate * MathF.Tau), rate: rate)));
        using var player = new CuePlayer { Cue = bank.Cue("tone") };
        int start = Heard;
        player.Start();
        Step(50);
        // The tone repeats every 16 frames, and steps of 77 reach all 16 places in it. The phase
        // is worked out in double and cut to its fraction first, since a float would lose
        // precision as i grows.
        for (int i = 2000; i < 38000; i += 77)
            Assert.Equal(.5f * MathF.Sin((float)(i * (double)Pitch / Sound.Rate % 1) * MathF.Tau), Recording.Samples[(start + i) * 2], .002f);
    }
}
