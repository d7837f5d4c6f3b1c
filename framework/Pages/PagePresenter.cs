/*
 * Base for titled pages whose host decides where they go. The public LoadAsync stores the
 * navigator before it calls the protected one, so overrides can already use Navigator while
 * loading.
 */
namespace DaluFramework;

/// <summary>A page with a title, for hosts that place it themselves.</summary>
public abstract class PagePresenter : Presenter
{
    protected INavigator Navigator { get; private set; } = null!;

    public virtual string Title => "";

    public abstract PageView? View { get; }

    public virtual PresenterLocator CurrentLocator => new(GetType());

    public Task<TransitionResult> LoadAsync(INavigator navigator, Dictionary<string, object?> parameters)
    {
        Navigator = navigator;
        return LoadAsync(parameters);
    }

    protected virtual Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters) => Task.FromResult(TransitionResult.Ok);

    public override void Dispose()
    {
        View.Alive()?.Dispose();
        base.Dispose();
    }
}

public abstract class PageView : View
{
    /// <summary>
    /// The cast needs a view that sits on a RectTransform; another kind of transform makes it
    /// throw.
    /// </summary>
    public virtual RectTransform RectTransform => (RectTransform)Transform;
}
