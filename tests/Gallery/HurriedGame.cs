using System.Diagnostics;
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Gallery;

/// <summary>
/// The whole game in its window, in a hurry: its frames follow each other as fast as they can be made, and few of them are drawn. A day of training
/// takes a minute, and nothing depends on how fast the machine is.
/// </summary>
sealed class HurriedGame
{
    const int FramesBetweenPictures = 60, FramesBetweenPicturesOfSongs = 900;
    const float SecondsBetweenTaps = 1, SecondsToRest = 1.2f;
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(3);

    readonly Window window;
    readonly FrameStep drawing = Loop.Steps.First(step => step.Name == "pictures");
    readonly string pictures;
    readonly Flipbook? flipbook;
    readonly Soundtrack? soundtrack;
    int frame, kept;

    /// <summary>Seconds from one frame to the next.</summary>
    public float Step { get; init; } = 1f / 30;

    public int Width => window.Width;

    public int Height => window.Height;

    /// <summary>Starts the game with the record that lies in the <see cref="DataFolder"/>, and goes on to the title.</summary>
    /// <param name="pictures">A folder for what is kept.</param>
    public HurriedGame(string pictures)
    {
        this.pictures = Directory.CreateDirectory(pictures).FullName;
        if (Exhibit.Option("--motion") != null) flipbook = new(this.pictures);
        var (width, height) = Exhibit.Size;
        window = new("Vemlo", width, height);
        Loop.Steps[Loop.Steps.IndexOf(drawing)] = new("some pictures", () =>
        {
            if (frame++ % (Stands<TrainingPlayView>() ? FramesBetweenPicturesOfSongs : FramesBetweenPictures) == 0) drawing.Run();
        });
        // A shared picture is kept, but no other program opens.
        Desktop.Run = (_, _) => true;
        Desktop.Ask = (_, _) => false;
        Game.Open(window);
        window.Appear();
        Loop.Begin();
        Vemlo.Program.Begin().Forget();
        WaitFor(Stands<TitleView>);
        // From now on sound keeps step with the frames.
        Sound.Detach();
        if (Exhibit.Option("--sound") != null) soundtrack = new(this.pictures);
    }

    /// <summary>Is a view of this kind on the screen?</summary>
    public static bool Stands<T>() where T : Component => Scene.FindAnywhere<T>() != null;

    /// <summary>Lets the game go on until something is so.</summary>
    public void WaitFor(Func<bool> isSo, [CallerArgumentExpression(nameof(isSo))] string what = "")
    {
        for (var watch = Stopwatch.StartNew(); !isSo(); Advance())
        {
            if (watch.Elapsed < Patience) continue;
            Keep("stuck");
            throw new TimeoutException($"The game doesn't go on: {what}.");
        }
    }

    /// <summary>From the title to the home page, where only those have a place who have trained before.</summary>
    public void ComeHome()
    {
        // A new player has to agree to some things first.
        TapUntil(() => Stands<HomeView>() || Stands<TutorialDialogView>(), "はい", "閉じる");
        if (Stands<TutorialDialogView>()) throw new InvalidOperationException("This player is new. \"--trained 9\" makes one who has trained for nine days.");
    }

    public void Pass(float seconds)
    {
        for (double end = Time.Now + seconds; Time.Now < end;) Advance();
    }

    /// <summary>
    /// Taps like a player who wants to get on, again and again until something is so: on the first of these texts that can be reached, or else
    /// in the middle, as one does to hear the next words. What has no text goes by the name of its object, "#menu".
    /// </summary>
    public void TapUntil(Func<bool> isSo, params string[] texts)
    {
        double next = 0;
        WaitFor(() =>
        {
            if (isSo()) return true;
            if (Time.Now < next) return false;
            TapOnward(texts);
            next = Time.Now + SecondsBetweenTaps;
            return isSo();
        }, string.Join(", ", texts));
    }

    /// <summary>On the first of these texts that can be reached, or else in the middle.</summary>
    public void TapOnward(string[] texts) => Tap(texts.Select(PlaceOf).FirstOrDefault(place => place != null) ?? Canvas.ToPixels(default));

    public void Write(string text)
    {
        Input.Add(new(InputKind.Text, Text: text));
        Advance();
    }

    public void Press(string key)
    {
        Input.Add(new(InputKind.KeyDown, Key: key));
        Input.Add(new(InputKind.KeyUp, Key: key));
        flipbook?.Begin(key);
        soundtrack?.Note(key);
        Pass(SecondsBetweenTaps);
    }

    /// <summary>Presses a key and waits for nothing.</summary>
    public void Strike(string key)
    {
        Input.Add(new(InputKind.KeyDown, Key: key));
        Input.Add(new(InputKind.KeyUp, Key: key));
        Advance();
    }

    public void Drag(Vector2 from, Vector2 to)
    {
        Input.Add(new(InputKind.PointerMoved, from));
        Input.Add(new(InputKind.PointerDown, from, 1));
        for (int i = 1; i <= 5; i++)
        {
            Input.Add(new(InputKind.PointerMoved, Vector2.Lerp(from, to, i / 5f)));
            Advance();
        }
        Input.Add(new(InputKind.PointerUp, to, 1));
        Advance();
    }

    public void Resize(int width, int height)
    {
        window.Resize(width, height);
        Advance();
    }

    /// <summary>Everything that answers a tap and can be reached, by name.</summary>
    public IReadOnlyList<(string Name, Vector2 Pixel)> FindTargets() =>
        [.. Everything<ButtonView>().Where(button => button is { IsActive: true, IsInteractable: true })
            .Select(button => (button.Object.Name, Pixel: Canvas.ToPixels(new(button.Transform.Position.X, button.Transform.Position.Y)), button))
            .Where(target => Pointer.Find(target.Pixel) is { } top && IsWithin(top.Transform, target.button.Transform))
            .Select(target => (target.Name, target.Pixel))];

    public void Tap(Vector2 pixel)
    {
        flipbook?.Begin("tap");
        soundtrack?.Note($"tap {Pointer.Find(pixel)?.Name}");
        Input.Add(new(InputKind.PointerMoved, pixel));
        Input.Add(new(InputKind.PointerDown, pixel, 1));
        Advance();
        Advance();
        Input.Add(new(InputKind.PointerUp, pixel, 1));
        Advance();
    }

    /// <summary>Can a player read and reach this text now?</summary>
    public static bool Shows(string text) => PlaceOf(text) != null;

    /// <summary>None when the text isn't there or something lies over it.</summary>
    static Vector2? PlaceOf(string text)
    {
        bool isName = text.StartsWith('#');
        foreach (var found in isName ? Everything<Component>().Where(part => part.Object.Name == text[1..]) : Everything<Text>().Where(t => t.Value == text))
        {
            var pixel = Canvas.ToPixels(new(found.Transform.Position.X, found.Transform.Position.Y));
            if (isName) return pixel;
            if (Pointer.Find(pixel) is { } top && IsWithin(found.Transform, top.Transform)) return pixel;
        }
        return null;
    }

    static IEnumerable<T> Everything<T>() where T : Component => Scene.All.Append(Scene.Lasting).SelectMany(scene => scene.FindAll<T>());

    static bool IsWithin(Transform? part, Transform whole)
    {
        while (part != null && part != whole) part = part.Parent;
        return part != null;
    }

    /// <summary>Keeps what the screen shows when it has come to rest.</summary>
    public void Keep(string name)
    {
        flipbook?.Begin(name);
        Pass(SecondsToRest);
        KeepNow(name);
    }

    public void KeepNow(string name)
    {
        soundtrack?.Note($"picture {name}");
        drawing.Run();
        using var picture = Screen.Capture();
        using var file = File.Create(Path.Combine(pictures, $"{++kept:00} {name}.png"));
        picture.Encode(file, SKEncodedImageFormat.Png, 100);
    }

    void Advance()
    {
        window.ReadEvents();
        Loop.Step(Step);
        soundtrack?.Listen();
        flipbook?.Watch(drawing);
    }
}
