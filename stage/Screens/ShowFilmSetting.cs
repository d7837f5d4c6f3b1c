using DaluFramework;

namespace DALU2.Live;

/// <summary>
/// Lends a layer of a screen the film that the song's show marks in its track "Film". It keeps step with the song, whatever is skipped; while a film
/// hasn't come, the layer is empty.
/// </summary>
[Runs(Late = LateOrder.LayerSettings)]
public sealed class ShowFilmSetting : SettingBehaviour<UvAnimationSetting>
{
    public const string TrackName = "Film";

    [Authored] UvAnimationSetting _setting = new();

    SongShow? show;
    Track? marks;
    PictureFilm? film;
    string wanted = "";
    bool isShown;

    public override UvAnimationSetting? GetSetting() => isShown ? _setting : null;

    protected override void OnLateUpdate()
    {
        if (StageShow.Instance.Current != show) (show, marks) = (StageShow.Instance.Current, StageShow.Instance.Current?.Timeline?.Find(TrackName));
        isShown = false;
        if (marks == null) return;
        double time = LiveTimelineManager.Instance.SceneTime;
        for (int i = 0; i < marks.Clips.Count; i++)
        {
            var clip = marks.Clips[i];
            if (clip.End <= time) continue;
            // The next one comes while there is time.
            if (clip.DisplayName != wanted) Fetch(clip.DisplayName).Forget();
            if (film == null || !clip.Contains(time)) return;
            film.Show((int)(clip.ToLocalTime(time) * PictureFilm.Framerate));
            (isShown, _setting.Texture) = (true, film.Texture);
            return;
        }
    }

    /// <summary>Songs play on without a film that can't be had.</summary>
    async Task Fetch(string code)
    {
        wanted = code;
        film?.Dispose();
        film = null;
        if (MovieResourceManager.Instance is not { IsCatalogLoaded: true } movies) return;
        try
        {
            byte[] file = await File.ReadAllBytesAsync(await movies.GetCacheOrDownload(MovieResourceManager.FileOf(code)));
            if (IsAlive && wanted == code) film = new(file, code);
        }
        catch (Exception e) when (e is IOException or FileDownloadFailedException or KeyNotFoundException)
        {
            Log.Warning($"The film \"{code}\" is left out: {e.Message}");
        }
    }

    protected override void OnDestroyed() => film?.Dispose();
}
