namespace DaluFramework;

/// <summary>A root screen that shows one page at a time.</summary>
public interface INavigator
{
    /// <summary>Opens a page. With a cleared history nothing leads back.</summary>
    /// <returns>True when the new page is shown.</returns>
    Task<bool> NavigateAsync(PresenterLocator locator, bool clearHistory);

    /// <summary>To the page before, or out of the root screen when there is none.</summary>
    Task<bool> BackAsync();

    /// <summary>Forgets the way back, here and in the application.</summary>
    void ClearHistory();
}
