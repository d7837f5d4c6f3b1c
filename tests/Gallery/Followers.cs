/*
 * Hangs props on an instructor and limits his joints, each behind a switch of its own. Build opens
 * the stage, and every Add method makes its things, wires the component that moves them and passes
 * both to Offer with a label. Some components are left to work by themselves, while others are
 * applied through EachFrameOn, whose result serves as the switch. The methods share man and find
 * his joints with Bone. ShowSwitches comes last, when all the switches have been offered.
 */
using Tavit.SceneObjectExtensions;

namespace Gallery;

/// <summary>
/// "--who 33 --motion march_2": things that follow an instructor's bones, and limits that his bones follow. Each has a button and a key;
/// "--on 1,4" begins with some of them. Dragging turns him. His constraints can be saved, and another instructor can take them over.
/// </summary>
public sealed class Followers : SwitchBoard
{
    public override string About => "Things that follow an instructor's bones, and limits that his bones follow, each with a key.";

    const string Yellow = "FFE11F", Coral = "FF5A4A", Mint = "26D9A8", Blue = "3D7BFF", White = "FFFFFF", Ink = "1B1F4B";
    static readonly string[] Sides = ["Left", "Right"];

    SceneObject man = null!;

    public override async Task Build()
    {
        var stage = await OpenStage(Number("--who", 15), $"motions/{Option("--motion") ?? "march_2"}", LiveSceneType.Training);
        man = stage.CurrentCharacterAnimator!.Object;
        var constraints = man.Get<ConstraintController>()!;
        WatchFromAllSides(turn: 25, height: .98f, distance: 4.4f);
        // The order of these calls is the order in which the switches are offered, so a new one in
        // the middle moves those behind it.
        AddMoon();
        AddStaff();
        AddApron();
        AddElbows();
        AddWatches();
        AddChicks();
        AddTie();
        AddHat();
        AddLimits();
        AddHeels();
        AddZoom();
        AddAxes();
        // The file lies in the persistent folder and its name holds no instructor, so a run with
        // another "--who" reads the same one.
        string file = Path.Combine(DataFolder.Persistent, "constraints.xml");
        var notice = Notice.Create();
        ShowSwitches("1,2",
            ("保存", () => notice.Save(file,
                ConstraintControllerSerializer.CreateFromController(constraints).ToText(man), "Any figure can take these constraints over.")),
            ("読込", () => RigDocument.FromText<ConstraintControllerSerializer>(FileUtil.ReadAllText(file), man)?.BuildController(man)));
    }

    Transform Bone(HumanBone bone) => SkeletonDefinition.Usual.GetBone(man, bone)!;

    /// <summary>
    /// For bones and attached objects that are known by name. The callers use the result at once,
    /// so the figure must have an object of that name.
    /// </summary>
    Transform Bone(string name) => man.FindChildByName(name)!;

    /// <summary>It circles his hips, and an arrow above his head looks at it.</summary>
    void AddMoon()
    {
        var moon = AddThing("Moon", Solids.Ball(.08f), Yellow, place: new(.75f, 1.25f, 0));
        var turner = moon.Object.Add<Rotator>();
        (turner.isRotating, turner.pivot, turner.speed) = (true, man.Transform, 70);
        // The arrow is built along its z axis, with the shaft centred and the tip at .12, just
        // past the shaft's end at .1. That is the axis that has to point at the moon.
        var arrow = new SceneObject("Arrow", Bone(HumanBone.Head)).Transform;
        arrow.LocalPosition = new(0, .52f, 0);
        AddThing("Shaft", Solids.Box(new(.025f, .025f, .2f)), White, arrow);
        AddThing("Head", Solids.Ball(.035f), Coral, arrow, new(0, 0, .12f));
        arrow.Object.Add<LookAt>().target = moon;
        Offer("月", [moon, arrow]);
    }

    /// <summary>Both hands carry it: its middle lies between them, and it points from one to the other.</summary>
    void AddStaff()
    {
        Transform left = Bone("LeftHandMiddle1"), right = Bone("RightHandMiddle1");
        var staff = AddThing("Staff", Solids.Ball(.016f, 1.15f), Mint, man.Transform);
        // The staff lies along its y axis: the knobs at .58 either way cap a length of 1.15.
        foreach (float end in (float[])[-.58f, .58f]) AddThing("End", Solids.Ball(.035f), Yellow, staff, new(0, end, 0));
        // This gives only the direction between the hands; the point constraint below gives the
        // place.
        var match = staff.Object.Add<MatchVectorToObjects>();
        (match.object1, match.object2) = (right, left);
        var constraints = man.Get<ConstraintController>()!;
        // Added behind the constraints that the figure already has, which a plain assignment would
        // drop. A missing list counts as empty. This is the same controller that Build saves from.
        constraints.pointConstraints = [.. constraints.pointConstraints ?? [], new() { constrainedObject = staff, targets = [left, right] }];
        // The list has been replaced, so the controller must set itself up again.
        constraints.InitializeConstraints(forceReinitialize: true);
        Offer("棒", [staff]);
    }

    /// <summary>The higher leg lifts it.</summary>
    void AddApron()
    {
        var apron = new SceneObject("Apron", Bone(HumanBone.Hips)).Transform;
        apron.LocalPosition = new(0, 0, .125f);
        AddThing("Belt", Solids.Box(new(.33f, .05f, .03f)), Ink, apron);
        // Centred at .17 with a depth of .34, the cloth begins at the apron's origin. It therefore
        // swings from the belt and not about its own middle.
        AddThing("Cloth", Solids.Box(new(.31f, .012f, .34f)), Coral, apron, new(0, 0, .17f));
        AddThing("Hem", Solids.Box(new(.31f, .014f, .03f)), Yellow, apron, new(0, 0, .34f));
        var high = apron.Object.Add<HighLeg>();
        high.hipPivot = Bone(HumanBone.Hips);
        // Each pair runs from the hip joint to the knee, so it is the thighs that are compared.
        high.legs = [.. Sides.Select(side => new HighLeg.TransformPair { start = Bone(side + "UpLeg"), end = Bone(side + "Leg") })];
        Offer("前掛け", [apron]);
    }

    /// <summary>Horns that stand out of his elbows.</summary>
    void AddElbows()
    {
        var horns = new List<Transform>();
        foreach (string side in Sides)
        {
            horns.Add(new SceneObject(side + "Horn", Bone(side + "ForeArm")).Transform);
            // Four balls that shrink from .03 to .012 and stand ever further back, from -.045 to
            // -.129, make a pointed horn.
            for (int i = 0; i < 4; i++) AddThing("Ring", Solids.Ball(.03f - .006f * i), Yellow, horns[^1], new(0, 0, -.045f - .028f * i));
        }
        // The constraints find their horns by name, so the horns have to exist by now.
        ElbowConstraint[] elbows = [.. Sides.Select(side =>
            ElbowConstraint.CreateFromBoneNames(man, side + "Arm", side + "ForeArm", side + "Hand", side + "Horn", shouldFlipAxes: false))];
        Offer("ひじ", horns, EachFrameOn(man, () => Array.ForEach(elbows, elbow => elbow.Apply())));
    }

    /// <summary>Watches turn half as far as his hands; rings keep to the line of the upper arm.</summary>
    void AddWatches()
    {
        var things = new List<Transform>();
        var twists = new List<WristTwistController>();
        var rings = man.Add<UpperArmTwistBones>();
        foreach (string side in Sides)
        {
            Transform arm = Bone(side + "Arm"), forearm = Bone(side + "ForeArm"), hand = Bone(side + "Hand");
            // Its x axis lies along the arm and points to his right, as the hand's does.
            var watch = new SceneObject("Watch", forearm).Transform;
            // 82 hundredths of the way from elbow to wrist.
            watch.LocalPosition = hand.LocalPosition * .82f;
            // The hands lie on opposite sides of x, and the sign turns both directions towards
            // positive x: a hand at -.25 gives +.25 and so no half turn. The hand's x must not be
            // 0, as its sign would leave no direction.
            watch.LocalRotation = Turn.Between(Vector3.UnitX, hand.LocalPosition * MathF.Sign(hand.LocalPosition.X));
            AddThing("Band", Solids.Box(new(.03f, .072f, .072f)), Mint, watch);
            AddThing("Face", Solids.Ball(.026f), Yellow, watch, new(0, 0, .038f));
            twists.Add(watch.Object.Add<WristTwistController>());
            (twists[^1].handBone, twists[^1].weight) = (hand, .5f);
            // Two rings for each arm, at 45 and 60 hundredths of the way from shoulder to elbow.
            // Being children of the arm, they follow it, and the component has only their twist to
            // settle.
            Transform[] pair = [.. new[] { .45f, .6f }.Select(share =>
                AddThing("Ring", Solids.Box(new(.11f, .11f, .018f)), Blue, arm, forearm.LocalPosition * share))];
            var bones = side == "Left" ? rings.leftArmTwistBones : rings.rightArmTwistBones;
            (bones.upperArmBone, bones.forearmBone, bones.twistBones, bones.upAxis) = (arm, forearm, pair, UpperArmTwistBones.Axis.Z);
            things.AddRange([watch, .. pair]);
        }
        // The wrist controllers are updated by this switch, once a frame.
        Offer("時計", things, EachFrameOn(man, () => twists.ForEach(twist => twist.UpdateConstraint())));
    }

    /// <summary>A chick hovers beside his shoulder and turns its head like him. The little one on it looks halfway to where he goes.</summary>
    void AddChicks()
    {
        // It stands free in the scene and takes only its position from the shoulder. As a child of
        // the bone it would turn along, and the chicks would swing about.
        var place = new SceneObject("Place of the chicks").Transform;
        place.Object.Add<AlignPositionToObject>().target = Bone(HumanBone.LeftShoulder);
        NewChick("Chick", 1, new(.42f, .28f, 0)).Object.Add<ConstrainRotation>().target = Bone(HumanBone.Head);
        var halfway = NewChick("Little chick", .5f, new(.42f, .43f, 0)).Object.Add<RotationConstraint>();
        // Two sources with nothing said about their weights: his head, and his root for the way he
        // goes.
        halfway.sources = [new() { transform = Bone(HumanBone.Head) }, new() { transform = man.Transform }];
        // It is found as it was, however it was left.
        var records = place.Object.Add<EngineConstraintRecords>();
        // Taken after the sources are set, since the record is what BuildConstraints restores each
        // time the switch goes on.
        records.rotationConstraints = [RotationConstraintInfo.FromConstraint(halfway)];
        Offer("ひよこ", [place], isOn =>
        {
            if (isOn) records.BuildConstraints();
        });

        Transform NewChick(string name, float size, Vector3 at)
        {
            var head = AddThing(name, Solids.Ball(.1f), Yellow, place, at);
            // The scale reaches the eyes and the beak as well, because they are children of the
            // head.
            head.LocalScale = new(size);
            foreach (float side in (float[])[-.035f, .035f]) AddThing("Eye", Solids.Ball(.014f, .045f), Ink, head, new(side, .02f, .09f));
            AddThing("Beak", Solids.Ball(.022f), Coral, head, new(0, -.015f, .1f));
            return head;
        }
    }

    /// <summary>It hangs between chest and head.</summary>
    void AddTie()
    {
        var tie = new SceneObject("Tie", Bone(HumanBone.Neck)).Transform;
        (tie.LocalPosition, tie.LocalAngles) = (new(0, -.03f, .108f), new(-14, 0, 0));
        AddThing("Knot", Solids.Box(new(.045f, .035f, .03f)), Coral, tie);
        // The ribbon reaches from -.01 down to -.25, so the tie turns about its knot.
        AddThing("Ribbon", Solids.Box(new(.055f, .24f, .02f)), Coral, tie, new(0, -.13f, .012f));
        var blend = tie.Object.Add<RotationBlendController>();
        (blend.target1, blend.target2, blend.weight) = (Bone(HumanBone.UpperChest), Bone(HumanBone.Head), .4f);
        Offer("タイ", [tie], EachFrameOn(man, blend.UpdateConstraint));
    }

    /// <summary>Each instructor who comes to stand below the hook gets one.</summary>
    void AddHat()
    {
        // The hook sits on the figure's parent, not on the figure, and looks for the children that
        // appear there.
        var hook = man.Transform.Parent!.Object.Add<InstantiateChild>();
        hook.sourceObject = new("<Object name='Hat'> <PartyHat /> </Object>", "hat");
        (hook.parentName, hook.offset) = ("Head", new(0, .235f, -.02f));
        // No things are handed over, because the hats are made by the hook and needn't exist yet.
        // The switch looks for them itself.
        Offer("帽子", [], isOn =>
        {
            hook.Enabled = isOn;
            // Inactive hats have to be included, or one that was switched off could never be found
            // again.
            foreach (var hat in man.FindAll<PartyHat>(inactive: true)) hat.Object.Active = isOn;
        });
    }

    sealed class PartyHat : Component
    {
        /// <summary>
        /// The template holds nothing but this component, so the hat's parts are made here. The
        /// rings shrink from .075 to .02 and rise by .032 each, up to .16, with the tip at .2.
        /// </summary>
        protected override void OnCreated()
        {
            for (int i = 0; i < 6; i++) AddThing("Ring", Solids.Ball(.075f - .011f * i), i % 2 == 0 ? Blue : White, Transform, new(0, .032f * i, 0));
            AddThing("Tip", Solids.Ball(.024f), Yellow, Transform, new(0, .2f, 0));
        }
    }

    /// <summary>His knees hardly bend any more.</summary>
    void AddLimits()
    {
        var limits = man.Add<TransformLimitController>();
        // Only the upper end of x is limited, to 15; the zeros for y and z stand in rotMax without
        // being enabled.
        limits.limits = [.. Sides.Select(side => new TransformLimitController.TransformLimits
        {
            target = Bone(side + "Leg"), enableRotXMax = true, rotMax = new(15, 0, 0),
        })];
        Offer("硬い膝", [], EachFrameOn(man, limits.Apply));
    }

    /// <summary>
    /// Raises him by the thickness of the soles put under his feet: both are .1, and should change
    /// together.
    /// </summary>
    void AddHeels()
    {
        var lifter = man.Add<HeelLifter>();
        (lifter.HipBone, lifter.Offset) = (Bone(HumanBone.Hips), .1f);
        var soles = Sides.Select(side => AddThing("Sole", Solids.Box(new(.1f, .1f, .25f)), Coral, Bone(side + "Foot"), new(0, -.14f, .05f)));
        Offer("厚底", soles, isOn => lifter.IsActivated = isOn);
    }

    /// <summary>How his joints are turned.</summary>
    void AddAxes()
    {
        // The comparison goes by the enum's order and leaves out whatever comes after the right
        // hand. The joints are looked up once, not in every frame.
        Transform[] joints = [.. Enum.GetValues<HumanBone>().Where(bone => bone <= HumanBone.RightHand).Select(Bone)];
        Offer("軸", [], EachFrameOn(man, () =>
        {
            foreach (var joint in joints) GizmoUtil.DrawTransform(joint, .13f, .25f);
            GizmoUtil.DrawCircle(Bone(HumanBone.Head).Position + new Vector3(0, .08f, 0), .19f);
        }));
    }

    /// <summary>A weight swings from side to side: its way is the camera's angle.</summary>
    void AddZoom()
    {
        var weight = new SceneObject("Weight", LiveApplication.Instance.MainCamera.Transform);
        var zoom = weight.Add<SetPositionToCameraFOV>();
        // x runs between -.38 and -.22, and a full swing takes about 3.1 seconds. The weight goes
        // on swinging while the switch is off; only its effect on the camera is turned off.
        EachFrame(() => weight.Transform.LocalPosition = new(-.3f - .08f * MathF.Sin((float)Time.Now * 2), 0, 0));
        Offer("ズーム", [], isOn => zoom.Enabled = isOn);
    }
}
