using DALU2;
using DALU2.Live;
using DALU2.Live.CameraShot;
using DALU2.Live.Character;
using Engine;
using Vemlo;

namespace Gallery;

/// <summary>
/// A song with several performers, as its records describe it: the camera cuts from shot to shot, then a section takes over that shows one of
/// them in slow motion. "--song 1"; the preferences of a <see cref="LiveEditorSetting"/> say how fast it plays and how tall everybody is.
/// </summary>
public sealed class LiveShow : StageExhibit
{
    public override string About => "A song with several performers, cut from shot to shot.";

    const float Length = 18;

    sealed record Performer(int Id, int CharacterId, LiveCostumeSet? CostumeSet) : ILiveCharacterModelData;

    public override async Task Build()
    {
        await OpenContent();
        var song = LiveSongAsset.LoadAsset(int.Parse(Option("--song") ?? "1"))!;
        var section = LiveSPPAsset.LoadAllAssets().Find(section => section.LiveSongId == song.Id)!;
        var dance = Resources.Load<LiveDanceTemplate>(song.DanceTemplateName)!;
        var stage = await LiveSceneView.LoadAsync(song.LiveSceneName);
        stage.SetSceneType(LiveSceneType.Training);
        stage.UpdateSceneState();
        StageLooks.Instance.SetInstructor(song.CharacterIds[0]);
        StageShow.Instance.Begin(new() { Tempo = 120 });

        var performers = new List<Performer>();
        foreach (var record in song.CharacterIds.Select(id => LiveCharacterAsset.LoadAsset(id)!))
            performers.Add(new(record.Id, record.CharacterId, await Load<LiveCostumeSet>(record.CostumeSetPath)));
        LiveCharacterManager.Instance.Initialize(performers, section.DefaultLiveSppPositions, dance, forceActualScale: true);
        for (int i = 0; i < performers.Count; i++)
            LiveCharacterManager.Instance.GetCharacterView(i)!.Transform.LocalPosition = new(new[] { 0, 1.22f, -1.22f }[i], 0, i == 0 ? 0 : -.7f);

        var timelines = LiveTimelineManager.Instance;
        var whole = timelines.MVDirectorSet;
        whole.Master.FixedDuration = Length;
        whole.GetSubDirector("Character")!.Asset = Moves(("Middle", await Load<AnimationClip>("motions/jumpingjack_2")),
            ("Left", await Load<AnimationClip>("motions/squat_2")), ("Right", await Load<AnimationClip>("motions/squat_2")));
        Film(whole.GetSubDirector("Camera")!, [0],
            new Flight(3, new(-1.5f, 1.2f, 5.4f), new(1.5f, 1.2f, 5.4f), new(0, .95f, 0)),
            new(2.5f, new(1.7f, 1.2f, 2.1f), new(1.4f, 1.2f, 1.9f), new(1.25f, 1.05f, -.7f)),
            new(2.5f, new(-1.3f, .3f, 3.2f), new(-.9f, .5f, 3.6f), new(0, 1.05f, -.3f)),
            new(10, new(0, 2.6f, 5.5f), new(0, 1.1f, 4.8f), new(0, .95f, 0)));
        timelines.Initialize([], null, dance, autoUpdateTimelineBranch: true, DirectorWrap.Loop);
        NoteBodies();
        AddSection(song, section, dance, await Load<AnimationClip>("motions/jumpingjack_2"));
        var wishes = LiveEditorSetting.LoadPreferences();
        LiveCharacterManager.Instance.IsCharacterNormalScale = wishes.IsCharacterNormalSize;
        whole.Master.Speed = wishes.PlaySpeed;
        timelines.Play();
    }

    /// <summary>Its clock goes on with the song's, its pictures lag behind and catch up at the end.</summary>
    static void AddSection(LiveSongAsset song, LiveSPPAsset section, LiveDanceTemplate dance, AnimationClip jump)
    {
        var (master, moves, cameras) = (NewDirector(null), NewDirector(Moves(("Middle", jump))), NewDirector(null));
        Film(cameras, [], new Flight(Length, new(-1.2f, .9f, 4), new(2, 1.2f, 3.8f), new(0, 1, 0)));
        master.FixedDuration = Length;
        var directors = new DirectorSet(master, new DirectorSet.DirectorInfo("Character", moves), new DirectorSet.DirectorInfo("Camera", cameras));
        directors.Initialize(DirectorWrap.Hold);
        var branch = new TimelineBranch(TimelineBranch.TypeEnum.SPP, section.Title, directors, song.SPPBeganAt, song.SPPEndedAt, dance)
        {
            Speed = new() { ResetFrame = song.SPPEndedAt - 30, SpeedChanges = { new() { Frame = song.SPPBeganAt + 30, Speed = .3f } } },
        };
        CharacterTrackBinding.Bind(branch, dance, null);
        // Only he is sharp then.
        var blur = cameras.Asset!.Add<DofEffectTimelineTrack>("Lens");
        blur.AddClip(new DofEffectTimelineClip { Setting = new() { IsBgEnabled = true, OverrideFocusDistance = true, FocusDistance = 4, FocusRange = 2, OverrideFocalLength = true } }, 0, 5.9);
        blur.AddClip(new DofEffectTimelineClip(), 5.9, 1);
        cameras.Bind(blur, Scene.FindAnywhere<LiveDofEffect>());
        cameras.Rebuild();
        LiveTimelineManager.Instance.AddTimelineBranch(branch);
    }

    static Director NewDirector(TimelineAsset? asset)
    {
        var director = new SceneObject("Section").Add<Director>();
        (director.PlaysOnLoad, director.Asset) = (false, asset);
        return director;
    }

    static TimelineAsset Moves(params (string Track, AnimationClip Clip)[] tracks)
    {
        var timeline = new TimelineAsset();
        foreach (var (track, clip) in tracks) timeline.Add<AnimationTrack>(track).AddClip(clip, 0, Length);
        return timeline;
    }

    /// <summary>From one place to another, always looking at the same point.</summary>
    readonly record struct Flight(float Seconds, Vector3 From, Vector3 To, Vector3 LookAt);

    /// <summary>Moves the stage's camera, as if everybody had the usual size.</summary>
    /// <param name="framed">Whose real size makes a difference.</param>
    static void Film(Director director, List<int> framed, params Flight[] flights)
    {
        var timeline = director.Asset = new();
        // Everybody in the branch stands where his motion wants him, everybody else is away.
        timeline.Add<CharacterPositionTimelineTrack>("Places").AddClip(new CharacterPositionTimelineClip(), 0, Length);
        var (way, shots) = (timeline.Add<AnimationTrack>("Camera"), timeline.Add<CameraShotTimelineTrack>("Shots"));
        float start = 0;
        foreach (var flight in flights)
        {
            way.AddClip(new AnimationClip
            {
                Length = flight.Seconds,
                Poses = [new("", 1 / flight.Seconds) { Positions = [flight.From, flight.To], Rotations = [Look(flight.From), Look(flight.To)] }],
            }, start, flight.Seconds);
            shots.AddClip(new CameraShotTimelineClip { CameraShot = new() { CameraShotAngles = { Angle(0), Angle(flight.Seconds) } } }, start, flight.Seconds);
            start += flight.Seconds;

            Quaternion Look(Vector3 from) => Turn.Look(flight.LookAt - from);

            CameraShotAngle Angle(float seconds) =>
                new() { Frame = (int)((start + seconds) * 60), CharacterIndices = framed, BodyType = CharacterBodyType.Hip, IsScaledByCharacter = true };
        }
        var camera = LiveApplication.Instance.MainCamera;
        camera.FieldOfView = 32;
        director.Bind(way, camera.Object.GetOrAdd<Animator>());
    }

    /// <summary>Plays the dance once with men of the usual size, for whom its cameras were made.</summary>
    static void NoteBodies()
    {
        var branch = LiveTimelineManager.Instance.CurrentTimelineBranch!;
        LiveCharacterManager.Instance.IsRecordingNormalScale = true;
        foreach (var angle in branch.CameraShotManager.MainTimelineClips.SelectMany(clip => ((CameraShotTimelineClip)clip.Asset).CameraShot.CameraShotAngles))
        {
            LiveTimelineManager.Instance.EvaluateTimelineManually(angle.Frame / 60d);
            for (int i = 0; i < branch.CharacterManager.CharactersCount; i++)
                foreach (var part in CameraShot.TargetBodyTypes)
                    angle.CameraShotCharacterBodyData.SetCharacterBodyPosition(i, part, branch.CharacterManager.GetCharacterView(i)!.GetBodyTransform(part)!.Position);
        }
        LiveCharacterManager.Instance.IsRecordingNormalScale = false;
        branch.CameraShotManager.UpdateAngleDatas();
        LiveTimelineManager.Instance.EvaluateTimelineManually(0);
    }
}
