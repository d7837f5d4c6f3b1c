using Tavit.Legacy;

namespace Tests.Rig;

public sealed class AnimationSetTests : WorldTest
{
    readonly SceneObject man;
    readonly Transform leg, arm;
    readonly SkinnedRenderer mouth, lids;
    readonly Renderer cup;
    readonly Camera camera;

    public AnimationSetTests()
    {
        man = new("man");
        (leg, arm) = (new SceneObject("leg", man.Transform).Transform, new SceneObject("arm", man.Transform).Transform);
        (mouth, lids) = (FacePart.Make("mouth", man.Transform, "smile", "blink"), FacePart.Make("lids", man.Transform, "blink"));
        cup = new SceneObject("cup", man.Transform).Add<MeshRenderer>();
        camera = new SceneObject("camera").Add<Camera>();
        man.Add<Animator>();
    }

    CharaAnimationPlayer Player()
    {
        man.Add<ActiveRenderers>();
        man.Add<MultiBlendShapeAnimator>();
        man.Add<OnOffPartsController>();
        var way = man.Add<CharaCameraAnimator>();
        (way.targetCamera, way.enableAnimation) = (camera, true);
        return man.Add<CharaAnimationPlayer>();
    }

    /// <summary>Moves a bone from 0 to its length in metres, second by second.</summary>
    static AnimationClip Clip(string name, string bone, float length = 2) =>
        new() { Name = name, Length = length, Poses = [new(bone, 1 / length) { Positions = [default, new(length, 0, 0)] }] };

    static T Text<T>(string text) where T : AnimationBase, new()
    {
        var animation = new T();
        Assert.True(animation.LoadFromString(text));
        return animation;
    }

    static MorphAnimation Face(string mesh, string shape, float weight) =>
        Text<MorphAnimation>(
            $$"""name x duration 60 frameRate 30 objs 2 { tail { morphTargets 1 { wag { weightAnimation 1 { 0 1 } } } } {{mesh}} { morphTargets 1 { {{shape}} { weightAnimation 1 { 0 {{weight}} } } } }""");

    static CharaAnimationSet Set(string name, params CharaAnimationAsset[] animations) => new() { Name = name, animations = animations };

    [Fact]
    public void Face_parts_and_camera_keep_step_with_the_body_and_what_is_queued_begins_before_its_end()
    {
        var player = Player();
        player.AddAnimationSet(Set("day",
            new()
            {
                skinAnimation = Clip("drink", "leg"), blendShapeAnimation = Face("mouth", "smile", 1),
                onOffPartsAnimation = Text<OnOffPartsAnimation>("PXN_VisibleAnim 1 60 30 cup 2 0 0 30 1"),
                cameraAnimation = Text<CharaCameraAnimation>("PXN_CameraAnim 1 60 30 2 0 0 0 0 60 0 0 6 1 0 0 0 1 0 1 0 1 0 20"),
            },
            new() { skinAnimation = Clip("stand", "leg"), blendShapeAnimation = Face("mouth", "smile", 1) }));
        player.PlayAnimation(0, "drink", CurveWrap.Once, crossFade: false);
        player.QueueAnimation(0, "stand");
        player.animationSpeed = .5f;
        Run(1.9f);
        Assert.Equal((.95f, false), (leg.LocalPosition.X, cup.Enabled), (a, b) => MathF.Abs(a.Item1 - b.Item1) < .02f && a.Item2 == b.Item2);
        Assert.Equal(leg.LocalPosition.X * 3, camera.Transform.Position.Z, 1e-3f);
        Run(.2f);
        Assert.True(cup.Enabled);
        while (player.ActiveAnimationSource.Name == "drink")
        {
            Assert.InRange(player.ActiveAnimationSource.Time, 0, 1.72f);
            Loop.Step();
        }
        Assert.InRange(leg.LocalPosition.X, 1.68f, 1.72f);
        // Both smile, so he goes on smiling while one fades into the other.
        for (int i = 0; i < 30; i++)
        {
            Assert.Equal(1, mouth.GetShape(0), 1e-3f);
            Loop.Step();
        }
        // At the end everything stays.
        player.PlayAnimation(0, "drink", CurveWrap.Once);
        Run(5);
        Assert.Equal((2, 6, true), (leg.LocalPosition.X, camera.Transform.Position.Z, cup.Enabled));
    }

    [Fact]
    public void A_second_layer_lies_over_the_first_until_it_ends()
    {
        var player = Player();
        player.AddAnimationSet(Set("day", new CharaAnimationAsset { skinAnimation = Clip("walk", "leg") }));
        var wave = Set("greetings", new CharaAnimationAsset { skinAnimation = Clip("wave", "arm", 1), blendShapeAnimation = Face("lids", "blink", .5f) });
        Assert.True(player.AddAnimationSet(wave));
        Assert.False(player.AddAnimationSet(wave));
        player.PlayAnimation(0, "walk", CurveWrap.Loop, crossFade: false);
        player.PlayAnimation(1, "wave");
        Run(.6f);
        Assert.Equal((.6f, .6f), (leg.LocalPosition.X, arm.LocalPosition.X), (a, b) => Vector2.Distance(new(a.Item1, a.Item2), new(b.Item1, b.Item2)) < .03f);
        // No other animation knows the mesh's shape of this name.
        Assert.Equal((.5f, 0), (lids.GetShape(0), mouth.GetShape(1)));
        Run(.6f);
        Assert.Equal((0, 0), (arm.LocalPosition.X, lids.GetShape(0)));

        player.PlayAnimation(1, "wave", CurveWrap.Loop);
        Run(.5f);
        player.RemoveAnimationSet("greetings");
        Run(.5f);
        Assert.Equal((0, "walk"), (arm.LocalPosition.X, player.ActiveAnimationSource.Name));
        Assert.Equal(["walk"], player.GetAnimationNames());
    }

    [Fact]
    public void What_waits_returns_or_begins_anew_on_an_upper_layer_keeps_to_its_clock()
    {
        var player = Player();
        player.AddAnimationSet(Set("day", [.. new[] { Clip("walk", "leg"), Clip("wave", "arm", 1), Clip("nod", "arm", .25f) }
            .Select(clip => new CharaAnimationAsset { skinAnimation = clip })]));
        player.PlayAnimation(0, "walk", CurveWrap.Loop, crossFade: false);
        player.PlayAnimation(1, "wave", CurveWrap.Once, crossFade: false);
        player.QueueAnimation(1, "nod", crossFade: false);
        Run(.68f);
        Assert.Equal(.68f, arm.LocalPosition.X, .03f);
        Run(.2f);
        // Short as it is, the nod is seen.
        Assert.InRange(arm.LocalPosition.X, .12f, .25f);

        player.PlayAnimation(1, "wave", CurveWrap.Loop, crossFade: false);
        Run(.5f);
        player.PlayAnimationAndReturnToPrevious(1, "nod", CurveWrap.Loop, crossFade: false);
        Run(.6f);
        float waved = arm.LocalPosition.X, walked = leg.LocalPosition.X;
        player.PlayAnimation(1, "wave", CurveWrap.Loop, crossFade: false, restartIfPlaying: true);
        Run(.1f);
        Assert.True(waved > .25f && arm.LocalPosition.X < .15f, $"{waved} {arm.LocalPosition.X}");
        Assert.Equal((walked + .1f) % 2, leg.LocalPosition.X, .03f);
    }

    [Fact]
    public void An_upper_layer_follows_the_time_of_a_lower_one_only_as_long_as_it_is_asked_to()
    {
        var player = Player();
        player.AddAnimationSet(Set("day", [.. new[] { Clip("walk", "leg"), Clip("swing", "arm"), Clip("wave", "arm") }
            .Select(clip => new CharaAnimationAsset { skinAnimation = clip })]));
        player.PlayAnimation(0, "walk", CurveWrap.Loop, crossFade: false);
        Run(.5f);
        player.PlayAnimation(1, "swing", CurveWrap.Loop, crossFade: false, syncToLayer: 0);
        Run(.2f);
        Assert.Equal((.7f, .7f), (leg.LocalPosition.X, arm.LocalPosition.X), (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < .02f);
        player.PlayAnimation(1, "wave", crossFade: false);
        Run(.2f);
        Assert.Equal(.2f, arm.LocalPosition.X, .02f);
    }

    [Fact]
    public void After_its_end_an_animation_shows_the_pose_of_any_time()
    {
        var player = Player();
        player.AddAnimationSet(Set("day", new CharaAnimationAsset { skinAnimation = Clip("walk", "leg") }));
        player.PlayAnimation(0, "walk", crossFade: false);
        Run(2.5f);
        foreach (float time in new[] { .5f, 1.5f })
        {
            player.SetAnimationTime(time);
            Run(.2f);
            Assert.Equal(time, leg.LocalPosition.X, 1e-3f);
        }
    }

    [Fact]
    public void What_waits_behind_a_clip_that_loops_by_itself_begins_at_once()
    {
        var player = Player();
        var rest = Clip("rest", "leg", 1);
        rest.Loop = true;
        player.AddAnimationSet(Set("day", new() { skinAnimation = rest }, new() { skinAnimation = Clip("wave", "arm", 1) }));
        player.PlayAnimation(0, "rest");
        player.QueueAnimation(0, "wave", crossFade: false);
        Run(.5f);
        Assert.Equal(.5f, arm.LocalPosition.X, .05f);
    }

    [Fact]
    public void A_speed_of_nothing_holds_an_animation_until_there_is_another_and_a_pause_until_it_is_played()
    {
        var player = Player();
        player.AddAnimationSet(Set("day", new CharaAnimationAsset { skinAnimation = Clip("walk", "leg", 9) }));
        player.PlayAnimation(0, "walk", crossFade: false);
        foreach (var (speed, isPaused, way) in new[] { (1f, false, .5f), (0, false, 0), (1, false, .5f), (1, true, 0), (2, false, 0) })
        {
            player.animationSpeed = speed;
            if (isPaused) player.PauseAnimation();
            Loop.Step();
            float before = leg.LocalPosition.X;
            Run(.5f);
            Assert.Equal((speed, way), (speed, MathF.Round(leg.LocalPosition.X - before, 2)));
        }
        player.PlayAnimation(0, "walk");
        float start = leg.LocalPosition.X;
        Run(.5f);
        Assert.Equal(1, leg.LocalPosition.X - start, .05f);
    }

    [Fact]
    public void Layers_of_a_face_lie_over_each_other_by_their_weight()
    {
        var face = man.Add<MultiBlendShapeAnimator>();
        face.PlayAnimation(0, Face("Rig:Mouth", "Rig:Smile", .2f), 0);
        face.PlayAnimation(1, Face("mouth", "smile", 1), 0);
        face.GetLayer(1)!.weight = .5f;
        mouth.SetShape(1, 1);
        Loop.Step();
        Assert.Equal((.6f, 0), (mouth.GetShape(0), mouth.GetShape(1)));
        face.GetLayer(1)!.objectWeights[0] = 0;
        Loop.Step();
        Assert.Equal(.2f, mouth.GetShape(0));
    }

    [Fact]
    public void A_face_that_all_animations_share_stays_however_fast_they_follow_each_other()
    {
        var face = man.Add<MultiBlendShapeAnimator>();
        for (int i = 0; i < 4; i++)
        {
            face.PlayAnimation(0, Face("mouth", "smile", 1), i == 0 ? 0 : .3f);
            for (int frame = 0; frame < 6; frame++)
            {
                Loop.Step();
                Assert.Equal(1, mouth.GetShape(0), 1e-3f);
            }
        }
    }

    [Fact]
    public void Layers_may_lie_over_what_others_did_to_the_face_and_single_animations_over_them()
    {
        var face = man.Add<MultiBlendShapeAnimator>();
        face.updateAutomatically = false;
        face.PlayAnimation(0, Face("lids", "blink", 1), 0);
        var smile = new MorphAnimationInstance();
        face.instances.Add(smile);
        smile.SetAnimation(Face("mouth", "smile", 1), 2, looping: false);
        Update();
        Assert.Equal(.6f, mouth.GetShape(0), .01f);
        Assert.Equal((.4f, 1), (mouth.GetShape(1), lids.GetShape(0)));
        smile.FadeOut(0);
        Update();
        Assert.Equal(.2f, mouth.GetShape(0));

        void Update()
        {
            Loop.Step();
            mouth.SetShape(0, .2f);
            mouth.SetShape(1, .4f);
            face.SetWorkingWeightsFromRenderers();
            face.PerformUpdate();
        }
    }

    [Fact]
    public void A_paused_layer_keeps_its_face_and_others_may_be_told_another_time()
    {
        var face = man.Add<MultiBlendShapeAnimator>();
        face.PlayAnimation(0, Face("mouth", "smile", 1), 0);
        Run(.5f);
        face.SetAnimationPaused(true);
        float then = face.GetLayer(0)!.GetAnimationTime();
        Run(.3f);
        Assert.Equal((true, then), (face.IsAnimationPaused(0), face.GetLayer(0)!.GetAnimationTime()));
        face.OverrideAnimationTime(0, 9);
        Assert.Equal(9, face.GetLayer(0)!.GetAnimationTime());
        face.StopOverridingAnimationTime(0);
        face.SetAnimationPaused(0, pause: false);
        Run(.3f);
        Assert.True(face.GetLayer(0)!.GetAnimationTime() > then);
        face.enableAnimation = false;
        face.BlendShapes.ResetAllTargets();
        Assert.Equal((0, "smile"), (mouth.GetShape(0), face.BlendShapes.GetTargetName(0, face.BlendShapes.GetTargetIndex(0, "smile"))));
    }

    [Fact]
    public void Shapes_that_came_along_as_meshes_are_hidden()
    {
        var target = FacePart.Make("Rig:Smile", man.Transform);
        new BlendShapeSet(man).HideTargetRenderers(man);
        Assert.Equal((false, true, true, true), (target.Enabled, mouth.Enabled, lids.Enabled, cup.Enabled));
    }

    sealed class Faces : SubAnimControllerBase<MorphAnimation>
    {
        public string Shown => CurrentAnimation?.Name ?? "";

        protected override void OnLateUpdate() => AdvanceAnimationQueue();
    }

    [Fact]
    public void Small_animations_follow_each_other_and_a_loop_goes_on_until_it_loses_its_mode()
    {
        var faces = man.Add<Faces>();
        faces.animationAssets = [Face("mouth", "smile", 1), Face("lids", "blink", 1)];
        (faces.animationAssets[0].Name, faces.animationAssets[1].Name) = ("smile", "blink");
        Assert.False(faces.Play("cry"));
        Assert.True(faces.Play("smile", CurveWrap.Loop) && faces.PlayQueued("blink"));
        Run(3);
        Assert.Equal("smile", faces.Shown);
        faces.SetCurrentAnimationWrapMode(default);
        Run(1);
        Assert.Equal("blink", faces.Shown);
        Assert.Equal(.5f, faces.NormalizedTime, .02f);
        Run(1.1f);
        Assert.False(faces.IsPlaying);
    }

    [Fact]
    public void A_preset_keeps_the_face_still_and_one_that_names_nothing_real_is_left_out()
    {
        var face = man.Add<MultiBlendShapeAnimator>();
        var presets = man.Add<FacialPresetController>();
        presets.LoadFromSetupText("; faces\n[preset]\ndream\tblink\tsmile,40\tC?P*\nwrong\tblink\ttail\n[other]\nno\tblink\n");
        Assert.Equal(["dream"], presets.GetPresetNames());
        cup.Enabled = false;
        face.PlayAnimation(0, Face("mouth", "smile", 1), 0);
        Loop.Step();
        Assert.True(presets.ApplyPreset("dream"));
        Loop.Step();
        Assert.Equal((.4f, 1, 1, true), (mouth.GetShape(0), mouth.GetShape(1), lids.GetShape(0), cup.Enabled));
    }

    [Fact]
    public void A_scene_brings_its_presets_along()
    {
        var texts = new GameAssetMap();
        texts.SetRecords([new() { key = "man/faces", asset = "[preset]\ndream\tblink\n" }]);
        GameAssets.AddAssetMap(texts);
        man.Add<MultiBlendShapeAnimator>();
        var presets = man.Add<FacialPresetController>();
        presets.facialPresetSetup = "man/faces";
        Loop.Step();
        GameAssets.RemoveAssetMap(texts);
        Assert.True(presets.ApplyPreset("dream"));
        Assert.Equal(1, lids.GetShape(0));
    }

    [Fact]
    public void A_camera_may_follow_what_the_body_clip_moves()
    {
        var way = man.Add<CharaCameraAnimator>();
        (way.targetCamera, way.enableAnimation, way.useChildCamera, way.childCameraName, way.childCameraTargetName) = (camera, true, true, "Rig:Arm", "leg");
        (arm.LocalPosition, leg.LocalPosition) = (new(0, 2, 0), new(0, 2, -3));
        way.PlaySynchedAnimation(Text<CharaCameraAnimation>("PXN_CameraAnim 1 60 30 0 0 1 0 20"), null);
        Loop.Step();
        Assert.Equal((new(0, 2, 0), 20), (camera.Transform.Position, camera.FieldOfView));
        Assert.True(Vector3.Distance(-Vector3.UnitZ, camera.Transform.Forward) < 1e-5f);
        leg.Object.DestroyNow();
        Loop.Step();
        Assert.Equal(default, camera.Transform.Position);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Parts_without_a_body_loop_or_end_and_can_be_shown_again(bool looping)
    {
        // He was put together while nobody saw him.
        man.Active = false;
        man.Add<ActiveRenderers>();
        var parts = man.Add<OnOffPartsController>();
        man.Active = true;
        var drink = Text<OnOffPartsAnimation>("PXN_VisibleAnim 1 60 30 cup 2 0 0 30 1");
        parts.PlaySynchedAnimation(0, drink, null, looping);
        Run(2.5f);
        Assert.Equal(!looping, cup.Enabled);
        parts.PlaySynchedAnimation(0, drink, null, looping);
        Loop.Step();
        Assert.False(cup.Enabled);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Other_players_have_one_clip_at_a_time(bool hasStates)
    {
        var animator = man.Get<Animator>()!;
        ISkinAnimator player = hasStates ? new StateMachineSkinAnimator(animator) : new ClipGraphSkinAnimator(animator);
        AnimationClip walk = Clip("walk", "leg"), wave = Clip("wave", "arm");
        player.AddAnimationSet(new()
        {
            animations = [new() { skinAnimation = walk }, new() { skinAnimation = wave }], animatorController = [new("walk", walk), new("wave", wave)],
        });
        Assert.True(player.Play(0, "walk", default, 1));
        Run(.5f);
        Assert.True(player.Play(0, "wave", default, 1));
        Run(.5f);
        Assert.Equal((0, .5f), (leg.LocalPosition.X, arm.LocalPosition.X), (a, b) => a.Item1 == b.Item1 && MathF.Abs(a.Item2 - b.Item2) < .02f);
        Assert.True(player.Play(0, "walk", default, 1));
        Run(.5f);
        // A clip of its own goes on where it was left, a state begins anew.
        Assert.Equal(hasStates ? .5f : 1, leg.LocalPosition.X, .03f);
        Assert.False(player.Play(0, "run", default, 0));
    }

    [Theory]
    [InlineData("layers", "end")]
    [InlineData("layers", "stop")]
    [InlineData("layers", "timeline")]
    [InlineData("states", "end")]
    [InlineData("states", "stop")]
    [InlineData("states", "timeline")]
    [InlineData("clips", "end")]
    [InlineData("clips", "stop")]
    [InlineData("clips", "timeline")]
    public void What_has_ended_was_stopped_or_gave_way_can_be_played_again(string kind, string how)
    {
        var animator = man.Get<Animator>()!;
        ISkinAnimator player = kind switch
        {
            "layers" => new LegacySkinAnimator(animator, 1), "states" => new StateMachineSkinAnimator(animator), _ => new ClipGraphSkinAnimator(animator),
        };
        var wave = Clip("wave", "arm", 1);
        player.AddAnimationSet(new() { animations = [new() { skinAnimation = wave }], animatorController = [new("wave", wave)] });
        Assert.True(player.Play(0, "wave", default, 0));
        Run(how == "end" ? 2 : .3f);
        if (how == "stop") player.Stop(0);
        if (how == "timeline") animator.Take(this);
        Run(.2f);
        Assert.True(player.Play(0, "wave", default, 0));
        Run(.1f);
        float before = arm.LocalPosition.X;
        Run(.3f);
        Assert.Equal(.3f, arm.LocalPosition.X - before, .02f);
    }

    [Fact]
    public void An_animator_with_states_plays_them_for_any_layer()
    {
        var wave = Clip("wave", "arm", 1);
        man.Get<Animator>()!.AddState("wave", wave);
        var player = Player();
        player.AddAnimationSet(new() { Name = "day", animations = [new() { skinAnimation = wave }], animatorController = [new("wave", wave)] });
        player.PlayAnimation(1, "wave");
        Run(.5f);
        Assert.Equal(.5f, arm.LocalPosition.X, .03f);
    }

    [Fact]
    public void A_face_that_goes_while_it_still_comes_is_never_seen_more_than_before()
    {
        var smile = new MorphAnimationInstance();
        smile.SetAnimation(Face("mouth", "smile", 1), 60, looping: false);
        for (int i = 0; i < 12; i++) smile.Update(1 / 60f);
        Assert.Equal(.2f, smile.Weight, 1e-3f);
        smile.FadeOut(.5f);
        for (int i = 0; i < 15; i++) smile.Update(1 / 60f);
        Assert.Equal(.1f, smile.Weight, 1e-3f);
    }
}
