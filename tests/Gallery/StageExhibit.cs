using DALU2;
using DALU2.Live.Character;
using Tavit.LipSync;

namespace Gallery;

/// <summary>Something that is shown on the stage.</summary>
public abstract class StageExhibit : Exhibit
{
    /// <summary>Two tones, like all clothes.</summary>
    static readonly Shader Toon = new("Thing", """
        #property color _Color FFFFFF
        #pass Surface
        varying vec3 direction;
        #vertex
        void main() { direction = mat3(toWorld()) * normal; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main() { result = vec4(_Color.rgb * (dot(normalize(direction), vec3(0.3, 0.8, 0.5)) > 0.1 ? 1.0 : 0.6), 1.0); }
        """);

    /// <summary>A plain thing on the stage.</summary>
    protected static Transform AddThing(string name, Mesh mesh, string color, Transform? parent = null, Vector3 place = default)
    {
        var thing = new SceneObject(name, parent) { Layer = Layers.LiveOpaque }.Add<MeshRenderer>();
        (thing.Mesh, thing.Materials) = (mesh, [new(Toon)]);
        thing.Values.Set("_Color", Color.Parse(color));
        thing.Transform.LocalPosition = place;
        return thing.Transform;
    }

    /// <summary>The empty stage.</summary>
    protected static async Task OpenEmptyStage(LiveSceneType scene)
    {
        await TrainedPlayer.OpenContent();
        var stage = await LiveSceneView.LoadAsync();
        stage.SetSceneType(scene);
        stage.UpdateSceneState();
    }

    /// <summary>The stage with an instructor in one clip.</summary>
    public static async Task<LiveSceneView> OpenStage(int who, string motion, LiveSceneType scene)
    {
        await TrainedPlayer.OpenContent();
        var stage = await LiveSceneView.LoadAsync();
        await stage.LoadCharacter(new(who, AssetAddress: $"livecostumesets/{who}/home"), null);
        stage.CurrentCharacterAnimator!.Play(await Load<AnimationClip>(motion));
        await Frames.Next();
        stage.SetSceneType(scene);
        stage.UpdateSceneState();
        return stage;
    }

    /// <summary>Each in what he wears at home.</summary>
    protected static async Task<ILiveCharacterModelData[]> LoadPerformers(IEnumerable<int> ids)
    {
        var performers = new List<ILiveCharacterModelData>();
        foreach (int who in ids) performers.Add(new LiveCharacterModel(who, who, await Load<LiveCostumeSet>($"livecostumesets/{who}/home")));
        return [.. performers];
    }

    protected static void PutOnStage(IReadOnlyList<ILiveCharacterModelData> performers)
    {
        LiveCharacterManager.Instance.Initialize(performers, [], new(), forceActualScale: true);
        BeginShow();
    }

    /// <summary>A show without music, for the performers who stand there.</summary>
    internal static void BeginShow(params ILiveMotionPropModelData[] props) =>
        LiveTimelineManager.Instance.Initialize(props, null, new(), autoUpdateTimelineBranch: false, DirectorWrap.Loop);

    /// <summary>Several men on the open stage, each in a clip of his own, all in one place at first.</summary>
    protected static async Task<Transform[]> Gather(params (int Who, string Motion)[] men)
    {
        PutOnStage(await LoadPerformers(men.Select(man => man.Who)));
        var places = new Transform[men.Length];
        foreach (var (i, (_, motion)) in men.Index())
        {
            var view = LiveCharacterManager.Instance.GetCharacterView(i)!;
            view.Animator.Play(await Load<AnimationClip>($"motions/{motion}"));
            places[i] = view.Transform;
        }
        return places;
    }

    /// <summary>All limbs written below it do what their first setting says, round after round.</summary>
    /// <param name="ease">Seconds in which they come and go.</param>
    protected static void LetReach(SceneObject limbs, LiveCharacterIKTimelineClip how, double duration, double ease)
    {
        var timeline = new TimelineAsset();
        var director = limbs.Add<Director>();
        foreach (var limb in limbs.FindAll<CharacterIK>())
        {
            var track = timeline.Add<LiveCharacterIKTimelineTrack>("");
            var shown = track.AddClip(how, ease, duration - 2 * ease);
            (shown.EaseIn, shown.EaseOut) = (ease, ease);
            director.Bind(track, limb);
        }
        (director.Asset, director.FixedDuration, director.Wrap) = (timeline, duration, DirectorWrap.Loop);
        director.Play();
    }

    /// <summary>How he explains an exercise.</summary>
    protected static async Task<Cue> LoadLecture(int who)
    {
        await TrainedPlayer.OpenContent();
        return await LoadLine(MasterManager.Instance.Database.VoiceTable.All
            .First(v => v.CharacterId == who && v.CategoryId == (int)VoiceCategory.TrainingLecture).AudioPath!);
    }

    internal static async Task<Cue> LoadLine(string audioPath)
    {
        var sheet = await (await VoicePathResolver.GetVoiceEntity(audioPath).GetAudioResource()).LoadCueSheetAsync();
        return sheet.LoadCueHandler().Player!.Cue!;
    }

    internal static T AddLips<T>(SceneObject man, SoundSource voice) where T : VowelLipSyncher, new()
    {
        var lips = man.Add<T>();
        lips.audioSource = voice;
        return lips;
    }

    internal static T Speaking<T>(T mouth, string silent) where T : LipSyncTargetMap
    {
        (mouth.aBlendShape, mouth.iBlendShape, mouth.uBlendShape, mouth.eBlendShape, mouth.oBlendShape) = ("a", "i", "u", "e", "o");
        mouth.defaultBlendShape = silent;
        return mouth;
    }

    internal static async Task<T> Load<T>(string address) where T : class
    {
        T? loaded = null;
        var handle = AddressSystem.LoadAll<T>(address, asset => loaded = asset);
        while (handle.Status == AddressStatus.Loading) await Frames.Next();
        return loaded ?? throw new FileNotFoundException($"There is no \"{address}\".", handle.Error);
    }

    /// <summary>Dragging turns him, and the wheel brings him nearer.</summary>
    protected static void WatchFromAllSides(float turn, float height, float distance)
    {
        var table = new SceneObject("Turntable").Add<Turntable>();
        (table.Angle, table.Height, table.Distance) = (turn, height, distance);
    }

    /// <summary>Runs in every frame, when the show has set its own camera.</summary>
    protected static void AfterShow(Action update) => new SceneObject("After the show").Add<Latecomer>().Action = update;

    [Runs(Late = LateOrder.CameraFollowers)]
    sealed class Latecomer : Component
    {
        public Action Action = static () => { };

        protected override void OnLateUpdate() => Action();
    }
}
