namespace DALU2;

/// <summary>Covers a change of screens that takes long: it shows the picture of the song that is loading, and how far things are.</summary>
[TemplatePath("UI/Templates/Global/ProgressTransitionView")]
public sealed class MusicGameLoadingTransitionView : RootTransitionView
{
    const float FadeSeconds = .2f;

    [Authored] Image _bg = null!;
    /// <summary>All that is seen once the overlay has gone.</summary>
    [Authored] SceneObject _progressView = null!;
    [Authored] Image _overlay = null!;
    // One of each for every line.
    [Authored] Text[] _descriptionTexts = [], _percentageTexts = [];
    [Authored] Image[] _progressGauges = [];

    public static async Task<MusicGameLoadingTransitionView> LoadAsync(long musicId, IAssetMap assetMap)
    {
        var view = await InstantiateWithTemplateAsync<MusicGameLoadingTransitionView>()
            ?? throw new AssetLoadFailedException("The transition with progress has no template.");
        view.Initialize(musicId, assetMap);
        return view;
    }

    public static void RequireAssets(IAssetRequestHandler handler, long musicId) => handler.RequireAsset<Sprite>(LiveStagePath.Full1(musicId));

    public void Initialize(long musicId, IAssetMap assetMap)
    {
        for (int i = 0; i < _progressGauges.Length; i++)
        {
            ResetProgress(i);
            SetDescription("", i);
        }
        // A song without a picture of its own keeps the template's.
        if (assetMap.TryGetAsset<Sprite>(LiveStagePath.Full1(musicId), out var picture)) _bg.Sprite = picture;
    }

    /// <param name="progress">1 when all is there. The number may exceed that, the gauge doesn't.</param>
    public void OnProgressUpdate(float progress, int index)
    {
        _percentageTexts[index].Value = $"{progress * 100:0}%";
        _progressGauges[index].FillAmount = Math.Min(progress, 1);
    }

    public void SetDescription(string description, int index) => _descriptionTexts[index].Value = "♪" + description;

    public void ResetProgress(int index) => OnProgressUpdate(0, index);

    public override async Task ShowAsync()
    {
        Object.Keep();
        _progressView.Active = false;
        await FadeEffectFunction.DoFadeInAsync(_overlay, FadeSeconds);
        _progressView.Active = true;
        await FadeEffectFunction.DoFadeOutAsync(_overlay, FadeSeconds);
    }

    public override Task HideAsync() => FadeEffectFunction.DoFadeInAsync(_overlay, FadeSeconds);
}
