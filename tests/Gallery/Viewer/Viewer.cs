using DALU2.Live;
using DALU2.Live.Character;
using Engine;
using Tavit;
using Vemlo;

namespace Gallery;

/// <summary>Drag to go round him and to look higher or lower, turn the wheel to come nearer. "--who 51" begins with that one.</summary>
public sealed class Viewer : StageExhibit
{
    public override string About => "An instructor, his costumes, motions and voice, his face and his light, all in one place.";

    readonly HashSet<ViewerPerson> known = [];
    ViewerDesk desk = null!;
    (ViewerPerson, string) wanted;

    public override async Task Build()
    {
        await OpenContent();
        MasterManager.Instance.Initialize();
        ViewerPerson[] people = [.. CharacterInfoRecord.LoadDefaultDatabaseWithCostumes().Values.Select(info => new ViewerPerson(info))];
        var stage = await LiveSceneView.LoadAsync();
        stage.SetSceneType(LiveSceneType.TrainerSelect);
        stage.UpdateSceneState();
        new Template("<Object> <FittingRoomCameraController _cameraDistance='4.1' /> </Object>", "viewer").Instantiate();
        desk = new(people) { Chosen = (person, costume) => Show(person, costume).Forget() };
        var first = people.FirstOrDefault(person => $"{person.Id}" == Option("--who")) ?? people[0];
        await Show(first, first.Costumes[0]);
    }

    async Task Show(ViewerPerson person, string costume)
    {
        wanted = (person, costume);
        desk.Mark(person, costume);
        if (known.Add(person)) GameAssets.AddAssetMap(await Load<GameAssetMap>($"livecharacters/{person.Id}/assets"));
        var idle = await Load<AnimationClip>($"motions/idle_{person.Id}_1");
        // Somebody else may have been chosen meanwhile.
        if (wanted != (person, costume)) return;
        PutOnStage([person.In(costume)]);
        StageLooks.Instance.SetInstructor(person.Id);
        var view = LiveCharacterManager.Instance.GetCharacterView(0)!;
        if (view.EyeLook is { } eyes) eyes.mode = EyeLookNew.EyeLookMode.LookAtTarget;
        view.Animator.Play(idle);
        view.Animator.Apply();
        LiveApplication.Initialized = true;
        LiveCharacterManager.Instance.WarmUpSpring(60);
    }
}
