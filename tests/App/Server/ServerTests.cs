/*
 * Checks how the game's communicator signs in, renews its tokens, keeps them on disk and turns
 * failures into status codes. Each test has its own GameServer, whose address and key the
 * constructor puts into the game's settings. A test first queues answers or sets a refusal, then
 * calls Ask, which sends one question and runs the loop until the response is there, and last
 * compares that response with the requests that the server noted. Key, patience and log handler
 * are static, so Dispose has to set them back.
 */
using System.Net;
using System.Net.Sockets;
using DALU2;
using Vemlo;
using static Tests.App.Server.GameServer;

namespace Tests.App.Server;

/// <summary>The game's side of the talk with a real server on this machine.</summary>
public sealed class ServerTests : DeviceTest
{
    readonly GameServer server = new();
    readonly ServerCommunicator communicator = new();
    readonly List<string> log = [];

    public ServerTests()
    {
        // The game accepts the keys in this list only: the rows of Troubles that replace or empty
        // it end in NetworkError.
        ServerConnection.PubKeys = [Key];
        Log.Written += log.Add;
        Use(server);
    }

    public override void Dispose()
    {
        // Patience goes back to 30 seconds as well, because the row "slow" cuts it to half a
        // second, too little for later tests on a busy machine.
        Log.Written -= log.Add;
        (ServerConnection.PubKeys, ServerConnection.Patience) = ([], TimeSpan.FromSeconds(30));
        server.Dispose();
        base.Dispose();
    }

    sealed class Question : ServerRequest<UserShowResponse>
    {
        public override MethodType Method => MethodType.Get;
        public override string Url => "/question";
        public override void SetRequestParams(IRequestParameter requestParams)
        {
            // Space and ampersand both need escaping; a bare ampersand would end the value in the
            // middle.
            requestParams.Set("device_model", "a b&c");
            // In groups of six bits these bytes are 62, 63 and 60, which URL-safe Base64 writes as
            // "-_8". The ordinary alphabet would give "+/8=".
            requestParams.Set("bytes", [0xfb, 0xff]);
        }
    }

    /// <summary>
    /// Index 1 picks the second address and passes over the empty first one. Saving is enough to
    /// redirect a communicator that already exists, as the change to another server within one test
    /// shows.
    /// </summary>
    static void Use(GameServer server) => new HostNameSetting { remoteAddresses = ["", server.Address], usingSettingIndex = 1 }.Save();

    UserShowResponse Ask() => Loop.Wait(communicator.Communicate(new Question(), disableErrorHandling: true));

    [Fact]
    public void Without_an_address_it_is_as_without_a_network()
    {
        // Takes back the address that the constructor saved.
        HostNameSetting.Reset();
        var response = Ask();
        Assert.Equal((AppStatusCode.NetworkError, "ネットワークに接続できません"), (response.AppStatusCode, response.AppMessage));
        Assert.Empty(server.Requests);
    }

    [Fact]
    public void A_developers_own_server_needs_neither_protocol_nor_certificate()
    {
        using var own = new TcpListener(IPAddress.Loopback, 0);
        own.Start();
        new HostNameSetting { remoteAddresses = [own.LocalEndpoint.ToString()!] }.Save();
        var answer = communicator.Communicate(new TitleRequest(), disableErrorHandling: true);
        using (var question = new StreamReader(Loop.Wait(own.AcceptTcpClientAsync()).GetStream()))
        {
            // Leaving the block closes the connection unanswered, so that the pending request can
            // end before the test does.
            own.Stop();
            Assert.StartsWith("GET /title?", Loop.Wait(question.ReadLineAsync()));
        }
        Loop.Wait(answer);
    }

    [Fact]
    public void The_first_contact_signs_in_and_an_expired_token_is_renewed()
    {
        server.Answers.Enqueue(Record(("user_name", "ひなた")));
        Assert.Equal("ひなた", Ask().UserName);
        Assert.Contains("device_model=a%20b%26c", server.Query);
        Assert.Contains("bytes=-_8", server.Query);
        // Status 1500 makes the game fetch a new access token for the account it has and ask
        // again. The queue is empty by then, so the repeated question gets status 0 and succeeds.
        server.Answers.Enqueue(Record(("status", 1500)));
        Assert.True(Ask().IsSuccessful);
        Assert.Equal(["POST /auth_token", "POST /access_token Token me", "GET /question Token pass1",
            "GET /question Token pass1", "POST /access_token Token me", "GET /question Token pass2"], server.Requests);

        // What was given is kept for this address alone, where no other user can read it.
        string file = Directory.GetFiles(Folder, "accounts*").Single();
        // Windows has no such mode, and asking for it there throws.
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
        using var other = new GameServer();
        Use(other);
        Ask();
        Assert.Equal("POST /auth_token", other.Requests.First());
        // The server calls its tokens pass1, pass2 and so on, so one word finds them all.
        Assert.DoesNotContain(log, line => line.Contains("pass") || line.Contains("me\""));
        Assert.DoesNotContain("pass", File.ReadAllText(Path.Combine(Folder, "preferences.json")));
    }

    [Fact]
    public void A_player_whom_the_server_has_forgotten_begins_anew()
    {
        Ask();
        // From here on "Token me" is itself answered with 1500, and the game has to ask for an
        // account again. The refused renewal uses up no number, hence pass2 at the end.
        server.Account = "you";
        server.Answers.Enqueue(Record(("status", 1500)));
        server.Requests.Clear();
        Assert.True(Ask().IsSuccessful);
        Assert.Equal(["GET /question Token pass1", "POST /access_token Token me", "POST /auth_token", "POST /access_token Token you",
            "GET /question Token pass2"], server.Requests);
    }

    [Fact]
    public void Tokens_that_the_disk_doesnt_take_serve_until_the_game_ends()
    {
        // A directory of this name keeps a file of the same name from being written. The second
        // question still carries pass1 without a new sign-in, so the token was kept in memory.
        Directory.CreateDirectory(Path.Combine(Folder, "accounts.json.new"));
        for (int i = 0; i < 2; i++) Assert.True(Ask().IsSuccessful);
        Assert.Equal(["POST /auth_token", "POST /access_token Token me", "GET /question Token pass1", "GET /question Token pass1"], server.Requests);
    }

    /// <summary>
    /// The actions run inside the test, after the constructor, so what they set replaces its key.
    /// Byte arrays are sent as they are: one of length zero is an empty body, and 0xc0 is
    /// MessagePack's nil.
    /// </summary>
    public static TheoryData<string, Action<GameServer>, AppStatusCode> Troubles => new()
    {
        { "another key", _ => ServerConnection.PubKeys = ["00"], AppStatusCode.NetworkError },
        { "a certificate that nobody knows", _ => ServerConnection.PubKeys = [], AppStatusCode.NetworkError },
        { "slow", server => (server.IsSilent, ServerConnection.Patience) = (true, TimeSpan.FromSeconds(.5)), AppStatusCode.NetworkError },
        { "cut off", server => server.IsCut = true, AppStatusCode.NetworkError },
        { "endless", server => server.Answers.Enqueue(new byte[20_000_000]), AppStatusCode.NetworkError },
        { "empty", server => server.Answers.Enqueue(Array.Empty<byte>()), AppStatusCode.SerializationError },
        { "nothing", server => server.Answers.Enqueue(new byte[] { 0xc0 }), AppStatusCode.SerializationError },
        // Its own fields are all there, and yet it is no success.
        { "maintenance", server => server.Answers.Enqueue(Record(("status", 1100), ("user_name", "x"))), AppStatusCode.Maintenance },
        { "new version", server => server.Answers.Enqueue(Record(("status", 100))), AppStatusCode.ClientUpdateRequired },
        { "maintenance at the door", server => server.Refusal = Record(("status", 1100)), AppStatusCode.Maintenance },
    };

    [Theory]
    [MemberData(nameof(Troubles))]
    public void Whatever_goes_wrong_the_answer_tells_it(string what, Action<GameServer> trouble, AppStatusCode expected)
    {
        trouble(server);
        var response = Ask();
        Assert.True(response.AppStatusCode == expected, $"{what}: {response.AppStatusCode}");
        Assert.NotEmpty(response.AppMessage!);
        // Holds for the row "maintenance" too, although its answer carries a user_name.
        Assert.Null(response.UserName);
    }

    [Fact]
    public void A_renewal_that_fails_for_another_reason_doesnt_blame_the_account()
    {
        Ask();
        server.Answers.Enqueue(Record(("status", 1500)));
        // Spoils the answer to the renewal, not to the question.
        server.Refusal = Array.Empty<byte>();
        Assert.Equal(AppStatusCode.SerializationError, Ask().AppStatusCode);
    }

    [Fact]
    public void Each_request_repeats_the_version_that_the_last_title_told()
    {
        server.Answers.Enqueue(Record(("server_version", 7), ("audio_catalog_version", Record(("catalog_version", "a1")))));
        // This version comes with an ordinary answer, not a title, so it mustn't count. The first
        // question receives it, and the second shows what is sent afterwards.
        server.Answers.Enqueue(Record(("server_version", 8)));
        Assert.Equal("a1", Loop.Wait(communicator.Communicate(new TitleRequest(), disableErrorHandling: true)).AudioCatalogVersion!.Version);
        Assert.Equal(["GET /title"], server.Requests);
        for (int i = 0; i < 2; i++) Ask();
        Assert.Contains("server_version=7", server.Query);
    }

    /// <summary>Near the end of all years a clock can't go on.</summary>
    [Fact]
    public void A_time_that_cant_be_right_is_ignored()
    {
        server.Answers.Enqueue(Record(("current_time", "9999-12-31 23:59:59")));
        Ask();
        Assert.InRange(GlobalDataManager.Instance.CurrentTime, WallClock.Now.AddMinutes(-1), WallClock.Now.AddMinutes(1));
    }

    /// <summary>The server's clock counts, however wrong this machine's is.</summary>
    [Theory]
    [InlineData(3, 4000, 5, 1400)]
    [InlineData(3, 1700, 3, 100)]
    [InlineData(5, 4000, 5, 0)]
    [InlineData(3, -50, 3, 1850)]
    public void Points_come_back_with_the_servers_time(int told, int secondsLater, int current, int secondsUntilNext)
    {
        // The rows fit one point per 1800 seconds, up to 5. From 3 points, 4000 seconds bring two
        // and leave 400 over, so 1400 remain until the next. Full points wait 0 seconds, and an
        // update 50 seconds ahead gives 1850.
        var moment = new DateTime(2031, 5, 6, 7, 8, 9);
        WallClock.Set(() => new(2024, 1, 1));
        // The manager is static and would carry the year 2031 into other tests. Its time is set
        // back while the replaced clock still runs, even when an assertion fails.
        using var usual = R3.Disposable.Create(static () =>
        {
            GlobalDataManager.Instance.CurrentTime = WallClock.Now;
            WallClock.Set(null);
        });
        server.Answers.Enqueue(Record(("current_time", $"{moment.AddSeconds(secondsLater):s}"),
            ("user", Record(("bp", told), ("max_bp", 5), ("bp_updated_at", $"{moment:s}")))));
        Ask();
        var user = UserManager.Instance;
        Assert.Equal((current, secondsUntilNext), (user.CurrentBp, user.NextBpRecoveryTime.TotalSeconds));
    }
}
