using DALU2;
using DALU2.Live;
using DALU2.Live.Character;
using Engine;
using Vemlo;

namespace Gallery;

/// <summary>Soft shadows follow them all over the stage.</summary>
public sealed class Formation : StageExhibit
{
    public override string About => "Five instructors far apart, each with soft shadows under his feet.";

    sealed record Performer(int Id, LiveCostumeSet? CostumeSet) : ILiveCharacterModelData
    {
        public int CharacterId => Id;
    }

    public override async Task Build()
    {
        var stage = await OpenStage(15, "motions/squat_2", LiveSceneType.Training);
        StageLooks.Instance.Show(Resources.Load<StageLook>("Live/Looks/Day")!);
        var performers = new List<Performer>();
        foreach (int who in (int[])[15, 6, 51, 9, 33]) performers.Add(new(who, await Load<LiveCostumeSet>($"livecostumesets/{who}/home")));
        var dance = new LiveDanceTemplate();
        LiveCharacterManager.Instance.Initialize(performers, [], dance, forceActualScale: true);
        LiveTimelineManager.Instance.Initialize([], null, dance, false, DirectorWrap.Loop);
        string[] motions = ["jumpingjack_2", "squat_2", "plank_2", "squat_2", "jumpingjack_2"];
        for (int i = 0; i < performers.Count; i++)
        {
            var view = LiveCharacterManager.Instance.GetCharacterView(i)!;
            view.Transform.LocalPosition = new((i - 2) * 1.7f, 0, -MathF.Abs(i - 2) * .8f);
            view.Animator.Play(await Load<AnimationClip>($"motions/{motions[i]}"));
        }
        // That one sees only the instructor's place.
        Scene.FindAnywhere<FloorShadow>()!.Enabled = false;
        Resources.Load<Template>("Live/SoftShadows")!.Instantiate();
        stage.UpdateCameraState(new() { Position = new(1.2f, 2.2f, 6.4f), LookAtPosition = new(0, .6f, -.6f), FieldOfView = 38 });
    }
}
