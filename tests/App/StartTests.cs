using Tests.Client;

namespace Tests.App;

public sealed class StartTests
{
    [Fact]
    public void The_game_opens_its_window_and_ends_in_order()
    {
        using var game = new RealGame();
        string? window = game.WaitForWindow();
        Assert.True(window != null, $"No window appeared. {game.Errors}");
        // Two games would overwrite each other's record.
        using var second = new RealGame(game.DataFolder);
        Assert.Null(second.WaitForWindow());
        Assert.True(second.HasEnded && !game.HasEnded && second.Errors == "", second.Errors);
        Assert.Equal(0, game.Close());
        Assert.Equal("", game.Errors);
    }

    /// <summary>A full, foreign or locked place is something that a player can mend, once he is told.</summary>
    [Fact]
    public void Without_a_place_for_its_data_the_game_says_so_in_a_sentence()
    {
        string file = Path.GetTempFileName();
        // Without a screen the sentence stays in the error stream.
        using var game = new RealGame(null, ("VEMLO_DATA", file), ("DISPLAY", ""));
        Assert.True(SpinWait.SpinUntil(() => game.HasEnded, 120_000));
        Assert.Equal(1, game.Close());
        Assert.Contains(file, Assert.Single(game.Errors.Split('\n')));
        File.Delete(file);
    }

    [Fact]
    public void A_game_that_was_killed_while_it_fetched_something_starts_again()
    {
        using var server = new ContentServer(global::Content.Repository.PathOf("build/content/host"));
        string folder = Directory.CreateTempSubdirectory("vemlo").FullName, certificate = Path.Combine(folder, "certificate.pem");
        ContentServer.WriteCertificate(certificate);
        // This player knows the terms already, so that the title goes on by itself.
        File.WriteAllText(Path.Combine(folder, "preferences.json"), """{"TitlePresenter-TermsOfServiceConfirm": "1"}""");
        (string, string)[] environment = [("VEMLO_CONTENT_HOST", server.Address), ("SSL_CERT_FILE", certificate)];

        server.Faults["/asset_bundles/"] = Answer.Stalled;
        using var killed = new RealGame(folder, environment);
        AgreeToDownload(killed);
        killed.Kill();
        server.Faults.Clear();

        using var game = new RealGame(folder, environment);
        AgreeToDownload(game);
        // The title calls its name when everything is there.
        Assert.True(SpinWait.SpinUntil(() => game.HasEnded || server.Requests.Any(r => r.Contains("/voices/")), 180_000), game.Errors);
        Assert.Equal(0, game.Close());
        Assert.Equal("", game.Errors);

        void AgreeToDownload(RealGame asking)
        {
            Assert.True(asking.WaitForWindow() != null, asking.Errors);
            // What the killed game has asked for may have come after its end.
            server.Requests.Clear();
            Assert.True(SpinWait.SpinUntil(() =>
            {
                asking.Tap(820, 492);
                return asking.HasEnded || server.Requests.Any(r => r.Contains("/asset_bundles/"));
            }, 180_000), asking.Errors);
            Assert.Contains(server.Requests, r => r.Contains("/asset_bundles/"));
        }
    }

    [Fact]
    public async Task Whoever_has_no_connection_or_declines_the_download_can_try_again()
    {
        using var server = new ContentServer(global::Content.Repository.PathOf("build/content/host"));
        string folder = Directory.CreateTempSubdirectory("vemlo").FullName, certificate = Path.Combine(folder, "certificate.pem");
        ContentServer.WriteCertificate(certificate);
        server.Faults["/catalogs/"] = Answer.Missing;
        var playing = PlayedGame.Play("first", folder, ("VEMLO_CONTENT_HOST", server.Address), ("SSL_CERT_FILE", certificate));
        while (!playing.IsCompleted && !server.Requests.Any(r => r.Contains("/catalogs/"))) await Task.Delay(50);
        server.Faults.Clear();
        var (isDone, complaints) = await playing;
        Assert.True(isDone, string.Join('\n', complaints));
        // He has closed the question whether it should be deleted, so nothing had to come twice.
        string[] bundles = [.. server.Requests.Where(r => r.Contains("/asset_bundles/"))];
        Assert.NotEmpty(bundles);
        Assert.Distinct(bundles);
        Directory.Delete(folder, recursive: true);
    }
}
