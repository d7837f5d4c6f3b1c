using DALU2;
using Tavit.SpringBoneJobs;

namespace Gallery;

/// <summary>Soft shadows follow them all over the stage, and their hair swings in one pass.</summary>
public sealed class Formation : StageExhibit
{
    public override string About => "Five instructors far apart, each with soft shadows under his feet.";

    public override async Task Build()
    {
        var stage = await OpenStage(15, "motions/squat_2", LiveSceneType.Training);
        StageLooks.Instance.Show(Resources.Load<StageLook>("Live/Looks/Day")!);
        var men = await Gather((15, "jumpingjack_2"), (6, "squat_2"), (51, "plank_2"), (9, "squat_2"), (33, "jumpingjack_2"));
        foreach (var (i, man) in men.Index()) man.LocalPosition = new((i - 2) * 1.7f, 0, -MathF.Abs(i - 2) * .8f);
        new SceneObject("Springs").Add<SpringBoneJobManager>();
        // That one sees only the instructor's place.
        Scene.FindAnywhere<FloorShadow>()!.Enabled = false;
        Resources.Load<Template>("Live/SoftShadows")!.Instantiate();
        stage.UpdateCameraState(new() { Position = new(1.2f, 2.2f, 6.4f), LookAtPosition = new(0, .6f, -.6f), FieldOfView = 38 });
    }
}
