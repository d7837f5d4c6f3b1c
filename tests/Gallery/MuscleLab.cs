/*
 * Shows one character and a desk with a row for each muscle. Moving a row shifts the muscle's bone
 * on both sides and sets a driven key that ties this offset to the present turn of the joint. The
 * keys live in the character's DrivenKeyController; the buttons save them as text, load them,
 * forget them, or stop and resume the animation. Because a key takes the joint as it is at that
 * moment, stop him in the pose before moving a row.
 */
using Content;
using Content.Costumes;
using Tavit.DrivenKeyControllerExtensions;
using Tavit.SceneObjectExtensions;
using DrivenAttribute = Tavit.DrivenKey.DrivenAttribute;

namespace Gallery;

/// <summary>
/// "--who 15 --motion calfraise_2": stop him in a pose and say how far his muscles stand out there; from then on they follow his joints.
/// What is saved holds for all of them from the next build of the content on. "--turn", "--height" and "--distance" say from where he is seen first.
/// </summary>
public sealed class MuscleLab : StageExhibit
{
    public override string About => "Muscles that swell when a joint bends, shaped pose by pose and saved for the game.";

    /// <summary>Millimetres.</summary>
    const float MostSwelling = 30;

    /// <summary>
    /// Outwards is the sign of local Z that leads out of the body. 12 mm for the calf are stored as
    /// -0.012 and read back as 12.
    /// </summary>
    static readonly (string Name, string Joint, DrivenAttribute Turn, string Muscle, float Outwards)[] Muscles =
    [
        ("biceps", "ForeArm", DrivenAttribute.RotateY, "Biceps", 1), ("calf", "Foot", DrivenAttribute.RotateX, "Calf", -1),
    ];

    public override async Task Build()
    {
        var stage = await OpenStage(Number("--who", 15), $"motions/{Option("--motion") ?? "calfraise_2"}", LiveSceneType.Training);
        var animator = stage.CurrentCharacterAnimator!;
        var man = animator.Object;
        WatchFromAllSides(turn: Number("--turn", 120f), height: Number("--height", .95f), distance: Number("--distance", 3.6f));

        string file = Repository.PathOf(CostumeRoom.Muscles);
        var keys = man.Get<DrivenKeyController>()!;
        // The save button's lambda uses the desk, which exists only once the constructor returns;
        // the lambda runs later, when the button is pressed.
        Desk desk = null!;
        desk = new(["mm"], [.. Muscles.Select(muscle => muscle.Name)],
            ("save", () => desk.Notice.Save(file, (DrivenKeySerializer.CreateFromController(keys) ?? new()).ToText(man),
                "Everybody's muscles swell like this from the next build of the content on.")),
            ("stop", () => animator.Speed = 1 - animator.Speed),
            ("forget", () =>
            {
                // A muscle without its key would keep its last offset, so it is also put back to
                // 0.
                foreach (var key in keys.drivenKeys ?? [])
                {
                    keys.RemoveDrivenKey(key.driver!, key.driverAttribute, key.driven!, key.drivenAttribute);
                    DrivenKeyUtilities.SetAttributeValue(key.driven, key.drivenAttribute, 0);
                }
            }),
            ("load", () => RigDocument.FromText<DrivenKeySerializer>(FileUtil.ReadAllText(file), man)?.BuildController(man)));
        foreach (var (row, muscle) in Muscles.Index())
        {
            Transform[] joints = Both(muscle.Joint), muscles = Both(muscle.Muscle);
            // The row shows the left side only; the loop below writes the same swelling to both.
            desk.Connect(row, 0, MostSwelling, () => muscles[0].LocalPosition.Z * muscle.Outwards * 1000, wanted =>
            {
                for (int side = 0; side < 2; side++)
                {
                    // The offset comes first: SetDrivenKey is given no values, only which
                    // attributes belong together, and takes them as they stand.
                    DrivenKeyUtilities.SetAttributeValue(muscles[side], DrivenAttribute.TranslateZ, wanted * muscle.Outwards / 1000);
                    keys.SetDrivenKey(joints[side], muscle.Turn, muscles[side], DrivenAttribute.TranslateZ);
                }
            });
        }
        EachFrame(desk.Refresh);

        // Names are built from the side and the bone, as in "LeftForeArm" and "LeftBiceps"; the
        // model has to have both sides.
        Transform[] Both(string bone) => [man.FindChildByName("Left" + bone)!, man.FindChildByName("Right" + bone)!];
    }
}
