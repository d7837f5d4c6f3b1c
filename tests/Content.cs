namespace Tests;

/// <summary>The game's authored content for tests, straight from its text files.</summary>
static class Content
{
    static AssetPack? views;
    static AssetPack[]? built;

    /// <summary>Ships the style sheet, all views and all shaders.</summary>
    public static void ShipViews() => Resources.Replace(views ??= Read());

    /// <summary>Ships them beside what a test has shipped already.</summary>
    public static void AddViews() => Resources.Add(views ??= Read());

    /// <summary>Ships all that the content's builder has made, pictures and meshes included.</summary>
    public static void ShipBuilt() => Resources.Replace(built ??=
        [.. Directory.EnumerateFiles(global::Content.Repository.PathOf("build/content/resources")).Select(file => AssetPack.Read(File.ReadAllBytes(file)))]);

    static AssetPack Read()
    {
        var pack = new AssetPack();
        foreach (var (file, name) in DirectoryUtil.GetCopyPaths(global::Content.Repository.PathOf("content/views"), "", "*.xml"))
            pack.Add(Path.ChangeExtension(name, null), AssetType.Markup, File.ReadAllBytes(file));
        foreach (var (file, name) in DirectoryUtil.GetCopyPaths(global::Content.Repository.PathOf("content/shaders"), "", "*.glsl"))
            pack.AddText(Path.ChangeExtension(name, null), File.ReadAllText(file));
        pack.Add("Interface/Style", AssetType.Markup, File.ReadAllBytes(global::Content.Repository.PathOf("content/interface/Style.xml")));
        return pack;
    }

    /// <summary>The button below a view whose object has this name.</summary>
    public static ButtonView Find(this View view, string button) =>
        view.Object.FindAll<ButtonView>(inactive: true).First(b => b.Object.Name == button);
}
