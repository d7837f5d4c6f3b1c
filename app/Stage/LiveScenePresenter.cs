namespace Vemlo;

/// <summary>Holds the 3D stage of the main scene, which all its pages share.</summary>
public sealed class LiveScenePresenter : Presenter
{
    public const string DefaultLiveSceneViewTemplatePath = "Live/DefaultLiveScene/Templates/LiveSceneView";

    /// <summary>Null until it has been loaded.</summary>
    public LiveSceneView? View { get; private set; }

    public async Task<TransitionResult> LoadAsync()
    {
        View = await LiveSceneView.LoadAsync();
        return TransitionResult.Ok;
    }

    public override void Dispose()
    {
        View?.Dispose();
        base.Dispose();
    }
}
