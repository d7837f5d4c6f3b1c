namespace Vemlo;

/// <summary>What takes its time at the start.</summary>
public enum StartStep { Content, Download, Stage }

/// <summary>Stands between the start and the player.</summary>
public interface IStartGuide
{
    /// <param name="share">How much of the step is done, from 0 to 1.</param>
    void Report(StartStep step, float share);

    /// <summary>Ends when the player has read them.</summary>
    Task ShowTerms();

    Task TellOfNewerGame();

    Task TellOfMissingSpace(long needed, long free);

    Task<bool> AgreesToDownload(long size);

    /// <summary>Runs something that may fail, and tells why it did.</summary>
    Task<bool> Try(Func<Task> action);
}

/// <summary>Gets ready what the game needs, from its facts to its first music. It can run again at any time: what is ready takes no time.</summary>
public sealed class GameStart(IStartGuide guide)
{
    const string TermsOfServiceConfirmPrefsKey = "TitlePresenter-TermsOfServiceConfirm", TitleBgm = "bgm_main_page", WaitingBgm = "bgm_title";
    const int ConcurrentDownloads = 5;
    const float MegabytesToAskFor = 5;

    /// <returns>False when the player declined, or has read what went wrong.</returns>
    public async Task<bool> RunAsync()
    {
        MasterManager.Instance.Initialize();
        await ShowTermsOnce();
        if (!await StorageNotices.OpenRecord()) return false;
        // The game may have moved, and the desktop must find it.
        if (GameData.Instance.LoadCharacter()) PushNotificationManager.Refresh();
        if (!await UpdateContent() || !await DownloadStage()) return false;
        guide.Report(StartStep.Stage, 0);
        await StageRehearsal.RunAsync();
        await BeginMusic();
        await AttributionUtil.ConfirmTracking();
        guide.Report(StartStep.Stage, 1);
        return true;
    }

    async Task ShowTermsOnce()
    {
        if (Preferences.Has(TermsOfServiceConfirmPrefsKey)) return;
        await guide.ShowTerms();
        Preferences.Set(TermsOfServiceConfirmPrefsKey, 1);
    }

    /// <summary>When the host is away, has something wrong or breaks off halfway, the content of the last run does as well.</summary>
    async Task<bool> UpdateContent()
    {
        guide.Report(StartStep.Content, 0);
        await ContentLibrary.OpenAsync();
        bool isNewEnough = true;
        if (!await guide.Try(Update)) return false;
        if (!isNewEnough) await guide.TellOfNewerGame();
        return isNewEnough;

        async Task Update()
        {
            try
            {
                isNewEnough = await ContentLibrary.UpdateAsync(ContentLibrary.IsUsable && IsStageHere() ? CompleteUpdate : null);
            }
            catch (CatalogLoadFailedException e) when (ContentLibrary.IsUsable)
            {
                Log.Warning($"The game goes on with the content of its last run: {e.InnerException?.Message}");
            }
        }
    }

    static bool IsStageHere()
    {
        using var loader = new LiveInitialResourceLoader();
        return loader.IsComplete;
    }

    /// <summary>Content that belongs to another version of the game doesn't take the place of this one's.</summary>
    async Task<bool> CompleteUpdate()
    {
        using var loader = new LiveInitialResourceLoader();
        if (loader.IsKnown) return await DownloadStage();
        Log.Warning("The content of before stays in use: the new one lacks something that this game needs.");
        return false;
    }

    /// <summary>Fetches what the main scene needs, a few pieces at a time; asks first when it is much.</summary>
    async Task<bool> DownloadStage()
    {
        using var loader = new LiveInitialResourceLoader();
        long size = loader.GetDownloadSize();
        if (size < 1) return true;
        if (DataFolder.FreeBytes is { } free && free < size)
        {
            await guide.TellOfMissingSpace(size, free);
            return false;
        }
        if (size * (1 / 1024f) * (1 / 1024f) > MegabytesToAskFor && !await guide.AgreesToDownload(size)) return false;
        return await guide.Try(async () =>
        {
            guide.Report(StartStep.Download, .05f);
            // It ships with the game, so there is something to hear already.
            BgmHandlerSwitcher.Instance.SwitchBgmHandler<NormalBgmHandler>().SwitchBgm(WaitingBgm);
            var groups = loader.GetDownloadingTasks().Chunk(ConcurrentDownloads).ToArray();
            for (int i = 0; i < groups.Length; i++)
            {
                guide.Report(StartStep.Download, i * .95f / groups.Length + .05f);
                await Task.WhenAll(groups[i].Select(download => download()));
            }
            guide.Report(StartStep.Download, 1);
        });
    }

    static async Task BeginMusic()
    {
        var music = BgmHandlerSwitcher.Instance.SwitchBgmHandler<NormalBgmHandler>();
        music.SwitchBgm(TitleBgm);
        await Frames.Until(() => !music.IsLoading);
    }
}
