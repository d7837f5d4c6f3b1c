using System.Globalization;
using DALU2;
using DALU2.Live;
using DALU2.Live.Character;
using MessagePack;
using Vemlo;
using LiveResourceHandler = DALU2.LiveResourceHandler;
using LiveSceneManager = DALU2.LiveSceneManager;

namespace Gallery;

/// <summary>
/// A song that several perform, from its records: "--song 17", "--from 42" begins that many seconds later, "--who 2,6,40" lets others dance it, "--slowly
/// on" switches the section on that waits for it. "--keep FILE" writes the performance down as a game server would send it, "--message FILE" plays what such a message describes. Space
/// pauses, the arrows jump five seconds, S switches the section. The preferences of a <see cref="LiveEditorSetting"/> say how tall everybody is.
/// </summary>
public sealed class LiveShow : StageExhibit
{
    public override string About => "A song with several performers, cut from shot to shot, with sections that take over.";

    LiveSceneManager? show;
    MusicGameBgmHandler music = null!;
    LiveSppMovieHandler sectionFilm = null!;

    public override double Seconds => show is { IsPlaying: true } ? show.Time : 0;

    public override async Task Build()
    {
        await TrainedPlayer.OpenContent();
        var performance = Option("--message") is { } message ? MessagePackSerializer.Deserialize<MusicGamePrepareResponse>(File.ReadAllBytes(message))
            : Describe(Number("--song", 17));
        if (Option("--keep") is { } file) File.WriteAllBytes(file, MessagePackSerializer.Serialize(performance));
        long song = performance.LiveSceneInformation!.Id;
        var stage = await LiveSceneView.LoadAsync();
        stage.SetSceneType(LiveSceneType.Training);
        stage.UpdateSceneState();
        var resources = new LiveResourceHandler(performance);
        using var pictures = new AssetMap(beginLoadRequestsImmediately: true);
        using var cover = await MusicGameLoadingTransitionView.LoadAsync(song, pictures);
        cover.SetDescription($"{MasterManager.Instance.Database.MusicTable.FindById(song).Title} {ByteSizeFormatter.ByteWithUnit(resources.GetDownloadSize())}", 0);
        cover.SetDescription("ステージ", 1);
        await cover.ShowAsync();
        await resources.DownloadResources(Gauge(0));
        cover.OnProgressUpdate(1, 0);
        var setting = await resources.LoadResources(Gauge(1));
        stage.PlayShow(song);
        show = LiveSceneManager.Instance;
        show.Initialize(setting, autoUpdateTimelineBranch: true, forceActualScale: true);
        LiveCharacterManager.Instance.IsCharacterNormalScale = Preferences.Has(LiveEditorSetting.PrefsKeys.IsCharacterNormalSize) && LiveEditorSetting.LoadPreferences().IsCharacterNormalSize;
        await show.WarmUpDirectors();
        ShowOverlay(performance.Lyrics, await Load<FrameIntervalAsset>($"Dances/{song}/Shots"));
        var films = new LiveMovieHandler(performance.LiveSceneInformation);
        await films.PrepareAsync();
        sectionFilm = new(performance.Spp);
        await sectionFilm.PrepareAsync();
        EachFrame(() =>
        {
            films.OnUpdate(show.Time);
            sectionFilm.OnUpdate(show.Time);
        });

        music = new(new AudioEntity($"songs/{song}", isRemoteResource: true, useSwb: true));
        await music.LoadAudioAsync(0);
        await cover.HideAsync();
        music.StartGame();
        show.SongTime = music.GetSongTime;
        show.Play();
        if (Option("--slowly") != null) SwitchSection();
        if (Option("--from") is { } from) await Jump(float.Parse(from, CultureInfo.InvariantCulture));
        EachKey(Press);

        Progress<float> Gauge(int line) => new(share => cover.OnProgressUpdate(share, line));
    }

    static MusicGamePrepareResponse Describe(int id)
    {
        var song = LiveSongAsset.LoadAsset(id)
            ?? throw new FileNotFoundException($"Nobody dances to song {id}. There are: {string.Join(", ", LiveSongAsset.LoadAllAssets().Select(song => song.Id))}.");
        if (Option("--who") is { } others)
        {
            int[] chosen = [.. others.Split(',').Select(int.Parse)];
            song.CharacterIds = [.. song.CharacterIds.Select((usual, place) => place < chosen.Length ? chosen[place] : usual)];
        }
        return LiveMockActivator.GetPlaySetting(song, LiveMockActivator.GetUsualPlaySetting(song));
    }

    /// <summary>The words that are sung; "--wide on" shows what other screens see as well, with lines around what all see, and the number of the shot.</summary>
    static void ShowOverlay(LyricsTimelineData? words, FrameIntervalAsset shots)
    {
        var page = new Template("""
            <Box fill="0"> <InterfaceLayer /> <AspectRangeUI _fullAspectLines="#lines" _lyricsText="#words" _noLyricsMessage="♪" />
              <Box id="lines" fill="0"> <Image fill="167,94,167,652" sprite="plain" paint="yellow" /> <Image fill="167,652,167,94" sprite="plain" paint="yellow" />
                <Image at="167,94 4x562" sprite="plain" paint="yellow" /> <Image at="R171,94 4x562" sprite="plain" paint="yellow" /> </Box>
              <Box id="number" at="184,106 96x72"> <Image name="Tens" at="0,0 48x72" /> <Image name="Ones" at="44,0 48x72" /> </Box>
              <Text id="words" at="M-400,640 800x60" fontSize="38" weight="900" align="0.5,0.5" paint="white" outline="5" outlinePaint="ink" />
            </Box>
            """, "gallery").Instantiate();
        var overlay = page.Get<AspectRangeUI>()!;
        overlay.Lyrics = words;
        bool isWide = Option("--wide") != null;
        overlay.UpdateView(isWide, showLine: isWide, showLyrics: true);
        var (tens, ones) = (page.FindAll<Image>().First(image => image.Object.Name == "Tens"), page.FindAll<Image>().First(image => image.Object.Name == "Ones"));
        tens.Transform.Parent!.Object.Active = isWide;
        var digits = Resources.Load<NumberSpriteFontAsset>("Data/Digits")!.Digits;
        EachFrame(() =>
        {
            int number = shots.FindShot(LiveTimelineManager.Instance.SceneFrame);
            (tens.Texture, ones.Texture) = (digits[number / 10 % 10], digits[number % 10]);
        });
    }

    /// <summary>It is somebody in slow motion, or a film.</summary>
    void SwitchSection()
    {
        if (show!.SPPManagers.Count > 0) show.SwitchSPP("");
        else sectionFilm.OnVarsetteTimeSucceed();
    }

    async Task Jump(float time)
    {
        time = Math.Clamp(time, 0, show!.Duration - 1);
        show.SongTime = null;
        await music.ForceAdjustTime(time);
        show.Time = time;
        show.SongTime = music.GetSongTime;
    }

    void Press(string key)
    {
        switch (key)
        {
            case "Space" when show!.IsPlaying:
                music.PauseGame();
                show.Pause(pauseSpring: true);
                break;
            case "Space":
                music.Resume();
                show.Play();
                break;
            case "Left" or "Right":
                Jump(show!.Time + (key == "Left" ? -5 : 5)).Forget();
                break;
            case "S":
                SwitchSection();
                break;
        }
    }
}
