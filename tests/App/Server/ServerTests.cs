using System.Collections.Specialized;
using System.Net;
using System.Net.Sockets;
using DALU2;
using DaluFramework;
using Engine;
using MessagePack;
using Tests.Engine;
using Vemlo;
using Xunit;

namespace Tests.App.Server;

/// <summary>The game's side of the talk with a real server on this machine.</summary>
public sealed class ServerTests : DeviceTest
{
    readonly HttpListener listener = new();
    readonly Queue<Dictionary<string, object>> answers = [];
    readonly List<string> requests = [];
    readonly string address;
    NameValueCollection query = [];

    sealed class Question : ServerRequest<AuthTokenResponse>
    {
        public override MethodType Method => MethodType.Get;
        public override string Url => "/question";
        public override void SetRequestParams(IRequestParameter requestParams)
        {
            requestParams.Set("device_model", "a b&c");
            requestParams.Set("bytes", [0xfb, 0xff]);
        }
    }

    public ServerTests()
    {
        using (var free = new TcpListener(IPAddress.Loopback, 0))
        {
            free.Start();
            address = $"http://localhost:{((IPEndPoint)free.LocalEndpoint).Port}/";
        }
        listener.Prefixes.Add(address);
        listener.Start();
        Task.Run(Answer);
    }

    public override void Dispose()
    {
        listener.Close();
        base.Dispose();
    }

    async Task Answer()
    {
        try
        {
            while (true)
            {
                var context = await listener.GetContextAsync();
                requests.Add($"{context.Request.HttpMethod} {context.Request.Url!.AbsolutePath} {context.Request.Headers["Authorization"]}".Trim());
                query = context.Request.QueryString;
                context.Response.Close(MessagePackSerializer.Serialize(answers.Dequeue()), willBlock: true);
            }
        }
        catch (Exception e) when (e is HttpListenerException or ObjectDisposedException)
        {
            // The test is over.
        }
    }

    static AuthTokenResponse Ask() => Loop.Wait(new ServerCommunicator().Communicate(new Question(), disableErrorHandling: true));

    [Fact]
    public void Without_an_address_it_is_as_without_a_network()
    {
        var response = Ask();
        Assert.Equal((AppStatusCode.NetworkError, "ネットワークに接続できません"), (response.AppStatusCode, response.AppMessage));
        Assert.Empty(requests);
    }

    [Fact]
    public void An_access_token_that_has_expired_is_renewed_and_the_question_asked_again()
    {
        new HostNameSetting { remoteAddresses = ["", address], usingSettingIndex = 1 }.Save();
        TokenLoader.StoreAccessToken("old");
        answers.Enqueue(new() { ["status"] = 1500 });
        answers.Enqueue(new() { ["status"] = 0, ["access_token"] = "new" });
        answers.Enqueue(new() { ["status"] = 0, ["auth_token"] = new Dictionary<string, object> { ["id"] = "me" } });
        Assert.Equal("me", Ask().AuthToken?.Id);
        Assert.Equal(("a b&c", "-_8"), (query["device_model"], query["bytes"]));
        Assert.Equal(["GET /question Token old", "POST /access_token", "GET /question Token new"], requests);
    }

    /// <summary>The server's clock counts, however wrong this machine's is.</summary>
    [Theory]
    [InlineData(3, 4000, 5, 1400)]
    [InlineData(3, 1700, 3, 100)]
    [InlineData(5, 4000, 5, 0)]
    [InlineData(3, -50, 3, 1850)]
    public void Points_come_back_with_the_servers_time(int told, int secondsLater, int current, int secondsUntilNext)
    {
        new HostNameSetting { remoteAddresses = [address] }.Save();
        var moment = new DateTime(2031, 5, 6, 7, 8, 9);
        WallClock.Set(() => new(2024, 1, 1));
        answers.Enqueue(new()
        {
            ["status"] = 0, ["current_time"] = $"{moment.AddSeconds(secondsLater):s}",
            ["user"] = new Dictionary<string, object> { ["bp"] = told, ["max_bp"] = 5, ["bp_updated_at"] = $"{moment:s}" },
        });
        Ask();
        var user = UserManager.Instance;
        Assert.Equal((current, secondsUntilNext), (user.CurrentBp, user.NextBpRecoveryTime.TotalSeconds));
        GlobalDataManager.Instance.CurrentTime = WallClock.Now;
        WallClock.Set(null);
    }

    /// <summary>Its own fields are all there, and yet it is no success.</summary>
    [Fact]
    public void A_refusal_is_not_taken_for_an_answer()
    {
        new HostNameSetting { remoteAddresses = [address] }.Save();
        answers.Enqueue(new() { ["status"] = 1100, ["message"] = "later", ["auth_token"] = new Dictionary<string, object>() });
        var response = Ask();
        Assert.Equal((AppStatusCode.Maintenance, "later"), (response.AppStatusCode, response.AppMessage));
    }
}
