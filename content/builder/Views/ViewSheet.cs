namespace Content.Views;

/// <summary>Pictures of views as their markup stands, without playing the game.</summary>
static class ViewSheet
{
    static readonly (int Width, int Height)[] Sizes = [(1334, 750), (1000, 750), (1625, 750)];

    /// <summary>
    /// "sheet views" draws all of them into build/sheets/views, "sheet views Home Talk" those whose path holds one of the words; each for a usual,
    /// a narrow and a wide window. It needs a screen, if only a virtual one, and the content of an earlier build for portraits and the like.
    /// </summary>
    public static void Draw(string[] words)
    {
        // Views are classes of the game, which no code of the builder has touched yet.
        System.Reflection.Assembly.Load("Vemlo");
        string content = Repository.PathOf("build/content/resources"), sheets = Repository.PathOf("build/sheets/views");
        if (Directory.Exists(content))
            foreach (string file in Directory.EnumerateFiles(content)) Resources.Add(AssetPack.Read(File.ReadAllBytes(file)));
        // What is being written now goes before what was built.
        var pack = new AssetPack();
        foreach (var job in InterfaceRoom.Jobs().Concat(ViewsRoom.Jobs())) job.Make(pack);
        Resources.Add(pack);
        Loop.Begin();
        using var window = new Window("Views", 1334, 750);
        Game.Open(window);
        Directory.CreateDirectory(sheets);
        foreach (var (name, type) in pack.Entries)
        {
            if (type != AssetType.Markup || name == "Interface/Style" || words.Length > 0 && !words.Any(name.Contains)) continue;
            try
            {
                Draw(name, Path.Combine(sheets, name.Replace('/', '.')));
            }
            catch (MarkupException e)
            {
                Console.Error.WriteLine(e.Message);
            }
        }
        Game.Open(null);
    }

    static void Draw(string name, string path)
    {
        var view = Resources.Load<Template>(name)!.Instantiate();
        // Views about an instructor need one.
        view.GetOrAdd<Palette>().Set("his", "instructor.15");
        // Layouts, gauges and movements settle within a second.
        for (int i = 0; i < Time.FrameRate; i++) Loop.Step();
        foreach (var (width, height) in Sizes)
        {
            using var picture = Interface.Capture(width, height);
            File.WriteAllBytes($"{path}.{width}.png", picture.ToPng());
        }
        view.DestroyNow();
        Console.WriteLine(name);
    }
}
