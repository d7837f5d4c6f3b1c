using Tavit;

namespace Content.Motions;

/// <summary>
/// A face that was performed for one clip of an instructor, in "content/motions/faces" and a folder with his name. Each row is an expression,
/// and then times and strengths in turn. It takes the place of the expressions in the motion's text.
/// </summary>
static class RecordedFace
{
    static string FolderOf(string instructor) => $"{Repertoire.Folder}/faces/{instructor}";

    static string FileOf(string instructor, string clip) => Repository.PathOf($"{FolderOf(instructor)}/{clip}.csv");

    /// <summary>What his clips depend on.</summary>
    public static IEnumerable<string> Sources(string instructor) => Directory.Exists(Repository.PathOf(FolderOf(instructor))) ? [FolderOf(instructor)] : [];

    /// <inheritdoc cref="Write"/>
    public static void Save(string instructor, string clip, BlendShapeRecorder.BlendShapeRecording brows)
    {
        Directory.CreateDirectory(Repository.PathOf(FolderOf(instructor)));
        File.WriteAllText(FileOf(instructor, clip), Write(brows));
    }

    /// <param name="brows">They show what he feels; at the mouth the voice has pulled as well.</param>
    public static string Write(BlendShapeRecorder.BlendShapeRecording brows)
    {
        var text = new CSVBuilder();
        foreach (var shape in brows.targetRecordings.Where(shape => shape.targetName != Faces.Blinking && shape.values.Exists(value => value > 0)))
        {
            text.Append(shape.targetName);
            foreach (var (time, strength) in shape.times.Zip(shape.values)) text.Append((object)MathF.Round(time, 3)).Append((object)MathF.Round(strength, 3));
            text.AppendLine();
        }
        return text.ToString();
    }

    /// <returns>Null when no face was performed for this clip.</returns>
    public static Dictionary<string, Curve>? Find(string instructor, string clip) =>
        File.Exists(FileOf(instructor, clip)) ? Read(File.ReadAllText(FileOf(instructor, clip))) : null;

    public static Dictionary<string, Curve> Read(string text) => TextRecordParsing.ParseRecordsFromText(text).ToDictionary(row => row.GetString(0),
        row => new Curve(Enumerable.Range(0, (row.Count - 1) / 2).Select(i => new CurveKey(row.GetFloat(2 * i + 1), row.GetFloat(2 * i + 2)))));
}
