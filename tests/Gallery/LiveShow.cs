/*
 * Plays a whole song with several performers, described by one MusicGamePrepareResponse that is
 * either read from a file or put together from local records. Build loads the stage, resources,
 * films and music behind a cover, then starts the music and lets the show take its time from it.
 * From then on callbacks for each frame pass that time to the films and the shot number to the
 * overlay. Key presses work on the same fields, which Build has to fill first, so it registers the
 * keys last.
 */
using System.Globalization;
using DALU2;
using DALU2.Live.Character;
using MessagePack;
using LiveResourceHandler = DALU2.LiveResourceHandler;
using LiveSceneManager = DALU2.LiveSceneManager;

namespace Gallery;

/// <summary>
/// A song with several performers, from its records: "--song 17", "--from 42" begins that many seconds later, "--who 2,6,40" lets others dance it,
/// "--setting encore" plays a choice below content/views/Data/PlaySettings, "--slowly on" switches the section on that waits for it. "--quality HighMovie"
/// shows it as fine as that from now on. "--keep FILE" writes the performance down as a game server would send it, "--message FILE" plays what such a
/// message describes.
/// </summary>
/// <remarks>
/// Space pauses, the arrows jump five seconds, S switches the section. What these show is remembered: T the words that are sung, W what wider and higher
/// screens see as well ("--wide on" does it for a film), L lines around what all of them see with the number of the shot, N all equally tall.
/// </remarks>
public sealed class LiveShow : StageExhibit
{
    public override string About => "A song with several performers, cut from shot to shot, with sections that take over.";

    LiveSceneManager? show;
    AspectRangeUI overlay = null!;
    LiveEditorSetting wishes = null!;
    MusicGameBgmHandler music = null!;
    LiveSppMovieHandler sectionFilm = null!;

    /// <summary>
    /// Paused or not yet built, it gives 0 and not the second at which the show stands.
    /// </summary>
    public override double Seconds => show is { IsPlaying: true } ? show.Time : 0;

    public override async Task Build()
    {
        await TrainedPlayer.OpenContent();
        if (Option("--quality") is { } quality)
        {
            var picture = new LiveQualitySetting();
            // Enum.Parse heeds upper and lower case and throws on an unknown name, which ends
            // Build before anything of the song is loaded.
            picture.Reset(Enum.Parse<QualityType>(quality));
            picture.SavePreferences();
        }
        // A message replaces the local records entirely: "--song", "--who" and "--setting" are
        // read only on the way through Describe.
        var performance = Option("--message") is { } message ? MessagePackSerializer.Deserialize<MusicGamePrepareResponse>(File.ReadAllBytes(message))
            : Describe(Number("--song", 17));
        // The serializer is the one that "--message" reads with, so a kept file can be played
        // again.
        if (Option("--keep") is { } file) File.WriteAllBytes(file, MessagePackSerializer.Serialize(performance));
        // The id comes from the performance and not from the option, since a message may name
        // another song.
        long song = performance.LiveSceneInformation!.Id;
        var stage = await LiveSceneView.LoadAsync();
        stage.SetSceneType(LiveSceneType.Training);
        stage.UpdateSceneState();
        var resources = new LiveResourceHandler(performance);
        using var cover = await MusicGameLoadingTransitionView.LoadAsync(song, new ShippedPictures());
        string title = MasterManager.Instance.Database.MusicTable.FindById(song).Title!;
        cover.SetDescription($"{title} {ByteSizeFormatter.ByteWithUnit(resources.GetDownloadSize())}", 0);
        cover.SetDescription("ステージ", 1);
        await cover.ShowAsync();
        await resources.DownloadResources(Gauge(0));
        // Fills the first line outright, so that it doesn't hang on the last report of the
        // download.
        cover.OnProgressUpdate(1, 0);
        var setting = await resources.LoadResources(Gauge(1));
        stage.PlayShow(song);
        show = LiveSceneManager.Instance;
        show.Initialize(setting, autoUpdateTimelineBranch: true, forceActualScale: true);
        await show.WarmUpDirectors();
        wishes = LiveEditorSetting.LoadPreferences();
        AddOverlay(performance.Lyrics, await Load<FrameIntervalAsset>($"Dances/{song}/Shots"));
        // With "--wide" the remembered wishes are passed over, the equal height among them, until
        // T, W, L or N goes through ShowAsWished.
        if (Option("--wide") != null) overlay.UpdateView(fullAspectRange: true, showLine: true, showLyrics: true); else ShowAsWished();
        var films = new LiveMovieHandler(performance.LiveSceneInformation);
        await films.PrepareAsync();
        sectionFilm = new(performance.Spp);
        await sectionFilm.PrepareAsync();
        // Both films follow show.Time, so a jump needs no call to them. They are prepared before
        // the first of these calls.
        EachFrame(() =>
        {
            films.OnUpdate(show.Time);
            sectionFilm.OnUpdate(show.Time);
        });

        music = new(new AudioEntity($"songs/{song}", isRemoteResource: true, useSwb: true));
        await music.LoadAudioAsync(0);
        await cover.HideAsync();
        music.StartGame();
        // The music runs before its clock is handed over, and the show plays only once it has that
        // clock.
        show.SongTime = music.GetSongTime;
        show.Play();
        if (Option("--slowly") != null) SwitchSection();
        // The invariant culture reads "42.5" alike whatever the language of the machine.
        if (Option("--from") is { } from) await Jump(float.Parse(from, CultureInfo.InvariantCulture));
        EachKey(Press);

        Progress<float> Gauge(int line) => new(share => cover.OnProgressUpdate(share, line));
    }

    /// <summary>
    /// Builds the performance from local records; an unknown song throws with a list of the ids
    /// that exist.
    /// </summary>
    static MusicGamePrepareResponse Describe(int id)
    {
        var song = LiveSongAsset.LoadAsset(id)
            ?? throw new FileNotFoundException(
                $"Nobody dances to song {id}. There are: {string.Join(", ", LiveSongAsset.LoadAllAssets().Select(song => song.Id))}.");
        if (Option("--who") is { } others)
        {
            int[] chosen = [.. others.Split(',').Select(int.Parse)];
            // Replaces by place: with "2,6,40" a usual cast of 1, 3, 5, 7 becomes 2, 6, 40, 7. Ids
            // beyond the size of the cast are dropped.
            song.CharacterIds = [.. song.CharacterIds.Select((usual, place) => place < chosen.Length ? chosen[place] : usual)];
        }
        // The throw belongs to the named choice alone, because ?? binds tighter than the
        // conditional operator.
        var choice = Option("--setting") is not { } name ? LiveMockActivator.GetUsualPlaySetting(song)
            : Resources.Load<LivePlaySettingAsset>(LivePlaySettingAsset.AssetDirectoryPath + name)
            ?? throw new FileNotFoundException($"There is no choice \"{name}\".");
        return LiveMockActivator.GetPlaySetting(song, choice);
    }

    void AddOverlay(LyricsTimelineData? words, FrameIntervalAsset shots)
    {
        var page = new Template("""
            <Box fill="0"> <InterfaceLayer /> <AspectRangeUI _fullAspectLines="#lines" _lyricsText="#words" _noLyricsMessage="♪" />
              <Box id="lines" fill="0">
                <Image fill="167,94,167,652" sprite="plain" paint="yellow" /> <Image fill="167,652,167,94" sprite="plain" paint="yellow" />
                <Image at="167,94 4x562" sprite="plain" paint="yellow" /> <Image at="R171,94 4x562" sprite="plain" paint="yellow" />
                <Image name="Tens" at="184,106 48x72" /> <Image name="Ones" at="228,106 48x72" /> </Box>
              <Text id="words" at="M-400,640 800x60" fontSize="38" weight="900" align="0.5,0.5" paint="white" outline="5" outlinePaint="ink" />
            </Box>
            """, "gallery").Instantiate();
        overlay = page.Get<AspectRangeUI>()!;
        overlay.Lyrics = words;
        Image tens = page.FindAll<Image>().First(image => image.Object.Name == "Tens"),
            ones = page.FindAll<Image>().First(image => image.Object.Name == "Ones");
        var digits = Resources.Load<NumberSpriteFontAsset>("Data/Digits")!.Digits;
        EachFrame(() =>
        {
            // Shows the last two digits: shot 7 gives 0 and 7, shot 137 gives 3 and 7. The digit
            // pictures are therefore indexed by their value.
            int number = shots.FindShot(LiveTimelineManager.Instance.SceneFrame);
            (tens.Texture, ones.Texture) = (digits[number / 10 % 10], digits[number % 10]);
        });
    }

    void ShowAsWished()
    {
        overlay.LoadSettings();
        LiveCharacterManager.Instance.IsCharacterNormalScale = wishes.IsCharacterNormalSize;
    }

    /// <summary>
    /// Takes the wish by reference, so that four keys share one path. Saving comes before
    /// ShowAsWished, which has the overlay load its settings again.
    /// </summary>
    void Change(ref bool wish)
    {
        wish = !wish;
        wishes.SavePreferences();
        ShowAsWished();
    }

    /// <summary>It is a performer in slow motion, or a film.</summary>
    void SwitchSection()
    {
        // A show with SPP managers switches a performer's section; without them the switch goes to
        // the film.
        if (show!.SPPManagers.Count > 0) show.SwitchSPP("");
        else sectionFilm.OnVarsetteTimeSucceed();
    }

    async Task Jump(float time)
    {
        // At 3 seconds "Left" asks for -2 and gets 0; with a duration of 120, "Right" at 118 gets
        // 119. Clamp throws if the duration is below 1.
        time = Math.Clamp(time, 0, show!.Duration - 1);
        // Takes the music's clock away while the music seeks, so that the show doesn't follow it
        // halfway. It is given back once both stand at the new time.
        show.SongTime = null;
        await music.ForceAdjustTime(time);
        show.Time = time;
        show.SongTime = music.GetSongTime;
    }

    void Press(string key)
    {
        switch (key)
        {
            // The guarded case must stay first: the plain "Space" below it then means that the
            // show is paused.
            case "Space" when show!.IsPlaying:
                music.PauseGame();
                show.Pause(pauseSpring: true);
                break;
            case "Space":
                music.Resume();
                show.Play();
                break;
            case "Left" or "Right":
                // The jump runs on by itself, as a key press can't wait for the music to seek.
                Jump(show!.Time + (key == "Left" ? -5 : 5)).Forget();
                break;
            case "S":
                SwitchSection();
                break;
            case "T":
                Change(ref wishes.DisplayAspectRangeUILyrics);
                break;
            case "W":
                Change(ref wishes.DisplayAspectRangeUI);
                break;
            case "L":
                Change(ref wishes.DisplayAspectRangeUILine);
                break;
            case "N":
                Change(ref wishes.IsCharacterNormalSize);
                break;
        }
    }
}
