/*
 * Plays splash screens built from markup and checks opacity, colour, sound and film picture at
 * chosen moments. Begin packs the settings, an empty next scene and a film, and instantiates the
 * splash; GoTo then moves the clock to an absolute time in a single frame. The expected values
 * follow from fades of 0.2 seconds, which are added to an entry's Duration, and from a film of 24
 * pictures a second that starts after the fade-in. Times within a test must rise, as GoTo measures
 * from the last one.
 */
using Tests.Engine.Graphics;
using Tests.Stage;
using Vemlo;

namespace Tests.App;

/// <summary>The splash with pictures of a test's own, in frames as long as it wants.</summary>
public sealed class SplashTests : GraphicsTest
{
    /// <summary>
    /// At 24 pictures a second the film lasts 1.25 seconds.
    /// </summary>
    const int Pictures = 30;
    float now;

    /// <summary>Its film counts its pictures from 1: an empty screen is as dark as 0.</summary>
    static SceneObject Begin(string entries)
    {
        var pack = new AssetPack();
        pack.AddMarkup("SplashSetting", """<SplashSetting SceneName="Next" />""");
        pack.AddMarkup("Scenes/Next", "<Scene />");
        pack.Add("film", AssetType.Bytes, FilmTests.Film(1, Pictures));
        Content.ShipBuilt();
        Resources.Add(pack);
        return new Template($"""
            <Box fill="0"> <SplashAnimation _background="#background" /> <Image id="background" fill="0" /> {entries} </Box>
            """, "splash").Instantiate();
    }

    /// <summary>In one frame, most of which the game doesn't count, as when something loads.</summary>
    void GoTo(float time)
    {
        // The frame itself counts 0.01 seconds and the rest is passed as lost: from 0.05 to 0.25
        // that is 0.19. The splash must follow the full 0.2 all the same. A step shorter than 0.01
        // would make the lost time negative.
        Loop.Step(.01f, lost: time - now - .01f);
        now = time;
    }

    /// <summary>Whether the splash's sound has begun since the last call.</summary>
    static bool HasSounded()
    {
        // Asked before the reload, which empties the bank so that the next call finds only a sound
        // begun after this one. Loading is finished first, in frames that take no time.
        bool has = SoundBank.Find("SystemSE/splash") != null;
        while (SoundBank.IsAnyLoading) Loop.Step(0);
        SoundBank.Reload();
        return has;
    }

    /// <summary>
    /// The first entry lasts 0.2 + 1 + 0.2 seconds and ends at 1.4, the second at 1.9, the third at
    /// 3.1. So 1.3 is halfway through the first fade-out, and 1.95 a quarter into the last fade-in,
    /// where the background is a quarter of the way from green to blue: 00BF40.
    /// </summary>
    [Fact]
    public void Each_picture_has_its_time_and_then_the_next_scene_stands_alone()
    {
        var splash = Begin("""
            <Box> <SplashEntry Duration="1" Background="FF0000" FadeIn="true" FadeOut="true" Audio="true" /> </Box>
            <Box> <SplashEntry Duration="0.5" Background="00FF00" /> </Box>
            <Box> <SplashEntry Duration="1" Background="0000FF" FadeIn="true" /> </Box>
            """);
        // No frame ends together with a picture: the next one gets the rest.
        foreach (var (time, alphas, background, sounds) in new (float, float[], string, bool)[]
        {
            (.05f, [.25f, 0, 0], "FFBFBF", false), (.25f, [1, 0, 0], "FF0000", true), (1.15f, [1, 0, 0], "FF0000", false),
            (1.3f, [.5f, 0, 0], "FF0000", false), (1.5f, [0, 1, 0], "00FF00", false), (1.95f, [0, 0, .25f], "00BF40", false),
            (3.05f, [0, 0, 1], "0000FF", false),
        })
        {
            GoTo(time);
            Assert.Equal(alphas, splash.FindAll<SplashEntry>().Select(entry => MathF.Round(entry.Object.Get<Group>()!.Alpha, 3)));
            AssertColor(Color.Parse(background), splash.Find<Image>()!.Color.Vector);
            Assert.Equal(sounds, HasSounded());
            // The animation counts as moving until the last entry is fully visible, not until its
            // time is over.
            Assert.Equal(alphas[^1] < 1, splash.Find<SplashAnimation>()!.IsMoving);
        }
        GoTo(3.15f);
        Assert.Equal(["Next"], Scene.All.Select(scene => scene.Name));
    }

    /// <param name="alpha">A tenth of a second later.</param>
    [Theory]
    // While it comes, and before its seconds are over.
    [InlineData(false, .15f, 1, 2)]
    [InlineData(false, .25f, 1, 4)]
    [InlineData(false, .37f, .5f, Pictures)]
    [InlineData(true, .37f, 1, 7)]
    public void A_tap_skips_what_isnt_important_any_more_to_the_last_picture_of_its_film(bool isImportant, float tapped, float alpha, int picture)
    {
        var splash = Begin($"""
            <Box>
              <SplashEntry Duration="1" FadeIn="true" FadeOut="true" Important="{isImportant}" ImportantSeconds="0.1" Film="film" _screen="#screen" />
              <Image id="screen" fill="0" />
            </Box>
            """);
        // The tap is added between two frames, so the frame that ends at the tapped time is the
        // first to see it.
        GoTo(tapped - .1f);
        Input.Add(new(InputKind.PointerDown, Button: 1));
        GoTo(tapped);
        GoTo(tapped + .1f);
        Assert.Equal(alpha, splash.Find<Group>()!.Alpha, 1e-3f);
        // The background is the first image, so the entry's screen is the second. Tapped at 0.25,
        // the film runs on: at 0.35 it has played 0.15 seconds, 3.6 pictures, and shows the 4th.
        // Tapped at 0.37, after the protected time has ended at 0.3, it jumps to the 30th and the
        // fade-out is half done a tenth later.
        Assert.Equal(picture, FilmTests.Brightness(splash.FindAll<Image>()[1].Texture!));
    }

    [Fact]
    public void A_film_begins_with_its_sound_when_it_has_come_and_anew_when_it_is_over()
    {
        var splash = Begin("""
            <Box>
              <SplashEntry Duration="1.6" FadeIn="true" Audio="true" Film="film" _screen="#screen" />
              <Image id="screen" fill="0" />
            </Box>
            """);
        // Kept from the start, because the last check needs the texture after the splash has let
        // it go.
        var film = splash.FindAll<Image>()[1].Texture!;
        foreach (var (time, picture, sounds) in new[]
        {
            (.15f, 1, false), (.3f, 3, true), (.72f, 13, false), (1.4f, 29, false), (1.5f, 2, true), (1.6f, 4, false),
        })
        {
            // The film waits on picture 1 during the fade-in, starts at 0.2 and is over at 1.45.
            // At 1.5 it is 0.05 seconds into its second round, hence picture 2 and a new sound.
            GoTo(time);
            Assert.Equal((picture, sounds), (FilmTests.Brightness(film), HasSounded()));
        }
        // Without a fade-out the entry ends at 0.2 + 1.6 = 1.8.
        GoTo(1.9f);
        Assert.True(film.IsDisposed);
    }
}
