namespace Content;

/// <summary>The checkout that this builder was built in.</summary>
public static class Repository
{
    public static readonly string Root = Find();

    public static string PathOf(string relative) => Path.Combine(Root, relative);

    static string Find()
    {
        for (string? folder = AppContext.BaseDirectory; folder != null; folder = Path.GetDirectoryName(folder))
            if (File.Exists(Path.Combine(folder, "Vemlo.slnx"))) return folder;
        throw new DirectoryNotFoundException("The builder runs inside the project's own folder.");
    }
}
