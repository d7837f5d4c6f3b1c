using DALU2.Live.Character;

namespace Gallery;

/// <summary>
/// Choose an instructor, what he wears, does and says, his face and his light; drag to turn him, turn the wheel to come nearer. A face that was recorded with a
/// gesture is his from the next build of the content on, and so is all else that was saved. "--who 51" begins with that one, "--rate 20" shows
/// how he moves on a slow machine, and "--names content" calls faces and costumes what the content's texts call them.
/// </summary>
public sealed class Viewer : StageExhibit
{
    public override string About => "An instructor, his costumes, motions and voice, his face and his light, all in one place.";

    /// <summary>From the neck's end to the middle of the face.</summary>
    const float FaceHeight = .07f;
    const double SecondsToThink = 10;

    PeopleDesk people = null!;
    ActingDesk acting = null!;
    TakeDesk takes = null!;
    Notice notice = null!;
    ViewerActor? actor;
    ViewerPerson[] everyone = [];
    ViewerPerson person = null!;
    double warnedUntil;

    public override async Task Build()
    {
        await OpenEmptyStage(LiveSceneType.TrainerSelect);
        var table = new SceneObject("Turntable").Add<Turntable>();

        GameAssets.AddAssetMap(await Load<GameAssetMap>("props/assets"));
        var names = CharaNameDatabase.LoadDefaultDatabase();
        everyone = [.. CharacterInfoRecord.LoadDefaultDatabaseWithCostumes().Values
            .Select(info => new ViewerPerson(info, names?.FindEntryByID(info.Id)?.japaneseName ?? info.DisplayName))];
        people = new(everyone) { Chosen = (man, clothes) => Show(man, clothes).Forget() };
        acting = new(() => Perform().Forget(), isNear => ShowFace(table, isNear));
        notice = Notice.Create();
        takes = new() { Record = Record, Replay = () => actor?.Recorder.Replay(), Save = Save, Bones = () => actor!.Bones.IsShown ^= true };
        if (Option("--rate") is { } rate) new SceneObject("Rate").Add<SetFrameRate>().targetFrameRate = int.Parse(rate);
        EachFrame(() =>
        {
            actor?.Update();
            acting.Update();
            people.Update();
            takes.Update(actor?.Recorder.IsRecording == true, actor?.Bones is { IsShown: true } bones ? bones.Places : null);
        });
        Game.Window?.MayClose = MayClose;
        var first = everyone.FirstOrDefault(man => $"{man.Id}" == Option("--who")) ?? everyone[0];
        await Show(first, first.Costume);
    }

    async Task Show(ViewerPerson man, string clothes)
    {
        if (actor?.Recorder.IsRecording == true) Record();
        var before = actor?.Person == man ? actor : null;
        (person, man.Costume) = (man, clothes);
        people.Mark(man);
        await man.Open();
        var idle = await Load<AnimationClip>($"motions/{man.Idle}_1");
        // Another instructor may have been chosen meanwhile.
        if ((person, man.Costume) != (man, clothes)) return;
        PutOnStage([man.Dress()]);
        StageLooks.Instance.SetInstructor(man.Id);
        actor = new(man, LiveCharacterManager.Instance.GetCharacterView(0)!, idle);
        LiveApplication.Initialized = true;
        LiveCharacterManager.Instance.WarmUpSpring(resetToAnimation: true, 60);
        if (before != null) await actor.GoOnFrom(before);
        acting.Show(man, actor);
    }

    /// <summary>Near by, or all of him.</summary>
    static void ShowFace(Turntable table, bool isNear) =>
        (table.Height, table.Distance) = isNear
            ? (LiveCharacterManager.Instance.GetCharacterView(0)!.CharacterHead.Position.Y + FaceHeight, 1.3f)
            : (.95f, 4.8f);

    async Task Perform()
    {
        SceneObject[] desks = [people.Object, acting.Object, takes.Object];
        foreach (var desk in desks) desk.Active = false;
        await actor!.Person.Script.Perform(actor);
        foreach (var desk in desks) desk.Active = true;
    }

    void Record()
    {
        if (actor?.Recorder is not { } recorder) return;
        if (!recorder.IsRecording) recorder.Start();
        else if (recorder.Stop() is not { } take) notice.Tell("まだ何も録画していません");
        else if (!actor.Person.CanKeep(take)) notice.Tell("この動きの顔は、再生できますが保存されません");
    }

    /// <summary>Closing it twice is meant.</summary>
    bool MayClose()
    {
        if (Time.Now < warnedUntil || !LightPage.HasNews && !everyone.Any(man => man.HasNews)) return true;
        warnedUntil = Time.Now + SecondsToThink;
        notice.Tell("保存していないものがあります。すてるときは、もう一度閉じてください");
        return false;
    }

    /// <summary>Whatever is new, for any instructor.</summary>
    void Save()
    {
        string[] news = [.. everyone.Select(man => (man.ShortName, News: man.Save())).Where(man => man.News.Count > 0)
            .Select(man => $"{man.ShortName}の{string.Join("・", man.News)}")];
        if (LightPage.Save()) news = [.. news, "光"];
        notice.Tell(news.Length == 0 ? "新しいものはありません" : $"保存しました：{string.Join("、", news)}（次に遊ぶときから）");
    }
}
