using Content.Costumes;
using DALU2.Live;
using DALU2.Live.Character;
using Engine;
using Tavit;
using Vemlo;

namespace Gallery;

/// <summary>
/// Choose somebody, what he wears, does and says, his face and his light; drag to turn him, turn the wheel to come nearer. A face that was recorded with a
/// gesture is his from the next build of the content on, and so is all else that was saved. "--who 51" begins with that one, "--rate 20" shows
/// how he moves on a slow machine.
/// </summary>
public sealed class Viewer : StageExhibit
{
    public override string About => "An instructor, his costumes, motions and voice, his face and his light, all in one place.";

    readonly ViewerScript script = new();
    PeopleDesk people = null!;
    ActingDesk acting = null!;
    TakeDesk takes = null!;
    ViewerActor? actor;
    ViewerPerson person = null!;
    string costume = "";

    public override async Task Build()
    {
        await OpenEmptyStage(LiveSceneType.TrainerSelect);
        await OpenVoices();
        var camera = new SceneObject("Camera").Add<ViewerCamera>();

        GameAssets.AddAssetMap(await Load<GameAssetMap>("props/assets"));
        var names = CharaNameDatabase.LoadDefaultDatabase();
        ViewerPerson[] everyone = [.. CharacterInfoRecord.LoadDefaultDatabaseWithCostumes().Values
            .Select(info => new ViewerPerson(info, names?.FindEntryByID(info.Id)?.japaneseName ?? info.DisplayName))];
        people = new(everyone) { Chosen = (man, clothes) => Show(man, clothes).Forget() };
        acting = new(script, () => Perform().Forget(), camera.ShowFace);
        takes = new() { Record = Record, Replay = () => actor?.Take.Replay(), Save = Save, Bones = () => actor!.Bones.IsShown ^= true };
        if (Option("--rate") is { } rate) new SceneObject("Rate").Add<SetFrameRate>().targetFrameRate = int.Parse(rate);
        EachFrame(() =>
        {
            actor?.Update();
            acting.Update();
            takes.Update(actor?.Take.IsRecording == true, actor?.Bones is { IsShown: true } bones ? bones.Places : null);
        });
        var first = everyone.FirstOrDefault(man => $"{man.Id}" == Option("--who")) ?? everyone[0];
        await Show(first, first.Costumes[0]);
    }

    async Task Show(ViewerPerson man, string clothes)
    {
        var before = actor?.Person == man ? actor : null;
        (person, costume) = (man, clothes);
        people.Mark(man, clothes);
        await man.Open();
        var idle = await Load<AnimationClip>($"motions/{man.Idle}_1");
        // Somebody else may have been chosen meanwhile.
        if ((person, costume) != (man, clothes)) return;
        PutOnStage([man.In(clothes)]);
        StageLooks.Instance.SetInstructor(man.Id);
        actor = new(man, LiveCharacterManager.Instance.GetCharacterView(0)!, idle);
        LiveApplication.Initialized = true;
        LiveCharacterManager.Instance.WarmUpSpring(60);
        if (before == null) script.Open(man); else await actor.GoOnFrom(before);
        acting.Show(man, actor);
    }

    async Task Perform()
    {
        SceneObject[] desks = [people.Object, acting.Object, takes.Object];
        foreach (var desk in desks) desk.Active = false;
        await script.Perform(actor!);
        foreach (var desk in desks) desk.Active = true;
    }

    void Record()
    {
        if (actor?.Take is not { } take) return;
        if (!take.IsRecording) take.Start();
        else if (!take.Stop()) takes.Tell("まだ何も録画していません");
    }

    void Save()
    {
        var news = new List<string>();
        if (costume != person.Usual)
        {
            CostumeTables.MakeUsual(person.FileName, costume, person.Costumes);
            person.Usual = costume;
            news.Add("衣装");
        }
        if (actor?.Take.Save(person) == true) news.Add("顔");
        if (LightPage.Save()) news.Add("光");
        if (script.Save()) news.Add("台本");
        takes.Tell(news.Count == 0 ? "新しいものはありません" : $"保存しました：{string.Join("・", news)}（次に遊ぶときから）");
    }
}
