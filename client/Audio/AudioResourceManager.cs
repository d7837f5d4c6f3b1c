/*
 * Turns sound banks into file names and leaves looking up, fetching and deleting those files to
 * the base class. Questions about an entity go through FilesOf, which lists its .scb and, with a
 * wave bank, its .swb. An entity that ships with the game lists no files, so it counts as present
 * and cached and adds nothing to sizes, downloads or deletions. Initialize has to run before
 * Instance is used.
 */
namespace DALU2;

/// <summary>Knows every downloadable sound file, fetches what is missing and says where a bank's files are.</summary>
public sealed class AudioResourceManager() : RawFileManager("audio", "VemloAudio", "Audio")
{
    /// <summary>The shipped setup of all sounds.</summary>
    public const string SCFFilePath = "Sound/dalu2.scf";

    /// <summary>Null before <see cref="Initialize"/>.</summary>
    public static AudioResourceManager? Instance { get; private set; }

    /// <summary>
    /// A later call keeps the same instance and only sets its host and hash option again.
    /// </summary>
    public static void Initialize()
    {
        Instance ??= new();
        Instance.SetHost(ContentHost.BaseAddress);
        Instance.SetUseHashUri(true);
    }

    public bool Has(IAudioEntity entity) => FilesOf(entity).All(Has);

    public bool IsHere(IAudioEntity entity) => FilesOf(entity).All(IsHere);

    public bool IsCached(IAudioEntity entity) => FilesOf(entity).All(IsCached);

    public long GetDownloadSize(IEnumerable<IAudioEntity> entities) => GetDownloadSize(entities.SelectMany(FilesOf));

    public long GetCachedSize(IEnumerable<IAudioEntity> entities) => entities.SelectMany(FilesOf).Where(IsCached).Sum(f => (long)GetInfo(f).Size);

    public void DeleteCache(IEnumerable<IAudioEntity> entities) => DeleteCache(entities.SelectMany(FilesOf));

    /// <inheritdoc cref="RawFileManager.Download"/>
    public Task Download(IEnumerable<IAudioEntity> entities, IProgress<float>? progress = null) => Download(entities.SelectMany(FilesOf), progress);

    public Task<AudioResource> PrepareAudioResource(IAudioEntity entity)
    {
        if (entity.IsRemoteResource) return PrepareAudioResource(entity.CueSheetName, entity.UseSwb);
        string path = $"Sound/Builtin/{entity.CueSheetName}";
        return Task.FromResult(new AudioResource(entity.CueSheetName, $"{path}.scb", entity.UseSwb ? $"{path}.swb" : ""));
    }

    public async Task<AudioResource> PrepareAudioResource(string cueSheetName, bool useSwb)
    {
        // The answers are read in the order of FilesOf: first the .scb, then the .swb, which is
        // there only with useSwb. Changing that order would swap the two paths.
        string[] paths = await GetTogether(FilesOf(cueSheetName, useSwb));
        return new(cueSheetName, paths[0], useSwb ? paths[1] : "");
    }

    static string[] FilesOf(IAudioEntity entity) => entity.IsRemoteResource ? FilesOf(entity.CueSheetName, entity.UseSwb) : [];

    static string[] FilesOf(string cueSheetName, bool useSwb) => useSwb ? [$"{cueSheetName}.scb", $"{cueSheetName}.swb"] : [$"{cueSheetName}.scb"];
}
