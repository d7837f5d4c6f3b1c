/*
 * Checks how background music is switched, faded, paused and stopped. Each test publishes pieces
 * of different steady heights and loads a catalog, so that the latest sample tells which piece is
 * heard. Requests go to one shared handler and are loaded while frames pass, so a test waits for
 * the music before it measures.
 */
using DALU2;

namespace Tests.Client;

public sealed class MusicTests : AudioTest
{
    /// <summary>
    /// Reading this also makes the normal player the current one, so it must not be read where
    /// another player should stay in charge.
    /// </summary>
    static NormalBgmHandler Music => BgmHandlerSwitcher.Instance.SwitchBgmHandler<NormalBgmHandler>();

    /// <summary>What was asked for last plays, and no frames can pass faster than it is decoded.</summary>
    static void AwaitMusic()
    {
        // The order matters: the name and its bank are those of the wanted piece only once loading
        // is over.
        Await(static () => !Music.IsLoading);
        AwaitWhole(SoundBank.Find($"system_bgm/{Music.CurrentBgmName}")!.Cues[0]);
    }

    [Fact]
    public void Of_several_wishes_the_latest_counts_and_the_old_piece_fades_when_the_new_one_is_there()
    {
        Publish("system_bgm/a", .1f);
        Publish("system_bgm/b", .2f);
        Publish("system_bgm/c", .3f);
        LoadCatalog();
        int loaded = 0;
        Music.SwitchBgm("a", () => loaded++);
        Music.SwitchBgm("b");
        Music.SwitchBgm("c");
        Assert.True(Music.IsLoading);
        AwaitMusic();
        Step(5);
        Assert.Equal(.3f, Now, 1e-3f);
        // The callback of the first wish is called once, although a later wish has overtaken it.
        Assert.Equal(1, loaded);
        Assert.DoesNotContain(Recording.Samples.ToArray(), sample => MathF.Abs(sample - .2f) < 1e-3f);

        Music.SwitchBgm("a");
        Await(() => Now < .29f);
        // A hard cut would drop straight to .1; a value in between shows that the old piece is
        // still fading.
        Assert.InRange(Now, .15f, .29f);
        AwaitMusic();
        Step(200);
        // It is two seconds long and goes on.
        Assert.Equal(.1f, Now, 1e-3f);
    }

    [Fact]
    public void Who_changes_his_mind_twice_while_a_piece_loads_hears_it_begin_once()
    {
        Publish("system_bgm/a", .1f);
        Publish("system_bgm/b", .2f);
        LoadCatalog();
        foreach (string name in new[] { "a", "b", "a" }) Music.SwitchBgm(name);
        Await(() => Now > 0);
        // Had the piece begun twice, the two would add up to .2.
        Assert.Equal((.1f, false), (MathF.Round(Now, 3), Music.IsLoading));
    }

    [Fact]
    public void What_cant_be_loaded_leaves_what_is_playing_and_may_be_asked_for_again()
    {
        Publish("system_bgm/a", .1f);
        Publish("system_bgm/b", .2f);
        PublishFile("system_bgm/broken.scb", new byte[10]);
        PublishFile("system_bgm/broken.swb", new byte[10]);
        LoadCatalog();
        Music.SwitchBgm("a");
        AwaitMusic();
        int tries = 0;
        for (int i = 1; i <= 2; i++)
        {
            Music.SwitchBgm("broken", () => tries++);
            // The callback comes after a failed load too. The second round shows that the failed
            // name isn't taken for the current one, which would make asking again do nothing.
            Await(() => tries == i);
            Step(2);
            Assert.Equal(("a", .1f), (Music.CurrentBgmName, MathF.Round(Now, 3)));
        }
        Music.SwitchBgm("broken");
        // This wish arrives while the broken piece is still loading, and that failure must not
        // take it along.
        Music.SwitchBgm("b");
        AwaitMusic();
        Step(5);
        Assert.Equal(.2f, Now, 1e-3f);
    }

    /// <summary>The end of the old fade takes nothing from the new piece, though both play from one bank.</summary>
    [Fact]
    public void Stopped_music_can_be_asked_for_while_it_fades()
    {
        Publish("system_bgm/a", .1f);
        LoadCatalog();
        Music.SwitchBgm("a");
        AwaitMusic();
        Music.StopCurrentBgm();
        Step(6);
        Music.SwitchBgm("a");
        AwaitMusic();
        // Sixty frames outlast a fade, as the last stop below shows, so the old one has ended by
        // the time of the check.
        Step(60);
        Assert.Equal(.1f, Now, 1e-3f);
        Music.StopCurrentBgm();
        Step(60);
        Assert.Equal((0, null), (Now, SoundBank.Find("system_bgm/a")));
    }

    [Fact]
    public void Paused_music_goes_on_and_another_player_takes_over()
    {
        Publish("system_bgm/a", .1f);
        LoadCatalog();
        Music.SwitchBgm("a");
        AwaitMusic();
        Music.Pause();
        Step(10);
        Assert.Equal(0, Now);
        Music.Resume();
        Step(10);
        Assert.Equal(.1f, Now, 1e-3f);
        // The song of the new player isn't published; the switch alone has to silence the old
        // music.
        BgmHandlerSwitcher.Instance.SwitchBgmHandler(new MusicGameBgmHandler(new AudioEntity("songs/1", isRemoteResource: true, useSwb: true)));
        Step(60);
        Assert.Equal(0, Now);
    }

    [Fact]
    public void Whoever_fails_over_a_new_piece_doesnt_end_the_music()
    {
        Publish("system_bgm/a", .1f);
        Publish("system_bgm/b", .2f);
        LoadCatalog();
        // The exception comes out of the callback of the first piece; the handler must still
        // accept and play the next one.
        Music.SwitchBgm("a", () => throw new InvalidOperationException());
        AwaitMusic();
        Music.SwitchBgm("b");
        AwaitMusic();
        Step(5);
        Assert.Equal(.2f, Now, 1e-3f);
    }
}
