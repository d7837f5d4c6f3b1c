/*
 * Lets a desk change the scale of a man's body or of some bones, and keeps the result. The table
 * of sizes is the shared state: the desk's rows read and write it, and each change is applied to
 * the figure at once. Saving writes his entry to the database and offers a changed text of his own
 * file; loading puts the stored entry in the table's place and refreshes the desk.
 */
using Content;
using Content.Cast;
using Tavit.PathUtilExtensions;

namespace Gallery;

/// <summary>
/// "--who 15": an instructor tries on other proportions. One table keeps what each has tried, beside the player's record; his height and his head
/// are saved for the game, too.
/// </summary>
public sealed class Tailor : StageExhibit
{
    public override string About => "Other proportions for an instructor: head, hands, feet or all of him.";

    /// <summary>
    /// Smaller sizes are raised to this: 0.3 becomes 0.5.
    /// </summary>
    const float Smallest = .5f;

    /// <summary>
    /// The order is that of the desk's rows. An empty list means the root, and so the whole man;
    /// otherwise the first bone tells the size and all in the list receive it.
    /// </summary>
    static readonly (string Name, HumanBone[] Bones)[] Parts =
    [
        ("all", []), ("head", [HumanBone.Neck]), ("hands", [HumanBone.LeftHand, HumanBone.RightHand]), ("feet", [HumanBone.LeftFoot, HumanBone.RightFoot]),
    ];

    public override async Task Build()
    {
        PathUtil.ProjectFolder = DataFolder.Persistent;
        int who = Number("--who", 15);
        // First throws if no text has this number, so an unknown man ends the build here.
        string file = Directory.EnumerateFiles(Repository.PathOf("content/cast"), "*.txt").First(path => InstructorText.Read(path).Id == who);
        var made = InstructorText.Read(file);
        var stage = await OpenStage(who, $"motions/{Option("--motion") ?? "armcircles_2"}", LiveSceneType.Training);
        var man = stage.CurrentCharacterAnimator!.Object;
        WatchFromAllSides(turn: 20, height: .95f, distance: 4.4f);

        var sizes = new CharaScaleEntry();
        // Declared ahead, because the button actions below refer to the desk while it is still
        // being made. They need it only when they run.
        Desk desk = null!;
        desk = new(["size"], [.. Parts.Select(part => part.Name)], ("save", () =>
        {
            // The whole table is read again and one entry replaced, so what others have tried
            // stays in it.
            var everybody = Read();
            everybody[man.Name] = new() { RootScale = man.Transform.LocalScale, ScaleEntries = CharaScaleEntry.BuildCharacterScaleEntries(man) };
            CharaScaleEntry.WriteProjectDatabase(everybody);
            // Sizes are factors on what he had when the exhibit opened: a height of 180 at 1.05
            // gives 189. Since that start is kept, saving twice doesn't multiply twice. A factor
            // of 1 leaves its line alone.
            float height = sizes.RootScale.X, head = SizeOf(HumanBone.Neck);
            string text = FileUtil.ReadAllText(file);
            if (height != 1) text = InstructorText.With(text, "man", "height", MathF.Round(made.Height * height));
            if (head != 1) text = InstructorText.With(text, "build", "head", made.Build.Head * head);
            desk.Notice.Save(file, text, "His height and his head are like this from the next build of the content on.");
        }), ("load", () =>
        {
            if (!Read().TryGetValue(man.Name, out var saved)) return;
            // The table leaves out whatever had its usual size.
            foreach (string bone in sizes.ScaleEntries.Keys) saved.ScaleEntries.TryAdd(bone, Vector3.One);
            (sizes = saved).ApplyTo(man);
            desk.Refresh();
        }));
        foreach (var (row, part) in Parts.Index())
        {
            desk.Connect(row, 0, 2, () => part.Bones.Length == 0 ? sizes.RootScale.X : SizeOf(part.Bones[0]), size =>
            {
                size = Math.Max(size, Smallest);
                if (part.Bones.Length == 0) sizes.RootScale = new(size);
                foreach (var bone in part.Bones) sizes.ScaleEntries[SkeletonDefinition.Usual.GetBoneName(bone)] = new(size);
                sizes.ApplyTo(man);
            });
        }

        // A bone without an entry has its usual size, 1. X can speak for all three axes, because
        // the desk writes the same size to each.
        float SizeOf(HumanBone bone) => sizes.ScaleEntries.GetValueOrDefault(SkeletonDefinition.Usual.GetBoneName(bone), Vector3.One).X;

        // Before anything has been saved there is no file, and an empty table takes its place.
        static Dictionary<string, CharaScaleEntry> Read() =>
            File.Exists(CharaScaleEntry.GetCharaScaleDatabasePath()) ? CharaScaleEntry.ReadProjectDatabase() : [];
    }
}
