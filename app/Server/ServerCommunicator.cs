using System.Runtime.InteropServices;
using DALU2;
using DaluFramework;
using Engine;
using MessagePack;

namespace Vemlo;

/// <summary>
/// Sends requests to the game server that <see cref="HostNameSetting"/> names. The game is complete without one: as long as there is no
/// address, nothing is sent, and every request ends as it does without a network.
/// </summary>
public sealed class ServerCommunicator : IServerCommunicator
{
    /// <summary>The last one that an answer told; each request repeats it.</summary>
    long serverVersion;

    static MessagePackSerializerOptions Untrusted => MessagePackSerializer.DefaultOptions.WithSecurity(MessagePackSecurity.UntrustedData);

    /// <summary>Never throws what went wrong on the way: the response tells it.</summary>
    public async Task<T> Communicate<T>(ServerRequest<T> request, bool disableErrorHandling) where T : ServerResponse
    {
        var response = await SendAsync(request);
        if (response.AppStatusCode == AppStatusCode.AuthenticationError && await RenewAccessTokenAsync()) response = await SendAsync(request);
        if (response.AppStatusCode == AppStatusCode.AuthenticationError) await GlobalDialogPresenter.ShowAuthenticationErrorModal();
        else if (!disableErrorHandling) await ExplainAsync(response.AppStatusCode);
        return response;
    }

    static Task ExplainAsync(AppStatusCode status) => status switch
    {
        AppStatusCode.ClientUpdateRequired => GlobalDialogPresenter.ShowUpdateModal(),
        AppStatusCode.DataUpdateRequiered => GlobalDialogPresenter.ShowDataUpdateModal(),
        AppStatusCode.Maintenance => GlobalDialogPresenter.ShowMaintenanceModal(),
        AppStatusCode.Banned => GlobalDialogPresenter.ShowBannedModal(),
        _ => Task.CompletedTask,
    };

    async Task<bool> RenewAccessTokenAsync()
    {
        TokenLoader.ClearAccessToken();
        var renewed = await SendAsync(new AccessTokenRequest());
        if (renewed.IsSuccessful) TokenLoader.StoreAccessToken(renewed.AccessToken);
        return renewed.IsSuccessful;
    }

    async Task<T> SendAsync<T>(ServerRequest<T> request) where T : ServerResponse
    {
        byte[] body;
        try
        {
            if (AddressOf(request.Url) is not { } address) return Failed<T>(AppStatusCode.NetworkError, ErrorMessage.NetworkErrorMessage);
            using var message = MessageOf(request, address);
            using var patience = new CancellationTokenSource(Web.Patience);
            using var answer = await Web.Client.SendAsync(message, patience.Token);
            answer.EnsureSuccessStatusCode();
            body = await answer.Content.ReadAsByteArrayAsync(patience.Token);
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException or IOException or FormatException)
        {
            return Failed<T>(AppStatusCode.NetworkError, ErrorMessage.NetworkErrorMessage);
        }
        try
        {
            var (response, user) = await Task.Run(() => Read<T>(body));
            if (response.ServerVersion > 0) serverVersion = response.ServerVersion;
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

    /// <summary>Addresses without a protocol are encrypted ones: tokens go there.</summary>
    static Uri? AddressOf(string path)
    {
        if (HostNameSetting.Load().GetCurrentAddress() is not { Length: > 0 } host) return null;
        string address = (host.Contains("://") ? host : $"https://{host}").TrimEnd('/') + path;
        return Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "https" or "http" ? uri : null;
    }

    HttpRequestMessage MessageOf<T>(ServerRequest<T> request, Uri address) where T : ServerResponse
    {
        var message = new HttpRequestMessage(new(request.Method.ToString().ToUpperInvariant()), address);
        if (request.Method is ServerRequest<T>.MethodType.Get or ServerRequest<T>.MethodType.Delete)
            message.RequestUri = new UriBuilder(address) { Query = Fill(new UrlParams()).ToString() }.Uri;
        else
            message.Content = Fill(new FormParams()).ToContent();
        message.Headers.Accept.Add(new("application/x-msgpack"));
        string token = TokenLoader.AccessToken is { Length: > 0 } access ? access : TokenLoader.Token;
        if (token != "") message.Headers.Authorization = new("Token", token);
        return message;

        TParams Fill<TParams>(TParams parameters) where TParams : RequestParams
        {
            parameters.Set("idfa", "");
            parameters.Set("idfv", VemloApplication.TrackingId);
            parameters.Set("user_agent", OxelManager.PLATFORM_NAME);
            parameters.Set("device_model", RuntimeInformation.OSDescription);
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
        var head = MessagePackSerializer.Deserialize<AnswerHead>(body, Untrusted);
        var response = head.Status == AppStatusCode.OK ? MessagePackSerializer.Deserialize<T>(body, Untrusted)
            : Failed<T>(head.Status, head.Message is { Length: > 0 } text ? text : ErrorMessage.UnknownErrorMessage);
        (response.CurrentTime, response.ServerVersion) = (head.CurrentTime, head.ServerVersion);
        return (response, head.User);
    }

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

public sealed class AccessTokenRequest : ServerRequest<AccessTokenResponse>
{
    public override string Url => "/access_token";
}

[MessagePackObject]
public sealed class AccessTokenResponse : ServerResponse
{
    [Key("access_token")] public string? AccessToken;
}
