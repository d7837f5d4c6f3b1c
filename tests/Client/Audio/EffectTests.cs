/*
 * Checks short sound effects by the loudness of what is recorded. The constructor replaces the
 * built-in banks with ones whose cues hold a steady .1, so the recorded height tells how many play
 * at once. The tests then play through the shared managers or a cue sheet of their own, step
 * frames and read the latest samples.
 */
using DALU2;

namespace Tests.Client;

public sealed class EffectTests : AudioTest
{
    public EffectTests()
    {
        var pack = new AssetPack();
        Ship("common", "se_ok_1", "se_ok_2", "se_ok_3", "se_back", "se_slider", "se_open", "se_alert", "se_countup", "se_get_contents");
        Ship("se_appeal", "se_appeal");
        Ship("splash", "anything");
        Resources.Replace(pack);
        // The manager is shared between tests, so it must let go of what it loaded earlier before
        // these banks can be heard.
        CommonSeManager.Instance.Dispose();

        void Ship(string name, params string[] cues)
        {
            // Screens that were tested before may still hold the game's own sounds.
            while (SoundBank.Find($"SystemSE/{name}") is { } real) real.Release();
            var bank = new AssetPack();
            SoundBank.WriteList(bank, cues.Select(cue => new CueSettings(cue, "Tests")));
            foreach (string cue in cues) bank.Add(cue, AssetType.Sound, Wav(.5, _ => .1f));
            pack.Add($"Sound/Builtin/SystemSE/{name}.scb", AssetType.Bytes, bank.ToBytes());
        }
    }

    [Fact]
    public void A_second_play_of_one_sound_outlives_the_first()
    {
        var first = OneshotSeManager.Instance.PlayAppealSE();
        Await(() => Now > .09f);
        Step(6);
        var second = OneshotSeManager.Instance.PlayAppealSE();
        // Both sounds together give .1 + .1 = .2; when the first ends, .1 must remain, and the
        // bank may go only after the second.
        Await(() => Now > .19f);
        Loop.Wait(first);
        Step(1);
        Assert.False(second.IsCompleted);
        Assert.Equal(.1f, Now, 1e-3f);
        Loop.Wait(second);
        Step(2);
        Assert.Equal((0, null), (Now, SoundBank.Find("SystemSE/se_appeal")));
    }

    [Fact]
    public void A_stop_before_the_sound_was_loaded_counts()
    {
        var playback = new AudioEntity("SystemSE/splash", isRemoteResource: false, useSwb: false).PlayCueOnce("");
        playback.Stop();
        int start = Heard;
        // Waiting on past the release of the bank gives a sound that starts late the time to show
        // itself.
        Await(() => SoundBank.Find("SystemSE/splash") == null && Heard > start + 20_000);
        // Left and right samples alternate, so the position is twice the count.
        Assert.DoesNotContain(Recording.Samples[(start * 2)..].ToArray(), sample => sample != 0);
    }

    [Fact]
    public void Each_channel_of_a_sound_keeps_the_loudness_that_it_was_given()
    {
        var bank = Bank((new("both", "Tests"), Wav(1, _ => .4f, _ => .2f)));
        using var sheet = new CueSheetHandler(new(bank.Name, bank.File, bank.WaveFile));
        Loop.Wait(sheet.LoadAsync());
        var cue = sheet.LoadCueHandler();
        // The left side becomes .4 * .5 = .2 and the right .2 * .25 = .05.
        cue.SetVolumeManually(0, .5f, leftVolume: 1, rightVolume: 0);
        cue.SetVolumeManually(1, .25f, leftVolume: 0, rightVolume: 1);
        cue.Play(0);
        Step(5);
        Assert.Equal([.2f, .05f], Recording.Samples[^2..].ToArray().Select(sample => MathF.Round(sample, 3)));
    }

    [Fact]
    public void Taps_overlap_and_the_count_up_stops_alone()
    {
        var taps = CommonSeManager.Instance;
        // Before Initialize a tap is simply silent, and it isn't made up for later: the sum below
        // is .3, not .4.
        taps.PlayOk1Effect();
        Step(1);
        Assert.Equal(0, Now);
        Loop.Wait(taps.Initialize());
        taps.PlayOk1Effect();
        taps.PlayOk1Effect();
        var count = taps.PlayCountUpEffect();
        Step(3);
        Assert.Equal(.3f, Now, 1e-3f);
        count.Stop();
        Step(3);
        Assert.Equal(.2f, Now, 1e-3f);
        taps.Dispose();
    }
}
