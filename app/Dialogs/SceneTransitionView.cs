namespace Vemlo;

/// <summary>Covers everything while the next screen gets ready behind it.</summary>
[TemplatePath("UI/Templates/SceneTransitionView")]
public sealed class SceneTransitionView : View
{
    [Authored] Graphic _overlay = null!;

    /// <summary>Ends when the cover is opaque.</summary>
    public static async Task<SceneTransitionView> LoadAsync()
    {
        var view = await InstantiateWithTemplateAsync<SceneTransitionView>() ?? throw new AssetLoadFailedException("The cover has no template.");
        await view.ShowAsync();
        return view;
    }

    public Task ShowAsync()
    {
        Object.Keep();
        return FadeEffectFunction.DoFadeInAsync(_overlay, .2f);
    }

    public async Task HideAsync()
    {
        await FadeEffectFunction.DoFadeOutAsync(_overlay, .2f);
        if (IsAlive) Object.Destroy();
    }
}
