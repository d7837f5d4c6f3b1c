using Tavit;

namespace Content.Views;

/// <summary>Packs the markup of scenes, views and data, each under its path without extension.</summary>
public static class ViewsRoom
{
    public const string Folder = "content/views";

    /// <summary>Without them the game goes on with numbers of its own, and no test would notice.</summary>
    static readonly string[] Settings = [Vemlo.TrainingSelectionSettingAsset.AssetPath];

    public static IEnumerable<Job> Jobs() =>
    [
        new("views", [Folder], static pack =>
        {
            string root = Repository.PathOf(Folder);
            if (Array.Find(Settings, setting => !File.Exists(Path.Combine(root, setting + ".xml"))) is { } missing)
                throw new FileNotFoundException($"{Folder}/{missing}.xml is missing.");
            foreach (var (file, name) in DirectoryUtil.GetCopyPaths(root, "", "*.xml"))
                pack.AddMarkup(Path.ChangeExtension(name, null), File.ReadAllText(file));
        }) { Destination = Destination.Game },
    ];
}
