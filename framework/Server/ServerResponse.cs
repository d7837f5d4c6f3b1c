using System.Runtime.Serialization;

namespace DaluFramework;

/// <summary>
/// What every answer of the game server has. A fresh one counts as successful. None of it belongs to the stored form of an answer.
/// </summary>
public abstract class ServerResponse : IServerResponse
{
    [IgnoreDataMember] public AppStatusCode AppStatusCode { get; set; }
    [IgnoreDataMember] public string? AppMessage { get; set; }
    [IgnoreDataMember] public PresenterLocator RedirectPresenterLocator { get; set; }
    [IgnoreDataMember] public string? CurrentTime { get; set; }
    [IgnoreDataMember] public long ServerVersion { get; set; }
    [IgnoreDataMember] public List<string>? TutorialDescriptionAssetCodes { get; set; }

    /// <summary>The player has read already why it is no success.</summary>
    [IgnoreDataMember] public bool IsExplained { get; set; }

    public virtual AppStatusCode GetAppStatusCode() => AppStatusCode;

    public virtual string? GetAppMessage() => AppMessage;

    [IgnoreDataMember] public virtual bool IsSuccessful => AppStatusCode == AppStatusCode.OK;
}

public interface IServerCommunicator
{
    /// <param name="disableErrorHandling">Leaves the dialogs for special answers to the caller.</param>
    Task<T> Communicate<T>(ServerRequest<T> request, bool disableErrorHandling) where T : ServerResponse;
}
