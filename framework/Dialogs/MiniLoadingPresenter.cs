/*
 * Covers the screen with a modal overlay while other work runs. A caller goes through LoadAsync,
 * ShowAsync, HideAsync and Dispose in that order, as ExecuteWithMiniLoadingView does. The
 * presenter enters and leaves the application's modals, while the view only switches its object on
 * or off and waits for a frame.
 */
namespace DaluFramework;

/// <summary>Covers the screen while one thing loads.</summary>
public sealed class MiniLoadingPresenter : ModalPresenter
{
    readonly MiniLoadingView view;

    MiniLoadingPresenter(MiniLoadingView view) => this.view = view;

    public override ModalView View => view;

    public static async Task<MiniLoadingPresenter> LoadAsync() => new(await MiniLoadingView.LoadAsync());

    public Task ShowAsync()
    {
        Application.Instance.BeginModal(this);
        return view.ShowAsync();
    }

    public async Task HideAsync()
    {
        try
        {
            await view.HideAsync();
        }
        finally
        {
            // Runs even when hiding the view throws, so that each BeginModal still gets its
            // EndModal.
            Application.Instance.EndModal(this);
        }
    }

    public override void Dispose()
    {
        view.Dispose();
        base.Dispose();
    }
}

[TemplatePath("UI/Templates/Global/MiniLoadingView")]
public sealed class MiniLoadingView : ModalView
{
    [Authored] UICamera _camera = null!;
    [Authored] SceneObject _loadingIcon = null!;

    /// <summary>Whether overlays loaded from now on show an icon; without it they only keep the pointer away.</summary>
    public static bool LoadingIconEnabled { get; set; }

    public override LayerDepth DepthUpperBound => _camera.Depth;

    public override LayerDepth DepthLowerBound { set => _camera.Depth = value; }

    public static async Task<MiniLoadingView> LoadAsync()
    {
        var view = await InstantiateWithTemplateAsync<MiniLoadingView>()
            ?? throw new AssetLoadFailedException("The loading overlay has no template.");
        // Kept inactive so that loading alone shows nothing; ShowAsync turns it on.
        view.Object.Active = false;
        view._loadingIcon.Active = LoadingIconEnabled;
        return view;
    }

    public async Task ShowAsync()
    {
        Object.Active = true;
        await Frames.Next();
    }

    public async Task HideAsync()
    {
        // The view may have been disposed while the work ran, and then there is no object left to
        // switch off.
        if (IsAlive) Object.Active = false;
        await Frames.Next();
    }
}
