using DALU2.Live.Character;

namespace Gallery;

/// <summary>
/// What a show can do to hair, in one round of twelve seconds: a storm blows, the pony-tail is held and let go, he is put elsewhere at once, and a long
/// step brings everything to rest. His head follows a ball; a shy chick looks the other way.
/// </summary>
public sealed class Storm : StageExhibit
{
    const double Length = 12;

    public override string About => "A storm that a timeline leads blows at an instructor, whose head follows a ball.";

    public override async Task Build()
    {
        const int who = 51;
        await OpenStage(who, $"motions/idle_{who}_1", LiveSceneType.Training);
        var place = (await Gather((who, $"idle_{who}_1")))[0];
        var man = LiveCharacterManager.Instance.GetCharacterView(0)!;
        var ball = AddThing("Sun", Solids.Ball(.05f), "FFE11F");

        man.CharacterRoot.Object.Add<IKHeadLook>().clampWeight = .4f;
        man.CharacterRoot.Object.Get<LookAtController>()!.targettingWeight = .8f;
        AddChick(ball);
        var draught = new SceneObject("Draught").Add<ForceVolume>();
        (draught.Transform.LocalRotation, draught.strength) = (Turn.FromAngles(-90, 0, 0), 30);

        var round = Lead(man.CharacterRoot.Object.Get<SpringManager>()!);
        EachFrame(() =>
        {
            double time = round.Time;
            ball.Position = new Vector3(MathF.Sin((float)time * MathF.Tau / 6) * .9f, 1.55f, .8f);
            man.SetLookAtTarget(ball, 1, Vector2.One);
            // Hair stands on end while air comes out of the floor.
            draught.Enabled = time is > 10 and < 11.5;
            place.Position = new(time is > 6.5 and < 8 ? .7f : 0, 0, 0);
            man.EyeLook!.SetMirrorHighlights(time > 6);
        });
        AfterShow(() =>
        {
            LiveApplication.Instance.MainCamera.FieldOfView = 38;
            LiveApplication.Instance.MainCamera.Transform.SetPlace(new(-1.6f, 1.4f, 3), Turn.Look(new(1.6f, -.35f, -3)));
        });
    }

    static Director Lead(SpringManager springs)
    {
        var wind = new SceneObject("Storm").Add<WindVolume>();
        wind.Transform.LocalRotation = Turn.FromAngles(0, 60, 0);
        var timeline = new TimelineAsset();
        var director = wind.Object.Add<Director>();
        Add<WindVolumeControlTrack>(
            wind, (0, 4, new WindVolumeControlAsset { minStrength = 10, maxStrength = 90 }),
            (4, 1, new WindVolumeControlAsset { weight = 0 }));
        Add<SetSpringBonesDisabledTrack>(springs, (5, .1, new SetSpringBonesDisabledAsset { otherBoneNames = ["tail1", "tail2", "tail3"] }));
        Add<SetSpringBonesEnabledTrack>(springs, (6, .1, new SetSpringBonesEnabledAsset { enableBones = true, applyToAllBones = true }));
        Add<SpringRemoveRootPositionControlTrack>(springs, (6.4, .2, new SpringRemoveRootPositionControlAsset()));
        Add<ResetSpringBonesToAnimationTrack>(springs, (7.9, .2, new ResetSpringBonesToAnimationAsset()));
        Add<OverrideSpringManagerTimestepTrack>(springs, (9, .2, new OverrideSpringManagerTimestepAsset { timestep = .05f }));
        (director.Asset, director.FixedDuration, director.Wrap) = (timeline, Length, DirectorWrap.Loop);
        director.Play();
        return director;

        void Add<T>(object target, params (double Start, double Seconds, ClipAsset Clip)[] clips) where T : Track, new()
        {
            var track = timeline.Add<T>(typeof(T).Name);
            foreach (var (start, seconds, clip) in clips) track.AddClip(clip, start, seconds);
            director.Bind(track, target);
        }
    }

    /// <summary>It stands on the floor beside him.</summary>
    static void AddChick(Transform ball)
    {
        var chick = AddThing("Chick", Solids.Ball(.13f), "FFE11F", place: new(-.6f, .13f, .2f));
        // The angle is counted from its right side, and grows the other way round: its neck stands on its head.
        var neck = new SceneObject("Neck", chick).Transform;
        (neck.LocalPosition, neck.LocalRotation) = (new(0, .17f, 0), Turn.FromAngles(0, 0, 180));
        var head = AddThing("Chick's head", Solids.Ball(.09f), "FFE11F", neck, default);
        var face = new SceneObject("Face", head).Transform;
        face.Rotation = Turn.FromAngles(0, 90, 0);
        AddThing("Beak", Solids.Ball(.025f), "FF8A2A", face, new(0, 0, .1f));
        foreach (int side in (int[])[-1, 1]) AddThing("Eye", Solids.Ball(.013f), "1B1F4B", face, new(side * .045f, .03f, .075f));
        var look = chick.Object.Add<HeadLookController>();
        (look.lookBones, look.lookTarget) = ([new() { transform = head, rotationLimit = 180, weight = 1 }], ball);
    }
}
