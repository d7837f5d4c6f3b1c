/*
 * Fills the wait between two screens with a song's title, singer and jacket. The jacket must be
 * requested through RequireAssets and loaded before LoadAsync is called, because Initialize only
 * takes it out of the asset map. ShowAsync then brings the introduction in, and HideAsync ends it
 * after a tap.
 */
namespace Vemlo;

/// <summary>Introduces a song while its screen loads, and leaves only when the player taps. No screen asks for it yet.</summary>
[TemplatePath("UI/Templates/TrainingTransitionView")]
public sealed class TrainingTransitionView : RootTransitionView
{
    const float FadeSeconds = .2f;

    /// <summary>Covers everything while the introduction comes and goes.</summary>
    [Authored] Graphic _overlay = null!;
    [Authored] Text _menuName = null!;
    [Authored] Text _songName = null!;
    [Authored] Text _singerName = null!;
    [Authored] Image _songJacket = null!;
    [Authored] ButtonView _pointerDown = null!;
    [Authored] SceneObject _loading = null!;
    /// <summary>Invites to tap.</summary>
    [Authored] SceneObject _tapStart = null!;

    public static async Task<TrainingTransitionView> LoadAsync(string menuName, Music music, IAssetMap assetMap)
    {
        var view = await InstantiateWithTemplateAsync<TrainingTransitionView>()
            ?? throw new AssetLoadFailedException("The introduction of a song has no template.");
        view.Initialize(menuName, music, assetMap);
        return view;
    }

    /// <summary>
    /// Must name the same path as Initialize, or the jacket won't be found in the map.
    /// </summary>
    public static void RequireAssets(IAssetRequestHandler handler, Music music) => handler.RequireAsset<Sprite>(LiveSelectPath.Square1(music.Id));

    public void Initialize(string menuName, Music music, IAssetMap assetMap)
    {
        (_menuName.Value, _songName.Value, _singerName.Value) = (menuName, music.Title ?? "", music.SingerName ?? "");
        _songJacket.Sprite = assetMap.GetAsset<Sprite>(LiveSelectPath.Square1(music.Id));
    }

    public override async Task ShowAsync()
    {
        Object.Keep();
        // The overlay closes first and then opens again, so the introduction appears from behind
        // it instead of popping up.
        await FadeEffectFunction.DoFadeInAsync(_overlay, FadeSeconds);
        await FadeEffectFunction.DoFadeOutAsync(_overlay, FadeSeconds);
    }

    public override async Task HideAsync()
    {
        (_loading.Active, _tapStart.Active) = (false, true);
        // Waiting starts only now that loading is over and the invitation is visible. Afterwards
        // the overlay closes and stays closed.
        await _pointerDown.OnPointerDownObservable.FirstAsync();
        await FadeEffectFunction.DoFadeInAsync(_overlay, FadeSeconds);
    }
}
