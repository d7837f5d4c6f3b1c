namespace Vemlo;

/// <summary>Celebrates an award. It can only be closed when the medal has been seen.</summary>
public sealed class AwardGetDialogPresenter : AudibleDialogPresenter<AwardGetDialogView>
{
    /// <summary>Celebrates everything that is due now, one after the other. The caller saves.</summary>
    public static async Task ShowNewAwardsAsync()
    {
        foreach (var award in GameData.Instance.AwardModel.CheckAllNewAchievement(isApply: true)) await ShowAwardDialogAsync(award);
    }

    public static Task ShowAwardDialogAsync(Award award) => ShowAndDisposeAsync(LoadAsync(award));

    public static async Task<AwardGetDialogPresenter> LoadAsync(Award award)
    {
        var dialog = new AwardGetDialogPresenter();
        var assetMap = new AssetMap(beginLoadRequestsImmediately: true);
        dialog.Disposables.Add(assetMap);
        AwardGetDialogView.RequireAssets(assetMap, award);
        await assetMap.LoadAllRequestsAsync();
        await dialog.LoadViewAsync();
        dialog.View.Set(award, assetMap);
        CommonSeManager.Instance.PlayGetContentsEffect();
        return dialog;
    }

    protected override void OnDidAppear() => ExecuteTaskLater(async () =>
    {
        await View.PlayGetAwardAnimationAsync();
        SubscribeEventToTask(View.CloseEvent, _ => OnClose());
    });
}

[TemplatePath("UI/Templates/Training/AwardGetDialogView")]
public sealed class AwardGetDialogView : AnimatedDialogView
{
    [Authored] ButtonView _closeButton = null!;
    [Authored] Text _awardName = null!;
    [Authored] Image _image = null!;
    [Authored] Animator _awardGetAnimator = null!;

    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable;

    public static void RequireAssets(IAssetRequestHandler handler, Award award) => handler.RequireAsset<Sprite>(UIResourcesPath.Award(award.Id));

    public void Set(Award award, IAssetMap assetMap)
    {
        _image.Sprite = assetMap.GetAsset<Sprite>(UIResourcesPath.Award(award.Id));
        // The animation brings it into view.
        _image.Object.GetOrAdd<Group>().Alpha = 0;
        _awardName.Value = award.Name ?? "";
    }

    public Task PlayGetAwardAnimationAsync() => AnimatorExitNotifier.PlayAsync(_awardGetAnimator, "AwardGetDialogView_get_award");

    public override Task DisappearAsync()
    {
        _closeButton.IsInteractable = false;
        return base.DisappearAsync();
    }
}
