using Engine;

namespace Content.Cast;

/// <summary>
/// Makes the instructors, one pack each, named "cast/15" after his number (see <see cref="InstructorPack"/>), and the pack "props"
/// with a mesh for each <see cref="Prop"/> and their common "props/palette".
/// </summary>
public static class CastRoom
{
    const string Texts = "content/cast", Code = "content/builder/Cast";

    internal static Instructor[] Everyone() =>
        [.. Directory.EnumerateFiles(Repository.PathOf(Texts), "*.txt").Order(StringComparer.Ordinal).Select(InstructorText.Read)];

    public static IEnumerable<Job> Jobs()
    {
        foreach (string path in Directory.EnumerateFiles(Repository.PathOf(Texts), "*.txt").Order(StringComparer.Ordinal))
        {
            var man = InstructorText.Read(path);
            yield return new($"cast/{man.Id}", [$"{Texts}/{Path.GetFileName(path)}", Code], pack => InstructorPack.Fill(pack, man), 3);
        }
        yield return new("props", [Code], FillProps);
    }

    static void FillProps(AssetPack pack)
    {
        foreach (var prop in Prop.All) pack.Add("props/" + prop.Name, AssetType.Mesh, new MeshWriter().Add(prop.Make()).Write(prop.Name).Mesh.ToBytes());
        pack.Add("props/palette", AssetType.Picture, Palette.OfProps().ToPng());
    }

    /// <summary>The tool "sheet cast": see <see cref="Sheets"/>.</summary>
    public static void DrawSheet(string[] words) => Sheets.Draw(words);
}
