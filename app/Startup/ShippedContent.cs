namespace Vemlo;

/// <summary>Finds the content that was built for this game and opens it.</summary>
public static class ShippedContent
{
    /// <exception cref="DirectoryNotFoundException">Nothing was built.</exception>
    /// <exception cref="DamagedGameException">A part of it can't be read.</exception>
    public static void Open()
    {
        string folder = Find();
        foreach (string file in Directory.EnumerateFiles(Path.Combine(folder, "resources"), "*.pack").Order(StringComparer.Ordinal))
            Resources.Add(Read(file));
        ContentHost.UseFolder(Path.Combine(folder, "host"));
        // Changes to a screen are seen the next time it opens.
        string sources = Path.Combine(folder, "..", "..", "content");
        if (Game.IsDevelopment && Directory.Exists(Path.Combine(sources, "views")))
            (Resources.SourceFolder, Shader.SourceFolder) = (Path.Combine(sources, "views"), Path.Combine(sources, "shaders"));
    }

    static AssetPack Read(string file)
    {
        try
        {
            return AssetPack.Read(File.ReadAllBytes(file));
        }
        catch (InvalidDataException e)
        {
            throw new DamagedGameException(file, e);
        }
    }

    /// <summary>"content" beside the program, or "build/content" in a checkout that it was built in.</summary>
    static string Find()
    {
        string beside = Path.Combine(AppContext.BaseDirectory, "content");
        if (Directory.Exists(beside)) return beside;
        for (string? folder = AppContext.BaseDirectory; folder != null; folder = Path.GetDirectoryName(folder))
        {
            string built = Path.Combine(folder, "build", "content");
            if (Directory.Exists(Path.Combine(built, "resources"))) return built;
        }
        throw new DirectoryNotFoundException("The game's content has not been built; ./play does it.");
    }
}
