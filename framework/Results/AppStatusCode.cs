namespace DaluFramework;

/// <summary>How a step of the application or an answer of the server ended. The numbers are the server's.</summary>
public enum AppStatusCode
{
    OK = 0,
    ClientUpdateRequired = 100,
    DataUpdateRequiered = 101,
    Redirect = 200,
    /// <summary>Every failure that the framework makes itself.</summary>
    Error = 1000,
    Maintenance = 1100,
    Banned = 1200,
    /// <summary>The access token is no longer valid.</summary>
    AuthenticationError = 1500,
    NetworkError = 2000,
    SerializationError = 2100,
}

public interface IServerResponse
{
    AppStatusCode GetAppStatusCode();

    /// <summary>The text for the player; may be missing.</summary>
    string? GetAppMessage();
}
