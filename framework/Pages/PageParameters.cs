namespace DaluFramework;

/// <summary>The parameters with which a root screen of pages is opened.</summary>
public static class PageParameters
{
    /// <summary>The first page's locator.</summary>
    public const string InitPageLocator = "InitPageLocator";

    /// <summary>The stack of pages left; the object itself, so that a screen that is opened again goes on with it.</summary>
    public const string TransitionHistory = "TransitionHistory";
}
