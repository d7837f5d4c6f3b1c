namespace Tests.Rig;

public sealed class FollowerTests : WorldTest
{
    static Transform At(float x, float y, float z, Transform? parent = null)
    {
        var place = new SceneObject("Place", parent).Transform;
        place.LocalPosition = new(x, y, z);
        return place;
    }

    static void Near(Vector3 expected, Vector3 actual) => Assert.InRange(Vector3.Distance(expected, actual), 0, 1e-4f);

    [Fact]
    public void Things_look_where_they_should()
    {
        Transform target = At(0, 0, 3), thing = At(0, 0, 1);
        target.LocalAngles = new(0, 0, 90);
        var look = thing.Object.Add<LookAt>();
        (look.target, look.targetOffset, look.lookAxis) = (target, new(0, 2, 0), LookAt.LookAxis.Y);
        Loop.Step();
        Near(Vector3.Normalize(new(-1, 0, 1)), thing.Up);

        var staff = At(0, 0, 0).Object.Add<MatchVectorToObjects>();
        (staff.object1, staff.object2) = (At(1, 1, 0), At(1, 1, 5));
        Loop.Step();
        Near(Vector3.UnitZ, staff.Transform.Up);
        staff.object2.Position = staff.object1.Position;
        Loop.Step();
        Near(Vector3.UnitZ, staff.Transform.Up);
    }

    [Fact]
    public void Heels_lift_him_upwards_however_he_bends()
    {
        var hips = At(0, 1, 0, At(0, 0, 0));
        hips.LocalAngles = new(60, 0, 0);
        var heels = hips.Parent!.Object.Add<HeelLifter>();
        (heels.HipBone, heels.Offset, heels.IsActivated) = (hips, .1f, true);
        Loop.Step();
        Near(new(0, 1.1f, 0), hips.Position);
    }

    [Theory]
    [InlineData(-.9f, -.3f, 1, -.3f)]
    [InlineData(-.7f, -.7f, 1, -.7f)]
    [InlineData(-.3f, -.3f, -1, -1)]
    public void An_apron_lies_on_the_highest_leg(float left, float right, float forward, float height)
    {
        var apron = At(0, 0, 0).Object.Add<HighLeg>();
        apron.hipPivot = At(0, 0, 0);
        apron.legs =
        [
            .. new[] { left, right }.Select(
                up => new HighLeg.TransformPair { start = At(0, 0, 0), end = At(0, up, forward * MathF.Sqrt(1 - up * up)) }),
        ];
        apron.Apply();
        Near(new(0, height, MathF.Sqrt(1 - height * height)), apron.Transform.Forward);
    }

    [Fact]
    public void Arms_carry_helpers_that_know_elbow_and_wrist()
    {
        Transform arm = At(0, 0, 0), forearm = At(1, 0, 0, arm), hand = At(0, 0, 1, forearm), helper = At(.5f, .2f, 0, arm);
        new ElbowConstraint { arm = arm, forearm = forearm, hand = hand, elbowBone = helper }.Apply();
        Near(Vector3.Normalize(new(-1, 0, 1)), helper.Forward);

        UpperArmTwistBones.OrientTwistBones(
            new() { upperArmBone = arm, forearmBone = forearm, twistBones = [helper], upAxis = UpperArmTwistBones.Axis.Z },
            UpperArmTwistBones.ArmSide.Left);
        Near(new(MathF.Sqrt(.29f), 0, 0), helper.Position);
        Near(Vector3.UnitX, helper.Forward);

        var watch = At(0, 0, .5f, forearm).Object.Add<WristTwistController>();
        watch.handBone = hand;
        Loop.Step();
        foreach (float twist in (float[])[40, -40])
        {
            hand.LocalAngles = new(twist, 0, 0);
            watch.UpdateConstraint();
            Near(Vector3.Transform(Vector3.UnitY, Turn.FromAngles(twist, 0, 0)), watch.Transform.Up);
        }
    }

    [Fact]
    public void Limits_hold_and_the_upper_one_wins()
    {
        var knee = At(0, 0, 0);
        knee.LocalAngles = new(50, 0, 0);
        var limits = new TransformLimitController.TransformLimits
        {
            target = knee, enableRotXMin = true, rotMin = new(-10, 0, 0), enableRotXMax = true, rotMax = new(-20, 0, 0),
        };
        limits.Apply();
        Assert.Equal(340, knee.LocalAngles.X, 2);
    }

    [Theory]
    [InlineData(30, 90, 0)]
    [InlineData(-50, -90, 70)]
    public void What_no_limit_forbids_stays_as_it_is_even_at_a_right_angle(float x, float y, float z)
    {
        var hand = At(0, 0, 0);
        var before = hand.LocalRotation = AuthoringEulerAngles.AuthoringEulerToQuaternion(new(x, y, z));
        new TransformLimitController.TransformLimits { target = hand }.Apply();
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(before, hand.LocalRotation)), 1e-5f);
    }

    [Fact]
    public void Small_components_of_scenes_do_their_one_thing()
    {
        var camera = At(0, 0, 0).Object.Add<Camera>();
        var zoom = At(-.3f, 0, 0, camera.Transform).Object.Add<SetPositionToCameraFOV>();
        var rotator = At(2, 0, 0).Object.Add<Rotator>();
        (rotator.isRotating, rotator.speed, rotator.pivot) = (true, 90, At(1, 0, 0));
        var hook = At(0, 0, 0).Object.Add<InstantiateChild>();
        (hook.sourceObject, hook.parentName) = (new Template("<Object name='Hat' />", "hat"), "head");
        var nail = At(0, 0, 0, At(0, 0, 0)).Parent!.Object.Add<InstantiateChild>();
        (nail.sourceObject, nail.parentName) = (hook.sourceObject, "place");
        Loop.Step(1);
        Assert.Equal(30, camera.FieldOfView, 3);
        zoom.Transform.LocalPosition = default;
        new SceneObject("x:Head", hook.Transform).Transform.LocalPosition = new(0, 2, 0);
        Near(new(1, 0, -1), rotator.Transform.Position);
        Loop.Step(1);
        Assert.Equal(1, camera.FieldOfView, 3);
        Near(new(0, 3, 0), hook.Transform.Children[0].Children.Single().Position);
        // One hat, though it hangs on the nail itself.
        Assert.Equal(2, nail.Transform.Children.Count);

        var rooms = At(0, 0, 0).Object.Add<VisibilityController>();
        Transform first = At(0, 0, 0), second = At(0, 0, 0);
        rooms.objectSets =
        [
            new() { name = "a", group = "A", objects = [first] },
            new() { name = "b", group = "B" }, new() { name = "a", group = "A", objects = [second] },
        ];
        rooms.SetObjectSetVisible("a", shouldShow: false);
        rooms.SetObjectSetVisible("nobody", shouldShow: false);
        Assert.Equal((true, false, "A B"), (first.Object.Active, second.Object.Active, string.Join(' ', rooms.GetGroupList())));
    }
}
