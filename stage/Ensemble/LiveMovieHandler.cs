namespace DALU2.Live;

/// <summary>
/// Films that take the stage's place for parts of a show. They follow the scene's time, so they need no player: after a pause or a jump the right
/// picture is there at once. While a film hasn't come, the stage is seen.
/// </summary>
public class LiveMovieHandler(IEnumerable<LiveFullMovie> movies) : IDisposable
{
    readonly LiveFullMovie[] movies = [.. movies.OrderBy(movie => movie.StartFrame)];
    readonly Dictionary<string, PictureFilm> films = [];
    LiveFullMovie? shown;

    public LiveMovieHandler(LiveSceneInformation scene) : this(scene.LiveFullMovies ?? []) { }

    IEnumerable<string> Files => movies.Select(movie => MovieResourceManager.FileOf(movie.AssetCode!)).Distinct();

    /// <summary>Bytes that have still to come.</summary>
    public long GetDownloadSize() => movies.Length == 0 ? 0 : MovieResourceManager.Instance!.GetDownloadSize(Files);

    public Task DownloadAsync(IProgress<float>? progress = null) =>
        movies.Length == 0 ? Task.CompletedTask : MovieResourceManager.Instance!.Download(Files, progress);

    /// <summary>Fetches what is missing, and opens all films.</summary>
    public async Task PrepareAsync()
    {
        await DownloadAsync();
        foreach (string code in movies.Select(movie => movie.AssetCode!).Distinct())
        {
            string path = await MovieResourceManager.Instance!.GetCacheOrDownload(MovieResourceManager.FileOf(code));
            films[code] = new(await File.ReadAllBytesAsync(path), code);
        }
    }

    /// <summary>Once a frame.</summary>
    /// <param name="sceneTime">In seconds.</param>
    public void OnUpdate(float sceneTime)
    {
        float frame = sceneTime * LiveSceneInformation.ReferenceFramerate;
        var movie = Array.Find(movies, movie => frame >= movie.StartFrame && frame < movie.StartFrame + movie.Duration);
        if (movie != null && (!IsWanted || !films.ContainsKey(movie.AssetCode!))) movie = null;
        if (movie != shown) Switch(movie);
        if (movie == null) return;
        float picture = movie.Framerate * (frame + movie.ClipIn - movie.StartFrame) / LiveSceneInformation.ReferenceFramerate;
        films[movie.AssetCode!].Show((int)MathF.Floor(picture));
    }

    protected virtual bool IsWanted => true;

    /// <summary>Its part of the show is over.</summary>
    protected virtual void OnEnded() { }

    void Switch(LiveFullMovie? movie)
    {
        var picture = LiveMainCameraEffect.Instance!;
        if (movie == null) picture.EndFullMovie();
        else
        {
            picture.BeginFullMovie(movie.AspectRatio);
            if (picture.FullMovie is { } image) image.Texture = films[movie.AssetCode!].Texture;
        }
        if (shown != null) OnEnded();
        shown = movie;
    }

    public void Dispose()
    {
        if (shown != null && LiveMainCameraEffect.HasInstance) LiveMainCameraEffect.Instance!.EndFullMovie();
        foreach (var film in films.Values) film.Dispose();
        films.Clear();
        GC.SuppressFinalize(this);
    }
}

/// <summary>The film of a section, which is only shown after the section was won, and once.</summary>
public sealed class LiveSppMovieHandler(Spp? section) : LiveMovieHandler(section is { IsMovie: true } ? [section.LiveFullMovie!] : [])
{
    bool isWon;

    protected override bool IsWanted => isWon;

    public void OnVarsetteTimeSucceed() => isWon = true;

    protected override void OnEnded() => isWon = false;
}
