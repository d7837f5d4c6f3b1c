namespace DaluFramework;

/// <summary>What presenters ask of the running application.</summary>
public interface IApplication : IDisposable
{
    IResourceLoader ResourceLoader { get; }
    IServerCommunicator Server { get; }
    PresenterLocator HomePresenterLocator { get; }

    /// <summary>The player is asked nothing, and nothing is under way that he waits for: now something can be said.</summary>
    bool IsAtRest { get; }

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
