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
        SubscribeEventToTask(view.SelectEvent, selectCharacterSubject.OnNext);
    }

    public override void Dispose()
    {
        view.Alive()?.Dispose();
        base.Dispose();
    }
}

[TemplatePath("UI/Templates/Tutorial/TutorialDebugView")]
public sealed class TutorialDebugView : View
{
    [Authored] ButtonView _selectBelmorButton = null!, _selectTescaButton = null!, _selectRovinButton = null!, _selectKeldaButton = null!;

    public Observable<int> SelectEvent => Observable.Merge(
        Of(_selectBelmorButton, GameConsts.CharacterId_Belmor), Of(_selectTescaButton, GameConsts.CharacterId_Tesca),
        Of(_selectRovinButton, GameConsts.CharacterId_Rovin), Of(_selectKeldaButton, GameConsts.CharacterId_Kelda));

    static Observable<int> Of(ButtonView button, long character) => button.OnClickObservable.Select(_ => (int)character);
}
