namespace DaluFramework;

/// <summary>What every answer of the game server has. A fresh one counts as successful.</summary>
public abstract class ServerResponse : IServerResponse
{
    public AppStatusCode AppStatusCode;
    public string? AppMessage;
    public PresenterLocator RedirectPresenterLocator;
    public string? CurrentTime;
    public long ServerVersion;
    public List<string>? TutorialDescriptionAssetCodes;

    public virtual AppStatusCode GetAppStatusCode() => AppStatusCode;

    public virtual string? GetAppMessage() => AppMessage;

    public virtual bool IsSuccessful => AppStatusCode == AppStatusCode.OK;
}

public interface IServerCommunicator
{
    /// <param name="disableErrorHandling">Leaves the dialogs for special answers to the caller.</param>
    Task<T> Communicate<T>(ServerRequest<T> request, bool disableErrorHandling) where T : ServerResponse;
}
