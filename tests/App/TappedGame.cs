using Tests.Framework;
using Vemlo;

namespace Tests.App;

/// <summary>The small game on a screen: its real pages and dialogs, and a player who reads, taps and writes.</summary>
public abstract class TappedGame : SmallGame
{
    DialogPresenter? opened;
    Task shown = Task.CompletedTask;

    protected TappedGame()
    {
        Loop.Begin();
        Application = Start();
        // These lie over the real game's.
        Ship(Facts());
    }

    internal TestApplication Application { get; }

    /// <summary>The dialog that was opened has been answered, and is gone.</summary>
    protected bool IsClosed => shown.IsCompletedSuccessfully;

    public override void Dispose()
    {
        opened?.Dispose();
        Application.Dispose();
        base.Dispose();
    }

    /// <summary>All pages, dialogs, pictures and sounds are there, and nothing is shown yet.</summary>
    internal static TestApplication Start()
    {
        Content.ShipBuilt();
        var application = TestApplication.Start();
        application.ResourceLoader = new ResourcesResourceLoader();
        return application;
    }

    /// <summary>Shows a dialog, and waits until it stands.</summary>
    protected T Open<T>(Task<T> loading, double seconds = 1) where T : DialogPresenter
    {
        opened?.Dispose();
        var dialog = Loop.Wait(loading);
        opened = dialog;
        shown = dialog.ShowModalAsync();
        Pass(seconds);
        return dialog;
    }

    /// <summary>In a second every movement comes to rest. It begins when the page is there that was asked for.</summary>
    protected void Pass(double seconds = 1)
    {
        Loop.Wait(Frames.Until(() => Application.TopModal is not MiniLoadingPresenter).AsTask());
        for (double end = Time.Now + seconds; Time.Now < end;) Loop.Step();
    }

    /// <summary>Taps what has this text or name, and lets everything come to rest.</summary>
    protected void Tap(string word, Component? within = null)
    {
        Touch(word, within);
        Pass();
    }

    /// <summary>Taps it in a hurry.</summary>
    /// <param name="held">Seconds from the press to its end.</param>
    protected void Touch(string word, Component? within = null, double held = 0)
    {
        // Layouts are brought up to date for a picture, and none is drawn here.
        Interface.Refresh();
        var found = Parts(within).Find(part => part.Object.Name == word || part is Text text && text.Value == word)
            ?? throw new InvalidOperationException($"There is no \"{word}\" to tap, only {string.Join(", ", Texts(within))}.");
        var place = (RectTransform)found.Transform;
        var middle = place.ToWorldPoint(new(place.Rect.Center, 0));
        Touch(Canvas.ToPixels(new(middle.X, middle.Y)), held);
    }

    protected static void Touch(Vector2 pixel, double held = 0)
    {
        foreach (var (kind, button) in new[] { (InputKind.PointerMoved, 0), (InputKind.PointerDown, 1), (InputKind.PointerUp, 1) })
        {
            double end = Time.Now + (kind == InputKind.PointerDown ? held : 0);
            Input.Add(new(kind, pixel, button));
            do Loop.Step(); while (Time.Now < end);
        }
    }

    protected void Press(string key)
    {
        Input.Add(new(InputKind.KeyDown, Key: key));
        Pass();
    }

    protected void Write(string text)
    {
        Input.Add(new(InputKind.Text, Text: text));
        Pass();
    }

    /// <summary>What can be read there, or else on the dialog on top, or on the page when there is none.</summary>
    protected string[] Texts(Component? within = null) => [.. Parts(within).OfType<Text>().Where(text => text.IsActive).Select(text => text.Value)];

    List<Component> Parts(Component? within) => (within ?? Application.TopModal?.View)?.Object.FindAll<Component>()
        ?? [.. Scene.All.Append(Scene.Lasting).SelectMany(scene => scene.FindAll<Component>())];
}
