namespace Vemlo;

/// <summary>For those who make and test the game: a list of things to do. "--developer" at the start leads here from the title.</summary>
public sealed class DebugScenePresenter : RootPresenter
{
    public const string Argument = "--developer";

    /// <summary>The game was started with that argument.</summary>
    public static bool IsWanted { get; set; }

    public override PresenterLocator DefaultPreviousLocator => PresenterLocator.OfType<TitlePresenter>();

    public override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters)
    {
        RecordAside.Keep();
        var view = await InstantiateViewAsync<DebugSceneView>() ?? throw new AssetLoadFailedException("The developer's scene has no view.");
        SubscribeRootViewEvents();
        view.Show(DebugRows.All, KeyOf);
        Disposables.Add(Disposable.Create(DebugDialogs.StopSound));
        SubscribeEventToTask(view.RunEvent, wish => Run(view, wish.Row, wish.Typed));
        return TransitionResult.Ok;
    }

    public override void OnBackKey() => ExecuteTask(() => (Task)Application.Instance.BackAsync());

    static string KeyOf(DebugRow row) => $"DebugScene:{row.Text}";

    static async Task Run(DebugSceneView view, DebugRow row, string typed)
    {
        try
        {
            string answer = await row.RunWith(typed);
            // What worked is wanted again.
            Preferences.Set(KeyOf(row), typed);
            if (view.Alive() != null) view.Say(answer);
        }
        catch (Exception e)
        {
            if (view.Alive() != null) view.Say(e.Message);
        }
    }
}

[SceneName("DebugScene"), RootPresenter(typeof(DebugScenePresenter))]
public sealed class DebugSceneView : RootView
{
    const float TableWidth = 1600;
    [Authored] DebugRowView _row = null!;
    [Authored] Text _answer = null!;
    readonly Subject<(DebugRow, string)> runSubject = new();

    public Observable<(DebugRow Row, string Typed)> RunEvent => runSubject;

    /// <param name="keyOf">Where the numbers are kept that were typed last.</param>
    public void Show(IEnumerable<DebugRow> rows, Func<DebugRow, string> keyOf)
    {
        foreach (var row in rows)
        {
            var view = _row.Object.Copy(_row.Transform.Parent!).Get<DebugRowView>()!;
            view.Object.Active = true;
            view.Show(row, Preferences.Get(keyOf(row), row.Numbers ?? ""));
            view.RunEvent.Subscribe(typed => runSubject.OnNext((row, typed)));
        }
    }

    /// <summary>Sentences are broken where the sheet ends; tables go on beyond it.</summary>
    public void Say(string answer)
    {
        var place = _answer.Rectangle;
        float width = answer.Contains('\t') ? TableWidth : ((RectTransform)place.Parent!).Size.X;
        place.Size = place.Size with { X = width };
        _answer.Value = answer.Replace("\t", "   ");
        place.Size = new(width, _answer.PreferredHeight);
    }
}

public sealed class DebugRowView : View
{
    [Authored] Text _text = null!;
    [Authored] SceneObject _field = null!;
    [Authored] TextField _typed = null!;
    [Authored] ButtonView _run = null!;

    /// <summary>With what stands in the field.</summary>
    public Observable<string> RunEvent => _run.OnClickObservable.Select(_ => _typed.Value);

    public void Show(DebugRow row, string typed)
    {
        _text.Value = row.Text;
        _field.Active = row.Numbers != null;
        _typed.SetSilently(typed);
    }
}
