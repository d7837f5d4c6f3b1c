using Content.Cast;

namespace Content.Costumes;

/// <summary>
/// Puts together what the stage needs for an instructor: a bundle with the templates of body, head and hair, made of what the cast
/// delivers. Its data asset "livecostumesets/15/home" is instructor 15 in his usual kit, "livecostumesets/15/away" in the other.
/// </summary>
public static class CostumeRoom
{
    internal const string Men = "content/cast";
    const string Springs = "content/costumes/springs.txt";

    /// <summary>How all instructors' muscles swell.</summary>
    public const string Muscles = "content/costumes/muscles.xml";

    /// <summary>How an instructor's hair swings when it was tuned by eye. Without the file, "springs.txt" holds.</summary>
    public static string RigOf(int id) => $"content/costumes/rigs/{id}.csv";

    public static IEnumerable<Job> Jobs()
    {
        yield return new(
            "costumes/tables",
            [Men, CostumeTables.People, "content/builder/Costumes", "content/builder/Cast", "rig/Costumes", "workshop/Tools"],
            CostumeTables.Fill)
        {
            Destination = Destination.Game,
        };
        yield return new("skeleton", ["content/builder/Skeleton.cs"], pack => pack.AddText("SkeletonDefinition", Skeleton.Define()), .001f)
        {
            Destination = Destination.Game,
        };
        foreach (string path in Directory.EnumerateFiles(Repository.PathOf(Men), "*.txt").Order(StringComparer.Ordinal))
        {
            var man = InstructorText.Read(path);
            string name = Path.GetFileNameWithoutExtension(path), cast = $"cast/{man.Id}", rig = RigOf(man.Id);
            bool isTuned = File.Exists(Repository.PathOf(rig));
            string[] sources =
            [
                "content/builder/Costumes", "content/builder/Skeleton.cs",
                $"{Men}/{name}.txt", Springs, Muscles, .. isTuned ? [rig] : (string[])[],
            ];
            yield return new($"costumes/{man.Id}", sources, [cast],
                (pack, made) => new CostumePack(man, char.ToUpperInvariant(name[0]) + name[1..], File.ReadAllText(Repository.PathOf(Springs)),
                    File.ReadAllText(Repository.PathOf(Muscles)), isTuned ? File.ReadAllText(Repository.PathOf(rig)) : null, made[cast]).Fill(pack), .1f)
            {
                Destination = Destination.Bundle, Path = $"3dlive/common/instructors/{man.Id}",
            };
        }
    }
}
