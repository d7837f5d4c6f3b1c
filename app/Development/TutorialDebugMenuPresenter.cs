/*
 * Turns a press on one of four buttons into a character id that others can subscribe to. LoadAsync
 * creates the view and ties each button to the one subject; Dispose takes the view down again. The
 * subject exists from construction, so a listener can attach before loading, and since it replays
 * nothing, it has to attach before the first press.
 */
namespace Vemlo;

/// <summary>Four buttons over the opening talk: each leads past it with one of the companions.</summary>
public sealed class TutorialDebugMenuPresenter : Presenter
{
    readonly Subject<int> selectCharacterSubject = new();
    TutorialDebugView? view;

    /// <summary>The character whose button was pressed.</summary>
    public Observable<int> SelectCharacterEvent => selectCharacterSubject;

    public async Task LoadAsync()
    {
        view = await View.InstantiateWithTemplateAsync<TutorialDebugView>() ?? throw new AssetLoadFailedException("The choice of companions has no view.");
        Offer(view.SelectBelmorEvent, GameConsts.CharacterId_Belmor);
        Offer(view.SelectTescaEvent, GameConsts.CharacterId_Tesca);
        Offer(view.SelectRovinEvent, GameConsts.CharacterId_Rovin);
        Offer(view.SelectKeldaEvent, GameConsts.CharacterId_Kelda);
    }

    /// <summary>
    /// The ids are long here but int in the event, so they have to fit into an int.
    /// </summary>
    void Offer(Observable<Unit> click, long character) => SubscribeEventToTask(click, _ => selectCharacterSubject.OnNext((int)character));

    public override void Dispose()
    {
        // The view is still null when loading failed or never ran.
        view.Alive()?.Dispose();
        base.Dispose();
    }
}

[TemplatePath("UI/Templates/Tutorial/TutorialDebugView")]
public sealed class TutorialDebugView : View
{
    [Authored] ButtonView _selectBelmorButton = null!, _selectTescaButton = null!, _selectRovinButton = null!, _selectKeldaButton = null!;

    public Observable<Unit> SelectBelmorEvent => _selectBelmorButton.OnClickObservable;
    public Observable<Unit> SelectTescaEvent => _selectTescaButton.OnClickObservable;
    public Observable<Unit> SelectRovinEvent => _selectRovinButton.OnClickObservable;
    public Observable<Unit> SelectKeldaEvent => _selectKeldaButton.OnClickObservable;
}
