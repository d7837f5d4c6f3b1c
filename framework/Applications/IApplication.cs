namespace DaluFramework;

/// <summary>How the loading overlay of a switch looks; there is one look so far.</summary>
public enum RootTransitionType { Default = 0, ProgressBar = 1 }

/// <summary>What presenters ask of the running application.</summary>
public interface IApplication : IDisposable
{
    IResourceLoader ResourceLoader { get; }
    IServerCommunicator Server { get; }
    PresenterLocator HomePresenterLocator { get; }

    /// <summary>Puts a dialog above everything and freezes what lies below.</summary>
    void BeginModal(ModalPresenter target);

    /// <summary>Takes the dialog off again. One that is no longer on the stack is left alone.</summary>
    void EndModal(ModalPresenter target);

    Task<bool> BackAsync();

    void ClearTransitionHistory();

    /// <returns>True when the new root screen stands; false when the old one stayed.</returns>
    /// <exception cref="InvalidOperationException">Another switch is running.</exception>
    Task<bool> SwitchPresenterAsync(PresenterLocator locator, RootTransitionType transitionType, bool clearHistory);

    Task<bool> SwitchPresenterAsync<T>(RootTransitionType transitionType, bool clearHistory);
}

/// <summary>The application that is running.</summary>
public static class Application
{
    static IApplication? instance;

    public static IApplication Instance => instance ?? throw new InvalidOperationException("The application has not been started.");

    public static void Initialize(IApplication? application) => instance = application;
}

/// <summary>Loads assets for screens.</summary>
public interface IResourceLoader
{
    /// <returns>Null when there is no such asset.</returns>
    Task<T?> LoadAsync<T>(string path, CancellationToken token = default) where T : class;

    /// <exception cref="ArgumentException">A path stands there twice.</exception>
    Task<Dictionary<string, T?>> LoadAllAsync<T>(IEnumerable<string> paths) where T : class;

    void Release(object? asset);
}

public static class UIUtil
{
    /// <summary>Lets a task that was started run to its end; its failure goes to the log.</summary>
    public static void ExecuteTaskOnUIEvent(Task task) => task.Forget();

    /// <summary>Keeps words together that belong on one line.</summary>
    public static string ReplaceWhiteSpace(string text) => text.Replace(' ', '\u00A0');
}
