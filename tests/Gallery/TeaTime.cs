/*
 * Plays an animation set on one man and steers it from a desk of buttons. Build loads the man,
 * cup, voice and faces, then fills a table of named actions; ShowDesk turns that table into
 * buttons, so it must come last. The clicks, the timed presses and the scripted scene go through
 * the same actions. The player is shared by these actions and the time slider, and SwitchCamera
 * hands the camera over between the animation and the stage.
 */
using DALU2;
using DALU2.Live.Character;
using R3;
using Tavit.Legacy;
using Tavit.LipSync;

namespace Gallery;

/// <summary>
/// "--who 51": what an animation set brings along. Each animation has a face, a camera and a cup of its own, and a wave lies over any of them; on the
/// right are faces that he keeps while he speaks. The slider leads through the frames. "--play tea,wave" presses buttons, one a second; "--states yes"
/// plays named states, which know neither fades nor layers.
/// </summary>
public sealed class TeaTime : StageExhibit
{
    public override string About =>
        "An animation set: body, face, cup and camera on one clock; a wave over any of it, faces that he keeps, and a mouth that follows loudness.";

    /// <summary>
    /// The clips, faces, mouth data and mouth movements are all loaded from under this path.
    /// </summary>
    const string Set = "animationsets/tea-time";
    const float CameraTime = 1.2f;

    /// <summary>White where his colours are light, cobalt where they are dark.</summary>
    static readonly Lazy<Shader> Porcelain = new(() => new("Gallery/Porcelain", """
        #include "Character/Tones"
        #property int _CastOffsetShadow 50
        #property int _ReceiveOffsetShadow 30
        const float TONES = 0.08, RIM = 2.0;
        #ifdef FRAGMENT
        float shadow() { return thrownShadow(0.12, 0.38); }
        void paint(inout Point p)
        {
            p.lit = mix(vec3(0.02, 0.06, 0.38), vec3(0.86, 0.9, 0.95), smoothstep(0.1, 0.35, dot(p.lit, vec3(0.21, 0.72, 0.07))));
            p.shade = p.lit * vec3(0.45, 0.55, 0.8);
        }
        vec3 finish(Point p, vec3 color, float lit, float towards) { return color + lit * smoothstep(0.96, 0.98, towards) * 0.3; }
        #endif
        #stencil 0 Always Replace
        #include "Character/Passes"
        """));

    /// <summary>
    /// The name is the key, the button's text and its object's name at once. Order matters:
    /// ShowDesk cuts the table in two by counting from its end.
    /// </summary>
    readonly Dictionary<string, Action> buttons = [];
    CharaAnimationPlayer player = null!;

    public override async Task Build()
    {
        int who = Number("--who", 51);
        await TrainedPlayer.OpenContent();
        var stage = await LiveSceneView.LoadAsync();
        await stage.LoadCharacter(new(who, AssetAddress: $"livecostumesets/{who}/home"), null);
        stage.SetSceneType(LiveSceneType.Training);
        stage.UpdateSceneState();
        var man = stage.CurrentCharacterAnimator!.Object;
        var cup = await GiveCup(man.Transform.Find("Reference")!);
        var parts = man.Add<ActiveRenderers>();
        man.Add<MultiBlendShapeAnimator>();
        man.Add<OnOffPartsController>();
        var way = man.Add<CharaCameraAnimator>();
        (way.targetCamera, way.positionScale) = (LiveApplication.Instance.MainCamera, LiveCharacterManager.Instance.GetCharacterView(0)!.BodyScale);
        var set = await Load<CharaAnimationSet>(Set);
        // The option's value isn't looked at; being there is enough.
        if (Option("--states") != null) man.Get<Animator>()!.States = set.animatorController;
        player = man.Add<CharaAnimationPlayer>();
        player.AddAnimationSet(set);
        var faces = man.Add<FacialPresetController>();
        faces.LoadFromSetupText(await Load<string>($"{Set}/faces"));
        var voice = await Speak(man, who);
        var mime = man.Add<Mime>();
        // WhenAll keeps the order of the words, and the mime button picks its assets by these
        // positions.
        mime.animationAssets = await Task.WhenAll(((string[])["murmur", "talk", "shout"]).Select(word => Load<MorphAnimation>($"{Set}/{word}")));
        MountCamera(man);

        buttons["rest"] = () => player.PlayAnimation(0, "rest", CurveWrap.Loop);
        // The length of the tea clip is the time until the sugar falls.
        var sweeten = OfferSugar(cup, set.Clips.First(clip => clip.Name == "tea").Length);
        // Tea plays once, and the queued sip then goes round until something else is played.
        buttons["tea"] = () =>
        {
            sweeten();
            player.PlayAnimation(0, "tea");
            player.QueueAnimation(0, "sip", CurveWrap.Loop);
        };
        buttons["cheer"] = () => player.PlayAnimationAndReturnToPrevious(0, "cheer", CurveWrap.Loop);
        buttons["ponytail"] = () => player.PlayAnimationAndReturnToPrevious(0, "ponytail", CurveWrap.Loop);
        // Queued, so that it takes nothing away that waits.
        buttons["wave"] = () => player.QueueAnimation(1, "wave");
        buttons["speak"] = () => voice.Start();
        // The numbers pick from the three words loaded above: murmur, talk, murmur, talk, shout,
        // talk.
        buttons["mime"] = () => mime.Say([.. ((int[])[0, 1, 0, 1, 2, 1]).Select(word => mime.animationAssets[word].Name)]);
        buttons["camera"] = () => SwitchCamera(way);
        buttons["close-up"] = () => way.useChildCamera = !way.useChildCamera;
        // Kept by the button's action between presses. Passing null takes the shader away again,
        // and the shader is made at the first press that needs it.
        bool isPorcelain = false;
        buttons["porcelain"] = () => parts.SetOverrideShader((isPorcelain = !isPorcelain) ? Porcelain.Value : null);
        var scene = new SceneObject("Scene").Add<ActionQueue>();
        buttons["all of it"] = () => PlayScene(scene, voice, way);
        // A second press on the same face lets it go, another face replaces it. Faces are entered
        // last, and their names must differ from those above, or they would take over that button.
        foreach (string face in faces.GetPresetNames()) buttons[face] = () => mime.KeptFace = mime.KeptFace == face ? "" : face;
        // Resting starts before the desk is shown, whose slider asks the player for its active
        // animation in each frame.
        buttons["rest"]();
        buttons["camera"]();
        ShowDesk(faces.GetPresetNames().Count);
        // Nobody waits for these presses, so Build ends while they are still going on.
        if (Option("--play") is { } pressed) Press(pressed.Split(',')).Forget();
    }

    /// <summary>The set's clips move it beside his bones.</summary>
    static async Task<Transform> GiveCup(Transform bones)
    {
        var thing = (await Load<Template>("props/cup")).Instantiate();
        // Single insists on exactly one renderer in the prop.
        var cup = thing.FindAll<Renderer>().Single().Transform;
        cup.SetParent(bones, keepWorld: false);
        // Here it comes into his hands when the animation before didn't know it.
        cup.LocalPosition = new(0, 1.15f, .27f);
        // Destroyed only after the cup has moved to its new parent; before that, the cup would go
        // with it.
        thing.Destroy();
        return cup;
    }

    /// <summary>A lump of sugar for the next cup: it falls when he has put the first one down.</summary>
    static Action OfferSugar(Transform cup, float firstCup)
    {
        var lump = AddThing("Sugar", Solids.Box(new(.018f)), "FFFFFF").Object.Add<InterpolatePosition>();
        lump.Object.Active = false;
        var hand = new SceneObject("Sugar tongs").Add<ActionQueue>();
        return () =>
        {
            // A new cup drops what was still planned for the last one, so no old delay lets the
            // lump fall too early.
            hand.Clear();
            hand.AddAction(new TimeDelayAction(firstCup));
            hand.AddAction(new GenericAction(() =>
            {
                lump.Object.Active = true;
                // The cup's place is read when the fall begins, not when it is planned, because
                // the animation moves the cup in between.
                lump.InterpolateTo(cup.Position + new Vector3(0, .35f, 0), cup.Position, .5f, Ease.InQuad);
            }));
            hand.AddAction(new WaitForInterpolateAction(lump));
            hand.AddAction(new GenericAction(() => lump.Object.Active = false));
        };
    }

    /// <summary>
    /// The lips listen to the same source whose player is returned, so starting that player moves
    /// the mouth as well.
    /// </summary>
    static async Task<CuePlayer> Speak(SceneObject man, int who)
    {
        var lips = man.Add<BlendShapeLipSyncher>();
        lips.lipSyncData = await Load<BlendShapeLipSyncData>($"{Set}/mouth");
        lips.synchedAudioSource = man.Add<SoundSource>();
        lips.synchedAudioSource.Player.Cue = await LoadLecture(who);
        return lips.synchedAudioSource.Player;
    }

    /// <summary>Fastened to his chest, it goes wherever he goes, and looks him in the face.</summary>
    static void MountCamera(SceneObject man)
    {
        // Both places are set in the world after the objects have their parents. From then on the
        // camera keeps its distance to the chest, and the point it aims at keeps its distance to
        // the head.
        var skeleton = SkeletonDefinition.Usual;
        Transform camera = new SceneObject("camera1", skeleton.GetBone(man, HumanBone.Chest)).Transform,
            aim = new SceneObject("camera1_aim", skeleton.GetBone(man, HumanBone.Head)).Transform;
        (camera.Position, aim.Position) = (man.Transform.ToWorldPoint(new(.45f, 1.45f, 1.3f)), man.Transform.ToWorldPoint(new(0, 1.5f, .05f)));
    }

    /// <summary>From the animation's own way back to where the stage has its camera.</summary>
    static void SwitchCamera(CharaCameraAnimator way)
    {
        var camera = way.targetCamera!;
        var glide = camera.Object.GetOrAdd<InterpolateTransform>();
        // Flipped first, so the branches see the new state. Switching on stores where the camera
        // stands; switching off glides back to that place in 1.2 seconds.
        way.enableAnimation = !way.enableAnimation;
        if (way.enableAnimation) (glide.Target, glide.timeScale) = ((camera.Transform.Position, camera.Transform.Rotation), 1);
        else glide.InterpolateTo(glide.Target, CameraTime, Ease.SlowInOut);
    }

    /// <summary>The camera steps back and he says his line; he has his tea, waves with the cup in his hand, and cheers.</summary>
    void PlayScene(ActionQueue scene, CuePlayer voice, CharaCameraAnimator way)
    {
        scene.Clear();
        // The scene begins with the camera on the animation's way, so that the first switch in the
        // queue leads away from it and the second leads back.
        if (!way.enableAnimation) SwitchCamera(way);
        scene.AddAction(new GenericAction(buttons["rest"]));
        scene.AddAction(new GenericAction(() => SwitchCamera(way)));
        // This is looked up while the queue is being filled, not when its turn comes. The
        // component must exist by then, and the camera button pressed in Build has added it.
        scene.AddAction(new WaitForInterpolateAction(way.targetCamera!.Object.Get<InterpolateTransform>()!, .6f));
        scene.AddAction(new PlaySoundAction(voice, waitUntilComplete: true));
        scene.AddAction(new GenericAction(() => SwitchCamera(way)));
        // Each number is the pause after its action: the wave comes 6 seconds after the tea, the
        // cheer 4 seconds after the wave.
        foreach (var (next, seconds) in new[] { ("tea", 6), ("wave", 4), ("cheer", 0) })
        {
            scene.AddAction(new GenericAction(buttons[next]));
            scene.AddAction(new TimeDelayAction(seconds));
        }
    }

    void ShowDesk(int faceCount)
    {
        // Buttons are 56 high and 62 apart. Three names give a sheet of 206, where the last button
        // ends at 14 + 124 + 56 = 194.
        string Column(IEnumerable<string> names, string place, string kind) => $"<Image at='{place},24 200x{20 + names.Count() * 62}' sprite='sheet'> "
            + string.Concat(
                names.Select((name, i) => $"<Button name='{name}' at='16,{14 + i * 62} 168x56' kind='{kind}' text='{name}' type='22' />"))
            + " </Image>";
        var desk = new Template($"""
            <Box fill="0"> <InterfaceLayer /> {Column(buttons.Keys.SkipLast(faceCount), "24", "yellow")} {Column(buttons.Keys.TakeLast(faceCount), "R224", "white")}
              <Image at="M-300,B84 600x60" sprite="sheet"> <NumberSlider at="28,8 430x44" /> <Text name="Frame" at="480,8 110x44" fontSize="20" /> </Image> </Box>
            """, "tea time").Instantiate();
        ShowTime(desk.Find<Slider>()!, desk.FindAll<Text>().Single(text => text.Object.Name == "Frame"));
        // The action is looked up at the click, by the name that Column gave the button.
        foreach (var button in desk.FindAll<ButtonView>()) button.OnClickObservable.Subscribe(_ => buttons[button.Object.Name]());
    }

    /// <summary>Taking hold of the time stops it; the next animation goes on.</summary>
    void ShowTime(Slider slider, Text frame)
    {
        slider.Changed += share =>
        {
            player.PauseAnimation();
            player.SetNormalizedAnimationTime(share);
        };
        EachFrame(() =>
        {
            // Only times above 1 are wrapped: 2.25 shows as 0.25, while a clip that stands at
            // exactly 1 shows its end and not its beginning.
            var clip = player.ActiveAnimationSource;
            float share = clip.NormalizedTime > 1 ? clip.NormalizedTime % 1 : clip.NormalizedTime;
            // Set silently, or each frame would raise Changed and pause the animation.
            slider.SetSilently(share);
            // Halfway through a clip of 4 seconds at 30 frames a second, this reads 60 / 120.
            frame.Value = $"{share * clip.Length * player.AnimationFrameRate:0} / {clip.Length * player.AnimationFrameRate:0}";
        });
    }

    async Task Press(string[] names)
    {
        foreach (string name in names)
        {
            // An unknown name is passed over, but still takes its second.
            if (buttons.TryGetValue(name, out var press)) press();
            await Frames.Delay(1);
        }
    }
}
