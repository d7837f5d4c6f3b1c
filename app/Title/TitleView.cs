namespace Vemlo;

[SceneName("TitleScene"), RootPresenter(typeof(TitlePresenter))]
public sealed class TitleView : RootView
{
    [Authored] Text _version = null!;
    [Authored] ButtonView _tapScreenTrigger = null!;
    [Authored] Animator _animator = null!;
    [Authored] ButtonView _transferDataButton = null!;
    [Authored] ButtonView _menuButton = null!;
    [Authored] ButtonView _deleteCacheButton = null!;
    [Authored] SceneObject _tapScreenRoot = null!;
    [Authored] SceneObject _loadingRoot = null!;
    [Authored] Image _loadingImage = null!;
    /// <summary>Runs along with the download.</summary>
    [Authored] RectTransform _runner = null!;
    [Authored] Text _tapText = null!;

    public Observable<Unit> MenuEvent => _menuButton.OnClickObservable;

    public Observable<Unit> DeleteCacheEvent => _deleteCacheButton.OnClickObservable;

    public Observable<Unit> TapEvent => _tapScreenTrigger.OnPointerDownObservable;

    public void Initialize(string version) => _version.Value = $"ver.{version}";

    /// <summary>Nothing can be tapped while the game gets ready.</summary>
    public void ShowWaiting()
    {
        SetActiveProgress(false);
        SetInteractableButton(false);
        SetActiveTapScreen(false);
    }

    /// <param name="isReady">The whole cast is glad; otherwise there is only something to tap for another try.</param>
    public async Task PlayAppearAnimationAsync(bool isReady)
    {
        _tapText.Value = isReady ? "タップしてスタート" : "タップしてもう一度";
        SetActiveProgress(false);
        SetInteractableButton(true);
        SetActiveTapScreen(true);
        await AnimatorExitNotifier.PlayAsync(_animator, isReady ? "TitleView_appear" : "TitleView_again");
        _animator.Play("TitleView_loop");
    }

    public void UpdateLoadProgress(float value)
    {
        _loadingImage.FillAmount = value;
        _runner.AnchorMin = _runner.AnchorMax = new(value, 1);
    }

    public void SetActiveTapScreen(bool enable) => _tapScreenTrigger.Object.Active = _tapScreenRoot.Active = enable;

    public void SetActiveProgress(bool enable) => _loadingRoot.Active = enable;

    public void SetInteractableButton(bool enable) =>
        _transferDataButton.IsInteractable = _menuButton.IsInteractable = _deleteCacheButton.IsInteractable = enable;
}
