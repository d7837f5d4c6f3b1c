using System.Globalization;

namespace Gallery;

/// <summary>One thing of the game alone in a window. Derive from it to show another: it is found by its class's name.</summary>
public abstract class Exhibit
{
    /// <summary>The class's name in small letters with spaces: "stamp card" for StampCard.</summary>
    public string Name =>
        string.Concat(GetType().Name.Select((c, i) => (char.IsUpper(c) && i > 0 ? " " : "") + char.ToLowerInvariant(c)));

    /// <summary>One sentence for the list.</summary>
    public abstract string About { get; }

    /// <summary>What stands after a word on the command line.</summary>
    public static string? Option(string name)
    {
        string[] words = Environment.GetCommandLineArgs();
        return Array.IndexOf(words, name) is >= 0 and var i && i + 1 < words.Length ? words[i + 1] : null;
    }

    /// <summary>The number after a word on the command line.</summary>
    public static T Number<T>(string name, T otherwise) where T : IParsable<T> =>
        Option(name) is { } text ? T.Parse(text, CultureInfo.InvariantCulture) : otherwise;

    /// <summary>Of the window.</summary>
    public static (int Width, int Height) Size
    {
        get
        {
            int[] size = [.. (Option("--size") ?? "1334x750").Split('x').Select(int.Parse)];
            return (size[0], size[1]);
        }
    }

    /// <summary>Puts everything into the active scene.</summary>
    public abstract Task Build();

    /// <summary>Builds it to be looked at.</summary>
    public virtual Task Open() => Build();

    /// <summary>The seconds that a film's pictures are chosen by.</summary>
    public virtual double Seconds => Time.Now;

    /// <summary>Pictures of chosen moments. Every frame is lived through at its full rate, but only these are drawn.</summary>
    /// <param name="drawing">Draws the picture.</param>
    public virtual void Shoot(FrameStep drawing, string file)
    {
        int number = 0;
        foreach (string time in (Option("--at") ?? "0").Split(','))
        {
            if (!LiveUntil(double.Parse(time, CultureInfo.InvariantCulture)))
            {
                Console.Error.WriteLine(string.Create(CultureInfo.InvariantCulture, $"There is no picture at {time}: it ends at {Seconds:0.0}."));
                return;
            }
            drawing.Run();
            drawing.Run();
            File.WriteAllBytes($"{file}.{number++:000}.png", Screen.Capture().ToPng());
        }
    }

    /// <returns>False when its time stands still before that.</returns>
    bool LiveUntil(double time)
    {
        const int patience = 600;
        double last = Seconds;
        for (int still = 0; Seconds < time && still < patience; still++)
        {
            Loop.Step();
            if (Seconds > last) (last, still) = (Seconds, 0);
            // A song that begins elsewhere is being read meanwhile.
            else Thread.Sleep(10);
        }
        return Seconds >= time;
    }

    public static IReadOnlyList<Exhibit> All { get; } = [.. typeof(Exhibit).Assembly.GetTypes()
        .Where(t => t.IsSubclassOf(typeof(Exhibit)) && !t.IsAbstract).Select(t => (Exhibit)Activator.CreateInstance(t)!).OrderBy(e => e.Name)];

    public static Exhibit? Find(string name) => All.FirstOrDefault(e => e.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>Markup that fills the picture, drawn over the ground of the game's pages.</summary>
    protected static SceneObject Show(string markup)
    {
        var page = new Template($"<Image fill='0' sprite='ground'> <InterfaceLayer /> {markup} </Image>", "gallery");
        return page.Instantiate();
    }

    /// <summary>Runs in every frame, before the animation poses anybody.</summary>
    protected static void EachFrame(Action update) => new SceneObject("Each frame").Add<Repeater>().Action = update;

    /// <summary>Tells which key has been pressed.</summary>
    protected static void EachKey(Action<string> press) => EachFrame(() =>
    {
        foreach (var input in Input.Events)
            if (input.Kind == InputKind.KeyDown) press(input.Key);
    });

    sealed class Repeater : Component
    {
        public Action Action = static () => { };

        protected override void OnUpdate() => Action();
    }
}
