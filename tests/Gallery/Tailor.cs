using Engine;
using Tavit;
using Tavit.PathUtilExtensions;
using Vemlo;

namespace Gallery;

/// <summary>"--who 15": an instructor tries on other proportions. One table keeps those of everybody, beside the player's record.</summary>
public sealed class Tailor : StageExhibit
{
    public override string About => "Other proportions for an instructor: head, hands, feet or all of him.";

    static readonly (string Name, HumanBone[] Bones)[] Parts =
    [
        ("all", []), ("head", [HumanBone.Neck]), ("hands", [HumanBone.LeftHand, HumanBone.RightHand]), ("feet", [HumanBone.LeftFoot, HumanBone.RightFoot]),
    ];

    public override async Task Build()
    {
        PathUtil.ProjectFolder = DataFolder.Persistent;
        var stage = await OpenStage(Number("--who", 15), $"motions/{Option("--motion") ?? "armcircles_2"}", LiveSceneType.Training);
        var man = stage.CurrentCharacterAnimator!.Object;
        WatchFromAllSides(man.Transform, turn: 20, height: .95f, distance: 4.4f);

        var sizes = new CharaScaleEntry();
        Desk desk = null!;
        desk = new(["size"], [.. Parts.Select(part => part.Name)], ("save", () =>
        {
            var everybody = Read();
            everybody[man.Name] = new() { RootScale = man.Transform.LocalScale, ScaleEntries = CharaScaleEntry.BuildCharacterScaleEntries(man) };
            CharaScaleEntry.WriteProjectDatabase(everybody);
        }), ("load", () =>
        {
            if (!Read().TryGetValue(man.Name, out var saved)) return;
            (sizes = saved).ApplyTo(man);
            desk.Refresh();
        }));
        foreach (var (row, part) in Parts.Index())
        {
            string[] bones = [.. part.Bones.Select(SkeletonDefinition.Usual.GetBoneName)];
            desk.Connect(row, 0, 2, () => bones.Length == 0 ? sizes.RootScale.X : sizes.ScaleEntries.GetValueOrDefault(bones[0], Vector3.One).X, size =>
            {
                if (bones.Length == 0) sizes.RootScale = new(size);
                foreach (string bone in bones) sizes.ScaleEntries[bone] = new(size);
                sizes.ApplyTo(man);
            });
        }

        static Dictionary<string, CharaScaleEntry> Read() =>
            File.Exists(CharaScaleEntry.GetCharaScaleDatabasePath()) ? CharaScaleEntry.ReadProjectDatabase() : [];
    }
}
