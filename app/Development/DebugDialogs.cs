/*
 * Lists developer actions that open dialogs, play sounds or ask the server, each as a DebugRow
 * whose answer the scene displays. DebugRow.RunWith has checked the count of typed numbers before
 * a lambda runs, so typed[0] exists wherever a row has default numbers. A looping sound is kept in
 * endless until StopSound ends it, before the next sound or when the scene's Disposables go. Turn,
 * OpenPage and Choose all ask through Select and have to reckon with -1.
 */
using System.Reflection;

namespace Vemlo;

/// <summary>Dialogs that no screen of the game opens, and the game server.</summary>
static class DebugDialogs
{
    /// <summary>
    /// A long, so that the products below are computed in 64 bits: 300 gives 314,572,800, and 3000
    /// gives 3,145,728,000, which an int couldn't hold.
    /// </summary>
    const long Megabyte = 1024 * 1024;

    /// <summary>The sounds of occasions, by their names.</summary>
    static readonly MethodInfo[] Sounds = [.. typeof(OneshotSeManager).GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
        .Where(method => method.Name.StartsWith("Play", StringComparison.Ordinal)).OrderBy(method => method.Name, StringComparer.Ordinal)];

    /// <summary>
    /// The last sound that came back as a Playback. Until there is one it holds the default value,
    /// and StopSound is called on that too.
    /// </summary>
    static Playback endless;

    /// <summary>
    /// Has to stand below Sounds: static fields are initialized in the order of the text, and the
    /// first row reads Sounds.Length.
    /// </summary>
    public static readonly DebugRow[] Rows =
    [
        new($"The sound of an occasion: 1 to {Sounds.Length}", "1", typed => PlaySound(typed[0])),
        new("Turn one of your own settings on or off", null, _ => Turn()),
        new("The game server's address", null,
            async _ => await HostNameSettingDialogPresenter.SelectHostNameAsync() is { Length: > 0 } address ? address : "None."),
        new("Ask the game server what it offers", null, _ => AskForTitle()),
        new("Ask the game server who the player is", null, _ => AskForUser()),
        new("A list to choose from", null, _ => Choose()),
        new("A question about a large download: megabytes", "300",
            async typed => Told(await GlobalDialogPresenter.PromptAdditionalResourcesDownload(
                typed[0] * Megabyte, yesOnly: false, GlobalDialogPresenter.LargeDownloadCautions))),
        new("A question about the cache: megabytes", "300", async typed => Told(await GlobalDialogPresenter.PromptDeleteCache(typed[0] * Megabyte))),
        new("A page of the maker's", null, _ => OpenPage()),
        new("What the advertising id is for", null, async _ =>
        {
            await DialogPresenter.ShowAndDisposeAsync(AdvertisingIdPresenter.LoadAsync());
            return "";
        }),
    ];

    /// <summary>
    /// Numbers count from 1 in the ordinal order of the method names, so a new Play method can
    /// shift those after it.
    /// </summary>
    static async Task<string> PlaySound(int number)
    {
        // 0 becomes index -1, for which ElementAtOrDefault gives null just as it does beyond the
        // end. The check comes before StopSound, so a wrong number leaves a running sound alone.
        var sound = Sounds.ElementAtOrDefault(number - 1) ?? throw new KeyNotFoundException($"From 1 to {Sounds.Length}.");
        StopSound();
        // Every parameter is given true, so a Play method with a parameter that can't take a bool
        // makes Invoke throw. Only a result of type Task<Playback> is awaited and kept for
        // StopSound; other sounds are started and left to themselves.
        if (sound.Invoke(OneshotSeManager.Instance, [.. sound.GetParameters().Select(_ => (object)true)]) is Task<Playback> loop) endless = await loop;
        return sound.Name;
    }

    /// <summary>The count-up goes on until it is stopped.</summary>
    public static void StopSound() => endless.Stop();

    static string Told(bool answer) => answer ? "Yes." : "No.";

    static async Task<string> AskForTitle()
    {
        var (isSuccessful, title) = await Presenter.ExecuteSingleApi(canRetry: false, new TitleRequest());
        if (!isSuccessful) return "It offers nothing.";
        // A title without catalogs gives an empty list here, and the rest of the answer is still
        // told.
        string catalogs = string.Join('\n', title!.AssetCatalogs?.Select(catalog => $"{catalog.Name}: {catalog.CatalogVersion}") ?? []);
        return $"Time: {GlobalDataManager.Instance.CurrentTime:s}\nVersion: {title.ServerVersion}\n"
            + $"Sound: {title.AudioCatalogVersion?.Version}\nMovies: {title.MovieCatalogVersion?.Version}\n{catalogs}";
    }

    static async Task<string> AskForUser()
    {
        var (isSuccessful, user) = await Presenter.ExecuteSingleApi(canRetry: false, new UserShowRequest(ServerCommunicator.ClientId));
        return isSuccessful ? $"{user!.UserName} {user.UserLevel}" : "It doesn't say.";
    }

    /// <summary>
    /// The labels show the state before the choice, the answer the state after it. With -1 neither
    /// setting is turned, and the unchanged settings are saved and reported.
    /// </summary>
    static async Task<string> Turn()
    {
        var settings = DebugSettings.Instance;
        int chosen = await Select(new()
        {
            [0] = $"タイトルから開発者画面へ：{State(settings.UseDebugView)}",
            [1] = $"サーバーのアドレスを固定：{State(settings.ConnectionSettingFixed)}",
        }, "設定");
        if (chosen == 0) settings.UseDebugView = !settings.UseDebugView;
        if (chosen == 1) settings.ConnectionSettingFixed = !settings.ConnectionSettingFixed;
        settings.SavePreferences();
        return $"The title leads here: {settings.UseDebugView}\nThe server's address is fixed: {settings.ConnectionSettingFixed}";

        static string State(bool isOn) => isOn ? "オン" : "オフ";
    }

    /// <summary>Their addresses are settings, which most builds lack.</summary>
    static async Task<string> OpenPage()
    {
        (string Name, Func<bool> Open)[] pages =
        [
            ("ストア", BrowserUtil.OpenStore), ("お知らせ", BrowserUtil.OpenNews), ("サポート", BrowserUtil.OpenSupport), ("ヘルプ", BrowserUtil.OpenHelp),
            ("よくある質問", BrowserUtil.OpenQuestion), ("お問い合わせの前に", BrowserUtil.OpenBeforeContact), ("現在の不具合", BrowserUtil.OpenCurrentBug),
            ("重要事項", BrowserUtil.OpenImportantSubjects), ("続きから遊ぶには", BrowserUtil.OpenMusicGameContinueHelp),
            ("ステータスについて", BrowserUtil.OpenIdolStatusHelp), ("誕生日について", BrowserUtil.OpenCharacterFirstBirthdayHelp), ("写真", BrowserUtil.OpenPhoto),
        ];
        // Index counts from 0, so a chosen key is also the place in pages.
        int chosen = await Select(pages.Index().ToDictionary(page => page.Index, page => page.Item.Name), "ページ");
        // -1 has to be ruled out before pages is indexed. Each Open tells by its result whether
        // something was opened.
        return chosen < 0 ? "Nothing." : pages[chosen].Open() ? "It opens." : "It has no address, or nothing opens it.";
    }

    static async Task<string> Choose()
    {
        // The selector works with int keys, hence the cast of the id. Two songs with the same key
        // would make ToDictionary throw, and a song without a title is listed with an empty text.
        var songs = MasterManager.Instance.Database.MusicTable.All.ToDictionary(song => (int)song.Id, song => song.Title ?? "");
        int chosen = await Select(songs, "音楽");
        return chosen < 0 ? "Nothing." : $"{chosen}: {songs[chosen]}";
    }

    /// <returns>-1 when the list was closed without a choice.</returns>
    static async Task<int> Select(Dictionary<int, string> selections, string title)
    {
        // Keys.First() throws on an empty dictionary, so callers have to offer at least one entry.
        using var selector = await GlobalSelectorPresenter.LoadAsync(selections, selections.Keys.First(), title);
        await selector.ShowModalAsync();
        return selector.Canceled ? -1 : selector.SelectedId;
    }
}
