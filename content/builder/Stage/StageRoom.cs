using Engine;

namespace Content.Stage;

/// <summary>What the stage's picture is made of: shaders, meshes, painted things.</summary>
public static class StageRoom
{
    const string Shaders = "content/shaders";

    public static IEnumerable<Job> Jobs() => [new("shaders", [Shaders], FillShaders, .01f) { Destination = Destination.Game }];

    static void FillShaders(AssetPack pack)
    {
        string folder = Repository.PathOf(Shaders);
        foreach (string file in Directory.EnumerateFiles(folder, "*.glsl", SearchOption.AllDirectories))
            pack.AddText(Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/'), File.ReadAllText(file));
    }
}
