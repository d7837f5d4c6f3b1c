/*
 * Runs GameStart several times within one process, against a content server and a data folder that
 * belong to the test alone. The constructor points preferences, content address and bundle cache
 * at them; a test then changes what the server or the player answers and calls Start. What a start
 * asked or reported is read from player.Heard, which grows from start to start until a test clears
 * it. Bundles and preferences also stay between starts, so their order within a test matters.
 */
using Content;
using Content.Delivery;
using DALU2;
using Tests.Client;
using Vemlo;

namespace Tests.App;

/// <summary>What the title waits for, with content that comes from a host of its own.</summary>
public sealed class GameStartTests : WorldTest, IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vemlo").FullName;
    readonly ContentServer server = new(global::Content.Repository.PathOf("build/content/host"));
    readonly Player player = new();

    public GameStartTests()
    {
        // Preferences are read again only after the move, so that they come from the new folder,
        // where no terms have been accepted yet.
        DataFolder.MoveTo(folder);
        Preferences.Reload();
        Content.ShipBuilt();
        ContentHost.BaseAddress = server.Address;
        Oxel.Oxel.BundleCache = new(Path.Combine(folder, "Bundles"));
        Loop.Wait(VemloApplication.InitOnLoad());
    }

    /// <summary>
    /// The class names IDisposable once more so that a call through the interface ends here and not
    /// in the base class, which therefore has to be called by hand.
    /// </summary>
    public new void Dispose()
    {
        server.Dispose();
        base.Dispose();
        Preferences.Reload();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Who_has_fetched_the_content_once_starts_while_the_host_is_away()
    {
        Assert.True(Start());
        Assert.Equal(["terms", "download"], player.Heard);

        // Only the list is emptied. If it stays empty, neither terms nor download came up again
        // and no step failed.
        player.Heard.Clear();
        ContentLibrary.Close();
        server.Faults[""] = Answer.Missing;
        Assert.True(Start());
        Assert.Empty(player.Heard);
    }

    /// <param name="isForThisGame">Otherwise the host lacks most of what the stage needs, and nothing is fetched from it.</param>
    [Theory]
    [InlineData(true, "AssetLoadFailedException")]
    [InlineData(false, "")]
    public void Who_cant_complete_an_update_plays_on_with_what_he_has(bool isForThisGame, string heard)
    {
        Assert.True(Start());
        player.Heard.Clear();
        // Read while the full content is still open. With all these ids the small host has
        // everything this game looks up, so its catalog is accepted as an update.
        string[] all = [.. Oxel.Oxel.Instance.GetAllLocations().Where(asset => asset.HasDependencies).Select(asset => asset.InternalId).Distinct()];
        using var host = isForThisGame ? OpenSmallHost(all) : OpenSmallHost();
        // The catalog still arrives and only the bundles fail, so the update begins and then
        // breaks off.
        if (isForThisGame) host.Faults["asset_bundles"] = Answer.Missing;
        MoveTo(host);
        Assert.True(Start());
        Assert.Equal(heard, string.Join(' ', player.Heard));
        using var loader = new LiveInitialResourceLoader();
        Assert.True(loader.IsComplete);
    }

    /// <summary>The stage would lack what the older game didn't know.</summary>
    [Fact]
    public void A_new_game_doesnt_go_on_with_the_content_of_an_older_one()
    {
        using (var host = OpenSmallHost())
        {
            MoveTo(host);
            // Fetched without GameStart, so the player hasn't heard of the terms yet and they
            // still come first below.
            Loop.Wait(ContentLibrary.UpdateAsync());
            using var loader = new LiveInitialResourceLoader();
            Loop.Wait(Task.WhenAll(loader.GetDownloadingTasks().Select(download => download())));
        }
        MoveTo(server);
        player.Agrees = false;
        Assert.False(Start());
        Assert.Equal(["terms", "download"], player.Heard);
    }

    /// <summary>
    /// Closes the library as well, so that the next start opens it from the address just set.
    /// </summary>
    static void MoveTo(ContentServer host)
    {
        ContentHost.BaseAddress = host.Address;
        ContentLibrary.Close();
    }

    /// <param name="assets">All that it has; one prop when nothing else is named.</param>
    ContentServer OpenSmallHost(params string[] assets)
    {
        MasterManager.Instance.Initialize();
        using var prop = new PropModel(MasterManager.Instance.Database.PropTable.All[0]);
        var pack = new AssetPack();
        // Without names the pack gets a single address of the first prop, far too little for the
        // stage.
        foreach (string asset in assets is [] ? [prop.AssetAddresses.First()] : assets) pack.AddText(asset, "new");
        string small = Path.Combine(folder, "small");
        new ContentFolder(small).Write([new(new Job("3dlive/new", [], _ => { }) { Destination = Destination.Bundle }, "", pack)]);
        return new(Path.Combine(small, "host"));
    }

    [Fact]
    public void Who_declines_or_has_no_network_reads_why_and_can_try_again()
    {
        player.Agrees = false;
        Assert.False(Start());
        Assert.DoesNotContain(server.Requests, request => request.Contains("/asset_bundles/"));
        ContentLibrary.Clear();
        server.Faults["catalog-info"] = Answer.Missing;
        Assert.False(Start());
        // The list covers both starts: the terms aren't shown again, and without a catalog the
        // second start never gets to the download question.
        Assert.Equal(["terms", "download", "CatalogLoadFailedException"], player.Heard);
    }

    bool Start() => Loop.Wait(new GameStart(player).RunAsync());

    sealed class Player : IStartGuide
    {
        public List<string> Heard { get; } = [];

        public bool Agrees { get; set; } = true;

        public void Report(StartStep step, float share) { }

        public Task ShowTerms() => Hear("terms");

        public Task TellOfNewerGame() => Hear("newer game");

        public Task TellOfMissingSpace(long needed, long free) => Hear("missing space");

        public Task<bool> AgreesToDownload(long size) => Hear("download");

        /// <summary>
        /// Turns a failure into an answer, as the start expects of its guide: the exception's type
        /// name is noted and false returned. Success leaves no trace in the list.
        /// </summary>
        public async Task<bool> Try(Func<Task> action)
        {
            try
            {
                await action();
                return true;
            }
            catch (Exception e)
            {
                Heard.Add(e.GetType().Name);
                return false;
            }
        }

        /// <summary>
        /// The answer counts only for the download. The other callers return a plain Task, so
        /// declining doesn't refuse the terms.
        /// </summary>
        Task<bool> Hear(string what)
        {
            Heard.Add(what);
            return Task.FromResult(Agrees);
        }
    }
}
