using DALU2;
using MessagePack;

namespace Tests.Client;

/// <summary>What the game has of its content after the network, the host or the disk failed it.</summary>
public sealed class LibraryTests : DeliveryTest
{
    public LibraryTests()
    {
        ContentHost.BaseAddress = Server.Address;
        ContentLibrary.Close();
    }

    [Fact]
    public void After_its_cache_was_deleted_the_game_starts_without_a_network()
    {
        Publish(("talk/b", "poses/sit", 700));
        Assert.True(Loop.Wait(ContentLibrary.UpdateAsync()));
        Load("poses/sit");
        ContentLibrary.Clear();
        Assert.False(ContentLibrary.IsUsable);
        // The preferences are no part of it, and are written when half a second has passed.
        Assert.DoesNotContain(Directory.EnumerateFiles(DataFolder.Persistent, "*", SearchOption.AllDirectories),
            file => !Path.GetFileName(file).StartsWith("preferences", StringComparison.Ordinal));

        Loop.Wait(ContentLibrary.UpdateAsync());
        Load("poses/sit");
        Server.Faults[""] = Answer.Missing;
        StartAgain();
        Assert.Throws<CatalogLoadFailedException>(() => Loop.Wait(ContentLibrary.UpdateAsync()));
        Assert.True(ContentLibrary.IsUsable);
        Assert.Equal(700, Load("poses/sit").Length);
    }

    /// <summary>Then all that he has is older than what the cache throws away.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void After_a_long_holiday_the_stage_is_still_here(bool hasNetwork)
    {
        Publish(("3dlive/common/b", "poses/sit", 700), ("3dlive/shows/1", "shows/1", 800));
        Loop.Wait(ContentLibrary.UpdateAsync());
        Load("poses/sit");
        Load("shows/1");
        foreach (string file in Directory.EnumerateFiles(BundleFolder, "*", SearchOption.AllDirectories))
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-40));
        Preferences.Set(OxelManager.LastMarkAsUsedPrefsKey, "0");
        Oxel.Oxel.BundleCache = new(BundleFolder);
        if (!hasNetwork) Server.Faults[""] = Answer.Missing;
        StartAgain();
        if (hasNetwork) Loop.Wait(ContentLibrary.UpdateAsync());
        Server.Faults[""] = Answer.Missing;
        Assert.Equal(700, Load("poses/sit").Length);
        // What is only fetched for a song does go.
        Assert.Equal(hasNetwork ? 1 : 2, Directory.EnumerateFiles(BundleFolder, "*", SearchOption.AllDirectories).Count());
    }

    [Theory]
    [InlineData("/catalogs/main", Answer.Missing)]
    [InlineData("/catalogs/main", Answer.Damaged)]
    [InlineData("catalog-info", Answer.Damaged)]
    public void A_new_catalog_that_cant_be_had_leaves_the_old_one_in_use(string file, Answer answer)
    {
        Publish(("talk/b", "poses/sit", 700));
        Loop.Wait(ContentLibrary.UpdateAsync());
        Load("poses/sit");
        Publish(("talk/b", "poses/sit", 800));
        Server.Faults[file] = answer;
        for (int i = 0; i < 2; i++)
        {
            Assert.Throws<CatalogLoadFailedException>(() => Loop.Wait(ContentLibrary.UpdateAsync()));
            Assert.Equal((true, 700), (ContentLibrary.IsUsable, Load("poses/sit").Length));
            StartAgain();
        }
    }

    /// <summary>Catalogs that can be read, but not used.</summary>
    public static readonly TheoryData<object?[]> Useless = new()
    {
        // An asset without an address.
        new object?[] { 1, new[] { "" }, new[] { "Assets" }, None, None, None, new object[] { new object?[] { 0, null, 0, null } }, None },
        // An asset whose bundle is listed under another name.
        new object?[]
        {
            1, new[] { "poses/sit", "bundle", "elsewhere" }, new[] { "Assets" }, None, None, None,
            new object[] { new object?[] { 0, null, 0, new[] { 1 } }, new object?[] { 1, 2, 0, null } }, new[] { new[] { 0 } },
        },
    };

    static string[] None => [];

    [Theory]
    [MemberData(nameof(Useless))]
    public void A_new_catalog_that_cant_be_used_leaves_the_old_one_in_use(object?[] document)
    {
        string old = Publish(("talk/b", "poses/sit", 700)), info = Path.Combine(Server.Folder, "vemlo", "catalog-info");
        Loop.Wait(ContentLibrary.UpdateAsync());
        Load("poses/sit");
        File.WriteAllBytes(Path.Combine(Server.Folder, "catalogs", "main.Android.catalog.next"), MessagePackSerializer.Serialize(document));
        File.WriteAllText(info, File.ReadAllText(info).Replace(old, "next"));
        for (int i = 0; i < 2; i++)
        {
            var failure = Assert.Throws<CatalogLoadFailedException>(() => Loop.Wait(ContentLibrary.UpdateAsync()));
            Assert.Equal("Failed to import the catalogs.", failure.Message);
            Assert.Equal((true, 700), (ContentLibrary.IsUsable, Load("poses/sit").Length));
            StartAgain();
        }
    }

    /// <summary>The new catalog came, but not all that it names: the connection broke, or the player had no time for it.</summary>
    /// <param name="isAnswered">Otherwise the game ends meanwhile.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_update_that_isnt_completed_can_be_left_for_later(bool isAnswered)
    {
        Publish(("3dlive/b", "poses/sit", 700));
        Loop.Wait(ContentLibrary.UpdateAsync());
        Load("poses/sit");
        string next = Publish(("3dlive/b", "poses/sit", 800));
        var answer = new TaskCompletionSource<bool>();
        var update = ContentLibrary.UpdateAsync(() => answer.Task);
        Loop.Wait(Frames.Until(() => Oxel.Oxel.Instance.GetDownloadSize("poses/sit") > 0).AsTask());
        Assert.Equal(800, Load("poses/sit").Length);
        if (isAnswered)
        {
            answer.SetResult(false);
            Loop.Wait(update);
        }
        else StartAgain();
        Assert.Equal(700, Load("poses/sit").Length);

        int asked = Server.Requests.Count;
        Loop.Wait(ContentLibrary.UpdateAsync());
        Assert.Equal((next, 800), (OxelManager.CurrentLoadedCatalogVersions["main"], Load("poses/sit").Length));
        Assert.DoesNotContain(Server.Requests.Skip(asked), request => request.Contains(next) || request.Contains("3dlive"));
        Assert.Single(Directory.EnumerateFiles(BundleFolder, "*", SearchOption.AllDirectories));
    }

    /// <param name="second">The host lacks it, or names the first one twice.</param>
    [Theory]
    [InlineData("events")]
    [InlineData("main")]
    public void Catalogs_change_together_or_not_at_all(string second)
    {
        string old = Publish(("talk/b", "poses/sit", 700));
        Loop.Wait(LoadCatalog(old));
        Load("poses/sit");
        string next = Publish(("talk/b", "poses/sit", 800));
        Assert.Throws<CatalogLoadFailedException>(() => Loop.Wait(OxelManager.LoadCatalogs(
            [new() { Name = "main", CatalogVersion = next }, new() { Name = second, CatalogVersion = old }])));
        StartAgain();
        Assert.Equal(700, Load("poses/sit").Length);
        Loop.Wait(LoadCatalog(next));
        Assert.Equal(800, Load("poses/sit").Length);
    }

    /// <summary>A run that ends between a new file's coming and the old one's going leaves both.</summary>
    [Fact]
    public void Of_two_catalogs_on_disk_the_newer_one_counts_that_can_be_read()
    {
        string old = Publish(("talk/b", "poses/sit", 700)), kept = Path.Combine(FileDownloader.BasePath, "catalog_file", "main");
        Loop.Wait(ContentLibrary.UpdateAsync());
        byte[] file = File.ReadAllBytes(Path.Combine(kept, old));
        string next = Publish(("talk/b", "poses/sit", 800));
        Loop.Wait(ContentLibrary.UpdateAsync());
        Assert.Equal(next, Path.GetFileName(Assert.Single(Directory.EnumerateFiles(kept))));

        Server.Faults[""] = Answer.Missing;
        foreach (string expected in new[] { next, old })
        {
            File.WriteAllBytes(Path.Combine(kept, old), file);
            File.SetLastWriteTimeUtc(Path.Combine(kept, old), DateTime.UtcNow.AddHours(-1));
            StartAgain();
            Assert.Equal(expected, OxelManager.CurrentLoadedCatalogVersions["main"]);
            File.WriteAllBytes(Path.Combine(kept, next), [1, 2, 3]);
        }
    }

    [Theory]
    [InlineData("1.1", "a b", "1.1.0", false)]
    [InlineData("1.1.7", "a b", "1.2", true)]
    [InlineData("1.10.2", "a c", "1.9.9", false)]
    [InlineData("2.0", "a", "", false)]
    public void The_host_names_the_catalogs_for_each_version_of_the_game(string version, string catalogs, string required, bool isTooOld)
    {
        var info = new CatalogInfoManager(version);
        info.ParseCatalogInfo($$"""
            { "requiredClientVersion": "{{required}}", "assetCatalogs": [
                { "name": "a", "clientVersion": "", "osType": 2, "catalogVersion": "1" }, { "name": "b", "clientVersion": "1.1", "osType": 2, "catalogVersion": "1" },
                { "name": "c", "clientVersion": "1.10", "osType": 2, "catalogVersion": "1" }, { "name": "d", "clientVersion": "", "osType": 1, "catalogVersion": "1" },
                { "name": null, "clientVersion": "", "osType": 2, "catalogVersion": "1" }, { "name": "e", "clientVersion": "", "osType": 2 }, null ],
              "audioCatalogs": [{ "clientVersion": "1.", "catalogVersion": "7" }] }
            """);
        Assert.Equal(catalogs, string.Join(' ', info.GetAssetCatalogs().Select(c => c.Name)));
        Assert.Equal((version[0] == '1' ? "7" : null, isTooOld), (info.GetAudioCatalogVersion(), info.ClientUpdateRequired));
    }

    static void StartAgain()
    {
        ContentLibrary.Close();
        Loop.Wait(ContentLibrary.OpenAsync());
    }
}
