using MessagePack;

namespace Vemlo;

/// <summary>
/// Sends requests to the game server that <see cref="HostNameSetting"/> names. The game is complete without one: as long as there is no
/// address, nothing is sent, and every request ends as it does without a network.
/// </summary>
public sealed class ServerCommunicator : IServerCommunicator
{
    /// <summary>A request that comes while another one signs in waits, and finds the tokens there.</summary>
    readonly SemaphoreSlim signingIn = new(1);

    /// <summary>The last one that a title told; each request repeats it.</summary>
    long serverVersion;

    /// <summary>What the chosen server calls this installation; empty without one.</summary>
    public static string ClientId => Address is { } server ? new TokenLoader(server).ClientId : "";

    static MessagePackSerializerOptions Untrusted => MessagePackSerializer.DefaultOptions.WithSecurity(MessagePackSecurity.UntrustedData);

    /// <summary>Never throws what went wrong on the way: the response tells it.</summary>
    public async Task<T> Communicate<T>(ServerRequest<T> request, bool disableErrorHandling) where T : ServerResponse
    {
        var response = await CommunicateAsync(request);
        bool isWanted = !disableErrorHandling || response.AppStatusCode == AppStatusCode.AuthenticationError;
        if (!isWanted || DialogOf(response.AppStatusCode) is not { } show) return response;
        await show();
        response.IsExplained = true;
        return response;
    }

    static Func<Task>? DialogOf(AppStatusCode status) => status switch
    {
        AppStatusCode.ClientUpdateRequired => static () => GlobalDialogPresenter.ShowUpdateModal(closesBeside: true),
        AppStatusCode.DataUpdateRequiered => GlobalDialogPresenter.ShowDataUpdateModal,
        AppStatusCode.Maintenance => GlobalDialogPresenter.ShowMaintenanceModal,
        AppStatusCode.Banned => GlobalDialogPresenter.ShowBannedModal,
        AppStatusCode.AuthenticationError => GlobalDialogPresenter.ShowAuthenticationErrorModal,
        _ => null,
    };

    async Task<T> CommunicateAsync<T>(ServerRequest<T> request) where T : ServerResponse
    {
        if (Address is not { } server) return Failed<T>(AppStatusCode.NetworkError, ErrorMessage.NetworkErrorMessage);
        // What is sent in the clear can be read on the way: only this machine gets to know who the player is then.
        if (server.Scheme != Uri.UriSchemeHttps && !server.IsLoopback) return await SendAsync(request, server, "");

        string used = new TokenLoader(server).AccessToken;
        if (used == "" && request is not TitleRequest && await SignInAsync(server, used) is { IsSuccessful: false } stranger) return Failed<T>(stranger);
        used = new TokenLoader(server).AccessToken;
        var response = await SendAsync(request, server, used);
        if (response.AppStatusCode != AppStatusCode.AuthenticationError) return response;
        // The token has expired.
        if (await SignInAsync(server, used) is { IsSuccessful: false } refusal) return Failed<T>(refusal);
        return await SendAsync(request, server, new TokenLoader(server).AccessToken);
    }

    /// <summary>Gets a new access token, and first an account where there is none.</summary>
    /// <param name="used">The one that is no longer good. When there is another one by now, nothing needs to be done.</param>
    async Task<ServerResponse> SignInAsync(Uri server, string used)
    {
        await signingIn.WaitAsync();
        try
        {
            var tokens = new TokenLoader(server);
            if (tokens.AccessToken != used) return new AccessTokenResponse();
            if (used != "") tokens.ClearAccessToken();
            if (tokens.Token != "")
            {
                var access = await GetAccessAsync(server, tokens);
                if (access.AppStatusCode != AppStatusCode.AuthenticationError) return access;
                // The account has expired, or the server has lost it: the same player begins anew.
                tokens.ClearToken();
            }
            return await GetAccountAsync(server, tokens) is { IsSuccessful: false } refusal ? refusal : await GetAccessAsync(server, tokens);
        }
        finally
        {
            signingIn.Release();
        }
    }

    async Task<ServerResponse> GetAccountAsync(Uri server, TokenLoader tokens)
    {
        var account = await SendAsync(new AuthTokenRequest(tokens.ClientId), server, "");
        if (!account.IsSuccessful) return account;
        if (account.AuthToken?.Id is not { Length: > 0 }) return Failed<AuthTokenResponse>(AppStatusCode.AuthenticationError, "");
        tokens.StoreToken(account.AuthToken);
        return account;
    }

    async Task<ServerResponse> GetAccessAsync(Uri server, TokenLoader tokens)
    {
        var access = await SendAsync(new AccessTokenRequest(), server, tokens.Token);
        if (access.IsSuccessful) tokens.StoreAccessToken(access.AccessToken);
        return access;
    }

    async Task<T> SendAsync<T>(ServerRequest<T> request, Uri server, string token) where T : ServerResponse
    {
        byte[] body;
        try
        {
            using var message = MessageOf(request, new(server.AbsoluteUri.TrimEnd('/') + request.Url), token);
            body = await ServerConnection.SendAsync(message);
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException or IOException or FormatException)
        {
            Log.Warning($"The game server doesn't answer {request.Url}. {e.Message}");
            return Failed<T>(AppStatusCode.NetworkError, ErrorMessage.NetworkErrorMessage);
        }
        try
        {
            var (response, user) = await Task.Run(() => Read<T>(body));
            if (response is TitleResponse { IsSuccessful: true }) serverVersion = response.ServerVersion;
            GlobalDataManager.Instance.UpdateCurrentTime(response);
            if (user != null) UserManager.Instance.UpdateData(user);
            return response;
        }
        catch (MessagePackSerializationException e)
        {
            Log.Warning($"The answer to {request.Url} can't be read. {e.Message}");
            return Failed<T>(AppStatusCode.SerializationError, ErrorMessage.SerializationErrorMessage);
        }
    }

    /// <summary>An address without a protocol is an encrypted one, except on this machine: developers' own servers rarely have a certificate.</summary>
    static Uri? Address
    {
        get
        {
            string address = HostNameSetting.Load().GetCurrentAddress()?.Trim() ?? "";
            bool isBare = !address.Contains("://");
            if (!Uri.TryCreate(isBare ? $"https://{address}" : address, UriKind.Absolute, out var uri) || uri.Scheme is not ("https" or "http")) return null;
            return isBare && uri.IsLoopback ? new($"http://{address}") : uri;
        }
    }

    HttpRequestMessage MessageOf<T>(ServerRequest<T> request, Uri address, string token) where T : ServerResponse
    {
        var message = new HttpRequestMessage(new(request.Method.ToString().ToUpperInvariant()), address);
        if (request.Method is ServerRequest<T>.MethodType.Get or ServerRequest<T>.MethodType.Delete)
            message.RequestUri = new UriBuilder(address) { Query = Fill(new UrlParams()).ToString() }.Uri;
        else
            message.Content = Fill(new FormParams()).ToContent();
        message.Headers.Accept.Add(new("application/x-msgpack"));
        if (token != "") message.Headers.Authorization = new("Token", token);
        return message;

        TParams Fill<TParams>(TParams parameters) where TParams : RequestParams
        {
            parameters.Set("idfa", "");
            parameters.Set("idfv", VemloApplication.TrackingId);
            parameters.Set("user_agent", OxelManager.PLATFORM_NAME);
            parameters.Set("device_model", BrowserUtil.GetDeviceModel());
            parameters.Set("format", "mpac");
            parameters.Set("version", AppMetaInfoUtil.GetBundleVersion());
            parameters.Set("server_version", serverVersion);
            foreach (var (name, version) in OxelManager.CurrentLoadedCatalogVersions) parameters.Set(name, version);
            request.SetRequestParams(parameters);
            return parameters;
        }
    }

    /// <summary>What every answer begins with decides whether the rest is worth reading.</summary>
    static (T Response, User? User) Read<T>(byte[] body) where T : ServerResponse
    {
        var head = MessagePackSerializer.Deserialize<AnswerHead?>(body, Untrusted) ?? throw new MessagePackSerializationException("There is nothing in it.");
        var response = head.Status == AppStatusCode.OK ? MessagePackSerializer.Deserialize<T>(body, Untrusted)
            : Failed<T>(head.Status, head.Message is { Length: > 0 } text ? text : ErrorMessage.UnknownErrorMessage);
        (response.CurrentTime, response.ServerVersion) = (head.CurrentTime, head.ServerVersion);
        return (response, head.User);
    }

    /// <summary>The same failure as the answer to another question.</summary>
    static T Failed<T>(ServerResponse other) where T : ServerResponse => Failed<T>(other.AppStatusCode, other.AppMessage ?? "");

    static T Failed<T>(AppStatusCode status, string message) where T : ServerResponse
    {
        var response = Activator.CreateInstance<T>();
        (response.AppStatusCode, response.AppMessage) = (status, message);
        return response;
    }
}

/// <summary>What every answer says beside its own.</summary>
[MessagePackObject]
public sealed class AnswerHead
{
    [Key("status")] public AppStatusCode Status;
    [Key("message")] public string? Message;
    [Key("current_time")] public string? CurrentTime;
    [Key("server_version")] public long ServerVersion;
    [Key("user")] public User? User;
}
