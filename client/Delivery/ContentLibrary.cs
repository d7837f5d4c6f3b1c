namespace DALU2;

/// <summary>
/// All that is delivered, from fetching to forgetting: what the content host has for this game, the catalogs in use, and what is kept on this
/// machine.
/// </summary>
public static class ContentLibrary
{
    static Task? opening;

    static AudioResourceManager Sounds => AudioResourceManager.Instance!;

    static MovieResourceManager Films => MovieResourceManager.Instance!;

    /// <summary>Assets and sounds can be found, so the game can go on whatever becomes of the host.</summary>
    public static bool IsUsable => AudioResourceManager.Instance is { IsCatalogLoaded: true } && OxelManager.CurrentLoadedCatalogVersions.Count > 0;

    /// <summary>Takes up what earlier runs have kept. Happens once, and never fails: what is missing comes with the update.</summary>
    public static Task OpenAsync() => opening ??= Open();

    static async Task Open()
    {
        CatalogInfoManager.Initialize(AppMetaInfoUtil.GetBundleVersion());
        AudioResourceManager.Initialize();
        MovieResourceManager.Initialize();
        await OxelManager.InitOxelInProduction();
        // What lies beside the game is read there.
        if (!ContentHost.IsFar) return;
        FileDownloader.Initialize();
        await Task.WhenAll(OxelManager.LoadCachedCatalogs(), Sounds.LoadCachedCatalog(), Films.LoadCachedCatalog());
    }

    /// <summary>Takes up what the host has now. What can't be had leaves in use what was.</summary>
    /// <param name="complete">Fetches what the game can't do without, and tells whether it is here. Until then the old assets stay in use.</param>
    /// <returns>False when the host wants a newer game than this one.</returns>
    /// <exception cref="CatalogLoadFailedException">Something the game needs can't be had.</exception>
    public static async Task<bool> UpdateAsync(Func<Task<bool>>? complete = null)
    {
        await OpenAsync();
        var info = CatalogInfoManager.Instance;
        await info.LoadCatalogInfo();
        if (info.ClientUpdateRequired) return false;
        // Dances belong to their songs: new ones come with new ones, or not at all.
        await Sounds.FetchCatalog(info.GetAudioCatalogVersion());
        if (!await OxelManager.LoadCatalogs(info.GetAssetCatalogs(), complete)) return true;
        await Sounds.LoadCatalog(info.GetAudioCatalogVersion());
        await UpdateFilms(info.GetMovieCatalogVersion());
        return true;
    }

    /// <summary>Without films the stage's screens show their patterns.</summary>
    static async Task UpdateFilms(string? version)
    {
        try
        {
            await Films.LoadCatalog(version);
        }
        catch (CatalogLoadFailedException e)
        {
            Log.Warning($"There are no new films: {e.InnerException?.Message}");
        }
    }

    /// <summary>Forgets everything, in use and on disk. The next update fetches it anew.</summary>
    /// <exception cref="CacheDeleteFailedException">Something can't be deleted; the next <see cref="OpenAsync"/> takes up what is left.</exception>
    public static void Clear()
    {
        Close();
        try
        {
            FileDownloader.DeleteAll();
            OxelManager.DeleteAllCache();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new CacheDeleteFailedException(e.Message, e);
        }
    }

    /// <summary>Nothing is in use any more. What is kept stays for the next <see cref="OpenAsync"/>.</summary>
    public static void Close()
    {
        opening = null;
        OxelManager.ClearCatalogs();
        AudioResourceManager.Instance?.ClearCatalog();
        MovieResourceManager.Instance?.ClearCatalog();
    }
}
