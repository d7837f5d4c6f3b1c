/*
 * Tests that a film is found, loaded and shown at the picture that belongs to a song's time. The
 * constructor builds a small stage and publishes a 40-picture film through a host folder and a
 * catalogue, which lets the movie handlers find it under the code "test". Since a picture's grey
 * is its number, Brightness reads back which one is shown, and Seen adds whether the film's object
 * is active at all. A handler must be prepared before an update can show anything. Dispose clears
 * the shared catalogue and the temporary folder.
 */
using DALU2;
using MessagePack;
using SkiaSharp;
using Tests.Engine.Graphics;

namespace Tests.Stage;

/// <summary>Films that take the stage's place.</summary>
public sealed class FilmTests : GraphicsTest, IDisposable
{
    const int Pictures = 40;
    readonly string folder = Directory.CreateTempSubdirectory("vemlo-films").FullName;
    readonly LiveMainCameraEffect stage;
    /// <summary>
    /// Start and length count 60 frames to a second, so it runs from 1 s up to, but not at, 3 s.
    /// ClipIn skips 30 frames, half a second, so the picture at 1 s is .5 × 10 = 5.
    /// </summary>
    readonly LiveFullMovie movie = new() { AssetCode = "test", StartFrame = 60, Duration = 120, ClipIn = 30, Framerate = 10, AspectRatio = 1 };

    public FilmTests()
    {
        Content.ShipViews();
        stage = new Template("""
            <Object>
              <LiveMainCameraEffect _opaqueCamera="#solid" _transparentCamera="#clear" _fullMovie="#movie" />
              <Object id="solid"> <Camera /> </Object> <Object id="clear"> <Camera /> </Object>
              <Object> <InterfaceLayer /> <Image id="movie" fill="0" active="false" /> </Object>
            </Object>
            """, "stage").Instantiate().Get<LiveMainCameraEffect>()!;
        Publish();
    }

    /// <summary>Each picture is as bright as its number.</summary>
    internal static byte[] Film(int first, int count)
    {
        var film = new AssetPack();
        PictureFilm.Pack(film, Enumerable.Range(first, count).Select(i =>
        {
            using var picture = new SKBitmap(4, 4);
            picture.Erase(new((byte)i, (byte)i, (byte)i));
            return picture.ToPng();
        }));
        return film.ToBytes();
    }

    void Publish()
    {
        byte[] file = Film(0, Pictures);
        // The ending of this name and the catalogue's Version must agree, and so must the name
        // under Catalogs and the argument of LoadCatalog.
        Write($"{MovieResourceManager.FileOf("test")}.1", file);
        var catalog = new RawAssetCatalog
        {
            Catalog = new() { [MovieResourceManager.FileOf("test")] = new() { Version = "1", Size = file.Length } },
        };
        Write("Catalogs/7", MessagePackSerializer.Serialize(catalog));
        DataFolder.MoveTo(Path.Combine(folder, "data"));
        FileDownloader.Initialize();
        ContentHost.UseFolder(Path.Combine(folder, "host"));
        MovieResourceManager.Initialize();
        MovieResourceManager.Instance!.ClearCatalog();
        Loop.Wait(MovieResourceManager.Instance.LoadCatalog("7"));

        void Write(string name, byte[] bytes)
        {
            string path = Path.Combine(folder, "host", "Movies", name);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(path, bytes);
        }
    }

    /// <summary>
    /// Hides the base's method. As the class names IDisposable again, a call through the interface
    /// lands here, and the base has to be called by hand.
    /// </summary>
    public new void Dispose()
    {
        // Others have no films.
        MovieResourceManager.Instance!.ClearCatalog();
        Directory.Delete(folder, true);
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>The number of the picture that is seen; none while it is the stage.</summary>
    int? Seen() => stage.FullMovie!.Object.Active ? Brightness(stage.FullMovie.Texture!) : null;

    internal static int Brightness(Texture film)
    {
        using var copy = new RenderTexture(4, 4, TextureFormat.Color);
        Drawing.Copy(film, copy);
        using var picture = copy.Read();
        return picture.GetPixel(2, 2).Red;
    }

    [Fact]
    public void A_film_follows_the_shows_time_to_the_picture_and_leaves_the_rest_to_the_stage()
    {
        using var films = new LiveMovieHandler(new LiveSceneInformation { LiveFullMovies = [movie] });
        // 1.5 s lies inside the film's span, so nothing is seen just because PrepareAsync hasn't
        // run yet.
        films.OnUpdate(1.5f);
        Assert.Null(Seen());
        Loop.Wait(films.PrepareAsync());
        // On, on, back, to the end, out of it and in again.
        foreach (var (time, expected) in new (float, int?)[] { (.9f, null), (1, 5), (1.1f, 6), (1.25f, 7), (1.02f, 5), (2.98f, 24), (3, null), (2, 15) })
        {
            // The picture is (time - 1 + .5) × 10, rounded down: 1.25 s gives 7.5 and so 7, 2.98 s
            // gives 24.8 and so 24.
            films.OnUpdate(time);
            Assert.Equal(expected, Seen());
        }
    }

    [Fact]
    public void A_sections_film_is_shown_once_after_the_section_was_won()
    {
        using var films = new LiveSppMovieHandler(new() { LiveFullMovie = movie });
        Loop.Wait(films.PrepareAsync());
        films.OnUpdate(1.5f);
        Assert.Null(Seen());
        films.OnVarsetteTimeSucceed();
        films.OnUpdate(1.5f);
        Assert.Equal(10, Seen());
        // 4 s is past the end at 3 s, which uses the film up; going back to 1.5 s then shows
        // nothing.
        films.OnUpdate(4);
        films.OnUpdate(1.5f);
        Assert.Null(Seen());
    }

    [Fact]
    public void Screens_show_what_a_song_marks_at_any_of_its_seconds()
    {
        stage.Object.DestroyNow();
        Content.ShipBuilt();
        var view = Loop.Wait(Vemlo.LiveSceneView.LoadAsync());
        var timeline = new TimelineAsset();
        timeline.Add<FullMovieTimelineTrack>(ShowFilmSetting.TrackName).AddClip(new FullMovieTimelineClip(), start: 1, duration: 1, "test");
        StageShow.Instance.Begin(new() { IsConcert = true, Timeline = timeline });
        var screen = Scene.FindAnywhere<ShowFilmSetting>()!;
        // The film is on its way; until then there is nothing.
        Assert.True(SpinWait.SpinUntil(() => SeenAt(1) != null, 60_000));
        // On, back, past its end and in again.
        Assert.Equal([12, 3, null, 21], new[] { 1.51f, 1.13f, 2, 1.88f }.Select(SeenAt));

        int? SeenAt(float time)
        {
            // The new time reaches the screen in the step that follows, so the step belongs
            // between setting and reading. The clip starts at 1 s and the expected numbers fit 24
            // pictures a second: .51 × 24 = 12.24 gives 12.
            view.SetSongTime(time);
            Loop.Step();
            return screen.GetSetting()?.Texture is { } picture ? Brightness(picture) : null;
        }
    }
}
