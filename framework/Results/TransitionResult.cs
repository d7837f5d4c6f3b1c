/*
 * Carries a load's outcome, status code and optional player text as one value, built from a server
 * response or by the static members.
 */
namespace DaluFramework;

/// <summary>How a load ended. The zero value is success.</summary>
public readonly record struct TransitionResult(TransitionResult.ResultType Result, AppStatusCode Response, string? Message)
{
    public enum ResultType { Successful = 0, Failed = 1, Canceled = 2 }

    /// <summary>
    /// A null response gives Failed, Error and the generic text; one with Maintenance gives Failed,
    /// Maintenance and its own message, which may be null.
    /// </summary>
    public TransitionResult(IServerResponse? response)
        : this(response == null || response.GetAppStatusCode() != AppStatusCode.OK ? ResultType.Failed : ResultType.Successful,
            response?.GetAppStatusCode() ?? AppStatusCode.Error, response == null ? ErrorMessage.GenericErrorMessage : response.GetAppMessage()) { }

    /// <summary>
    /// Works because Successful and OK are both 0.
    /// </summary>
    public static TransitionResult Ok => default;

    /// <summary>
    /// The code is OK here too, so only Result tells a cancellation from success.
    /// </summary>
    public static TransitionResult Canceled => new(ResultType.Canceled, AppStatusCode.OK, null);

    public static TransitionResult Error(string? message, AppStatusCode response) => new(ResultType.Failed, response, message);
}
