using R3;

namespace DaluFramework;

/// <summary>Runs loads so that every outcome becomes a plain yes or no: failures show a dialog, and an overlay covers the wait.</summary>
public abstract partial class Presenter
{
    /// <summary>Turns exceptions into failed results with a text for the player.</summary>
    public static async Task<(TransitionResult Result, T? Value)> HandleException<T>(Func<Task<(TransitionResult, T?)>> action)
    {
        try
        {
            return await action();
        }
        catch (OperationCanceledException)
        {
            // A load that was given up needs no explanation.
            return (TransitionResult.Canceled, default);
        }
        catch (Exception e)
        {
            string message = e switch
            {
                _ when SafeFile.IsFull(e) => ErrorMessage.DiskFullErrorMessage,
                _ when SafeFile.IsLocked(e) => ErrorMessage.DiskLockedErrorMessage,
                _ when DamagedGameException.IsBehind(e) => ErrorMessage.DamagedGameErrorMessage,
                CatalogLoadFailedException => ErrorMessage.CatalogLoadFailedErrorMessage,
                CacheDeleteFailedException => ErrorMessage.CacheDeleteFailedErrorMessage,
                AssetLoadFailedException => ErrorMessage.AssetLoadFailedErrorMessage,
                AssetLoadTimeoutException => ErrorMessage.AssetLoadTimeoutErrorMessage,
                FileDownloadFailedException => ErrorMessage.FileDownloaderFailedErrorMessage,
                _ => ErrorMessage.GenericErrorMessage,
            };
            Log.Error("A load failed.", e);
            return (TransitionResult.Error(message, AppStatusCode.Error), default);
        }
    }

    public static async Task<TransitionResult> HandleException(Func<Task<TransitionResult>> action) =>
        (await HandleException<Unit>(async () => (await action(), default))).Result;

    public static Task<TransitionResult> HandleException(Func<Task> action) => HandleException(Succeeding(action));

    /// <summary>Shows what went wrong and waits until the player has closed the dialog.</summary>
    /// <param name="canRetry">Accepted for the callers' sake: a failure always ends the call, and they try again by calling again.</param>
    public static async Task<(bool IsSuccessful, T? Value)> ExecuteWithErrorDialog<T>(bool canRetry,
        Func<Task<(TransitionResult, T?)>> action)
    {
        var (result, value) = await action();
        if (result.Result == TransitionResult.ResultType.Successful) return (true, value);
        if (result.Result == TransitionResult.ResultType.Failed) await ErrorDialogPresenter.ShowModalAsync(result.Message, canRetry: false);
        return (false, default);
    }

    public static async Task<bool> ExecuteWithErrorDialog(bool canRetry, Func<Task<TransitionResult>> action) =>
        (await ExecuteWithErrorDialog<Unit>(canRetry, async () => (await action(), default))).IsSuccessful;

    /// <summary>Covers the screen with the small loading overlay while the action runs.</summary>
    public static async Task<T> ExecuteWithMiniLoadingView<T>(Func<Task<T>> action)
    {
        using var overlay = await MiniLoadingPresenter.LoadAsync();
        try
        {
            await overlay.ShowAsync();
            return await action();
        }
        finally
        {
            // Also after a failure: an overlay that stayed on the stack would leave a frozen screen behind.
            await overlay.HideAsync();
        }
    }

    public static Task ExecuteWithMiniLoadingView(Func<Task> action) => ExecuteWithMiniLoadingView(async () =>
    {
        await action();
        return Unit.Default;
    });

    /// <summary>An action under the overlay, with its failures shown above it. Never throws what the action throws.</summary>
    public static Task<(bool IsSuccessful, T? Value)> ExecuteSingleLoadingTask<T>(bool canRetry,
        Func<Task<(TransitionResult, T?)>> action) =>
        ExecuteWithMiniLoadingView(() => ExecuteWithErrorDialog(canRetry, () => HandleException(action)));

    public static Task<bool> ExecuteSingleLoadingTask(bool canRetry, Func<Task<TransitionResult>> action) =>
        ExecuteWithMiniLoadingView(() => ExecuteWithErrorDialog(canRetry, () => HandleException(action)));

    public static Task<bool> ExecuteSingleLoadingTask(bool canRetry, Func<Task> action) =>
        ExecuteSingleLoadingTask(canRetry, Succeeding(action));

    /// <summary>Sends one request to the game server under the overlay.</summary>
    public static Task<(bool IsSuccessful, T? Response)> ExecuteSingleApi<T>(bool canRetry, ServerRequest<T> request)
        where T : ServerResponse => ExecuteSingleLoadingTask<T>(canRetry, async () =>
    {
        var response = await Application.Instance.Server.Communicate(request, disableErrorHandling: false);
        return (response.IsSuccessful ? TransitionResult.Ok : response.IsExplained ? TransitionResult.Canceled : new(response), response);
    });

    static Func<Task<TransitionResult>> Succeeding(Func<Task> action) => async () =>
    {
        await action();
        return TransitionResult.Ok;
    };
}
