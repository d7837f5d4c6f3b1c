using Content.Words;
using Vemlo;

namespace Content.Pictures;

/// <summary>Draws a medal for each award: what it is for, how much of it, and a rim that gets nobler within its kind.</summary>
static class Medals
{
    const string Awards = "content/words/awards.csv";

    public static IEnumerable<PictureDrawing> All()
    {
        var faults = new Faults();
        var rows = SheetRow.ReadAll(Awards, File.ReadAllText(Repository.PathOf(Awards)), faults);
        faults.ThrowIfAny();
        foreach (var kind in rows.GroupBy(row => (row["kind"], row["target"])))
        {
            int place = 0, count = kind.Count();
            foreach (var row in kind)
                yield return new(
                    $"award/award_{row["id"]}", new(320, 340),
                    Steps(row, Enum.Parse<AwardType>(kind.Key.Item1), count == 1 ? 3 : 1 + place++ * 3 / count));
        }
    }

    static IEnumerable<string> Steps(SheetRow row, AwardType kind, int rim)
    {
        yield return "put ribbon 160 170";
        yield return $"put rim.{rim} 160 170";
        yield return $"put disc.{kind} 160 170";
        if (kind == AwardType.InstructorTrainingCount)
        {
            yield return "cut c 160 212 104";
            yield return $"put Character/sd/left/sd_left_{row["target"]}_{(rim == 1 ? "glad" : "guts")} 160 300 .6";
            yield break;
        }
        bool isCounted = row["value"] != "";
        yield return $"put icon.{(kind == AwardType.BodyPartTrainingCount ? row["target"] : kind)} 160 {(isCounted ? 186 : 212)} {(isCounted ? 2 : 2.8)}";
        if (isCounted) yield return $"text FFFFFF 52 160 286 {row["value"]}";
    }
}
