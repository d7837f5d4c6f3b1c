using Content;
using Content.Costumes;
using Vemlo;
using Engine;
using Tavit;

namespace Gallery;

/// <summary>
/// "--who 51 --motion jumpingjack_2": tune how his hair swings while he dances; the wheel turns him. What is saved is his from the next build of
/// the content on.
/// </summary>
public sealed class HairSalon : StageExhibit
{
    public override string About => "An instructor's hair, tuned while he dances and saved for the game.";

    static readonly string[] Numbers = ["strength", "damping", "gravity", "bounce", "windInfluence"];

    public override async Task Build()
    {
        int who = int.Parse(Option("--who") ?? "51");
        var stage = await OpenStage(who, $"motions/{Option("--motion") ?? "jumpingjack_2"}", LiveSceneType.Training);
        var man = stage.CurrentCharacterAnimator!.Object;
        WatchFromAllSides(man.Transform, turn: 30, height: 1.35f, distance: 2.6f);

        string file = Repository.PathOf(CostumeRoom.RigOf(who));
        var parts = man.Get<SpringManager>()!.springBones.GroupBy(bone => HairSprings.PartOf(bone.Object.Name)).ToArray();
        Desk desk = null!;
        desk = new(Numbers, [.. parts.Select(part => part.Key)],
            ("save", () => FileUtil.WriteAllText(file, DynamicsSetup.BuildDynamicsSetupString(man))),
            ("load", () =>
            {
                if (File.Exists(file) && DynamicsSetup.BuildFromRecordText(man, File.ReadAllText(file))) desk.Refresh();
            }));
        for (int row = 0; row < parts.Length; row++)
            for (int column = 0; column < Numbers.Length; column++)
                Connect(desk, row, column, [.. parts[row]], AuthoredMember.Find(typeof(SpringBone), Numbers[column])!);
    }

    /// <summary>The slider reaches from 0 to three times what the bones have now.</summary>
    static void Connect(Desk desk, int row, int column, SpringBone[] bones, AuthoredMember number)
    {
        desk.Connect(row, column, Now() is > 0 and var now ? now * 3 : 1, Now, wanted =>
        {
            foreach (var bone in bones)
            {
                number.Set(bone, wanted);
                bone.CacheDampingCoefficient();
            }
        });

        float Now() => (float)number.Get(bones[0])!;
    }
}
