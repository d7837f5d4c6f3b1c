namespace Content.Cast;

/// <summary>
/// Makes the instructors, one pack each, named "cast/15" after his number (see <see cref="InstructorPack"/>), and the pack "props"
/// with a mesh and a template for each <see cref="Prop"/> and their common "props/palette". The instructors' templates are made of these
/// by other jobs; their pictures are the pack "characters" of the game.
/// </summary>
public static class CastRoom
{
    const string Texts = "content/cast", Code = "content/builder/Cast", Format = "engine/Assets/Mesh.cs";

    internal static Instructor[] Everyone() =>
        [.. Directory.EnumerateFiles(Repository.PathOf(Texts), "*.txt").Order(StringComparer.Ordinal).Select(InstructorText.Read)];

    public static string UsualKitOf(int id) => Everyone().First(man => man.Id == id).Kits[0].Name;

    public static IEnumerable<Job> Jobs()
    {
        var cast = new List<string>();
        foreach (string path in Directory.EnumerateFiles(Repository.PathOf(Texts), "*.txt").Order(StringComparer.Ordinal))
        {
            var man = InstructorText.Read(path);
            cast.Add($"cast/{man.Id}");
            yield return new(cast[^1], [$"{Texts}/{Path.GetFileName(path)}", Code, Format, "content/builder/Skeleton.cs"],
                pack => InstructorPack.Fill(pack, man), 6);
        }
        yield return new("characters", [], [.. cast], TakePictures, .01f) { Destination = Destination.Game };
        yield return new("props", [Code, Format], FillProps);
    }

    static void TakePictures(AssetPack pack, IReadOnlyDictionary<string, AssetPack> made)
    {
        foreach (var man in made.Values)
            foreach (var (name, type) in man.Entries)
                if ((name.StartsWith("character/", StringComparison.OrdinalIgnoreCase) || name.StartsWith(RunnerFilm.Folder, StringComparison.Ordinal)) && man.TryGet(name, type, out var data)) pack.Add(name, type, data);
    }

    static void FillProps(AssetPack pack)
    {
        foreach (var prop in Prop.All)
        {
            string name = "props/" + prop.Name;
            pack.Add(name, AssetType.Mesh, new MeshWriter().Add(prop.Make()).Write(prop.Name).Mesh.ToBytes());
            pack.AddMarkup(name, prop.Template(name));
        }
        pack.Add("props/palette", AssetType.Picture, CastPalette.OfProps().ToPng());
    }

    /// <summary>The tool "sheet cast": see <see cref="Sheets"/>.</summary>
    public static void DrawSheet(string[] words) => Sheets.Draw(words);
}
