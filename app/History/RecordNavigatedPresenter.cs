namespace Vemlo;

/// <summary>A page of what the player has done so far. All of them lead back, home and to the menu alike.</summary>
public abstract class RecordNavigatedPresenter<TView> : CommonNavigatedPresenter where TView : RecordNavigatedView
{
    TView? view;

    public override TView View => view!;

    protected override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, CommonNavigatedView? view)
    {
        this.view = view as TView ?? await DaluFramework.View.InstantiateWithTemplateAsync<TView>()
            ?? throw new AssetLoadFailedException($"{typeof(TView).Name} has no template.");
        View.Hide();
        await FillAsync();
        Initialize();
        return TransitionResult.Ok;
    }

    /// <summary>Gets what the page shows and writes it into the view, which is still hidden.</summary>
    protected virtual Task FillAsync() => Task.CompletedTask;

    public override void OnDidAppear() => View.ShowContent();

    public override Task OnBack()
    {
        CommonSeManager.Instance.PlayBackEffect();
        return base.OnBack();
    }

    protected override Task OnHome()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        return base.OnHome();
    }

    protected override async Task OnMenu()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        using var menu = await GlobalMenuPresenter.LoadAsync();
        using var settings = menu.ChangeSettingEvent.Subscribe(_ => OnSettingsChanged());
        await menu.ShowModalAsync();
        if (menu.SwitchingPresenterLocator is { } title)
            await Application.Instance.SwitchPresenterAsync(title, RootTransitionType.Default, clearHistory: false);
    }

    /// <summary>The player may have another name now.</summary>
    protected virtual void OnSettingsChanged() { }
}

public class RecordNavigatedView : CommonNavigatedView
{
    const float LeavingSeconds = .12f;

    /// <summary>Moves in as soon as the page is seen.</summary>
    [Authored] SceneObject? _content;

    public void Hide()
    {
        Object.Active = false;
        if (_content != null) _content.Active = false;
    }

    /// <summary>Also when the screen that was to follow couldn't be opened.</summary>
    public override Task AppearAsync()
    {
        Object.GetOrAdd<Group>().Alpha = 1;
        return base.AppearAsync();
    }

    public override async Task DisappearAsync()
    {
        var group = Object.GetOrAdd<Group>();
        await Tween.Run(this, 1, 0, LeavingSeconds, Ease.OutQuad, alpha => group.Alpha = alpha);
    }

    public void ShowContent()
    {
        if (_content != null) _content.Active = true;
    }
}
