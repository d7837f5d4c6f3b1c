/*
 * Checks the constraints that move and turn bones after other bones, the driven keys that turn one
 * bone's attribute into another's, and the angles of the modelling tool. Node and Follow build
 * small scenes. Most cases call Initialize and then Apply by hand and compare the bone with a pose
 * worked out beforehand. AimConstraint is instead added to an object and runs with Loop.Step, and
 * its first step fixes the pose that later steps build on unless its axes are set.
 */
namespace Tests.Rig;

public class ConstraintTests : WorldTest
{
    /// <summary>
    /// Without a parent the node stands at the top, so its local place is also its place in the
    /// world.
    /// </summary>
    static Transform Node(string name, Vector3 place = default, Transform? parent = null)
    {
        var node = new SceneObject(name, parent).Transform;
        node.LocalPosition = place;
        return node;
    }

    static TavitPointConstraint Follow(Transform own, params Transform[] targets) => new() { constrainedObject = own, targets = targets };

    [Fact]
    public void Constraints_run_after_what_they_depend_on()
    {
        Transform a = Node("a"), m = Node("m"), z = Node("z", new(0, 0, 5)), free = Node("free", new(3, 0, 0)), far = Node("far", new(9, 0, 0));
        // One update must carry the place of "free" through "z" to "a". If "a" ran first, it would
        // take the old place of "z", (0, 0, 5), instead of (3, 0, 0).
        var controller = new SceneObject("Root").Add<ConstraintController>();
        // Names alone would run "a" first, and "m" would part the two that depend on each other.
        controller.pointConstraints = [Follow(a, z), Follow(m, far), Follow(z, free)];
        controller.InitializeConstraints(forceReinitialize: false);
        controller.UpdateConstraints();
        Assert.Equal((new Vector3(3, 0, 0), new Vector3(9, 0, 0)), (a.Position, m.Position));
        // Those that go round in a circle run all the same.
        controller.pointConstraints = [Follow(a, z), Follow(z, a), Follow(m)];
        // The lists were replaced after the first initialization, so it is forced to run again.
        // "m" now has no target at all, which must not stop the update.
        controller.InitializeConstraints(forceReinitialize: true);
        controller.UpdateConstraints();
        Assert.Equal(a.Position, z.Position);
    }

    [Fact]
    public void Weights_say_how_near()
    {
        var bone = Node("bone");
        var constraint = Follow(bone, Node("near"), Node("far", new(4, 0, 0)));
        (constraint.weights, constraint.localOffset) = ([1, 3], new(0, 1, 0));
        constraint.Initialize();
        constraint.Apply();
        // The weights are shares of their sum: (0 * 1 + 4 * 3) / 4 = 3 along x, and the offset
        // then adds 1 along y.
        Assert.Equal(new(3, 1, 0), bone.Position);
    }

    [Fact]
    public void A_bone_turns_about_chosen_axes_only()
    {
        Transform parent = Node("parent"), bone = Node("bone", parent: parent), target = Node("target");
        parent.LocalAngles = new(0, 40, 0);
        // The target is turned by 20 and 30 degrees as seen from the parent. The constraint must
        // therefore compare in the parent's space; world angles would mix in the parent's 40
        // degrees.
        target.Rotation = parent.Rotation * Turn.FromAngles(20, 30, 0);
        var constraint = new TavitOrientConstraint { constrainedObject = bone, targets = [target], axis = TavitOrientConstraint.Axis.X };
        constraint.Initialize();
        constraint.Apply();
        Assert.True(Vector3.Distance(new(20, 0, 0), bone.LocalAngles) < 1e-3f, $"{bone.LocalAngles}");
    }

    [Fact]
    public void A_bone_turns_about_an_axis_of_the_modelling_tool_and_stays_where_it_is()
    {
        Transform parent = Node("parent"), bone = Node("bone", new(1, 2, 3), parent), target = Node("target");
        parent.LocalAngles = new(0, 50, 0);
        target.Rotation = parent.Rotation * AuthoringEulerAngles.AuthoringEulerToQuaternion(new(10, 20, 30));
        var constraint = new TavitAuthoringOrientConstraint
        {
            constrainedObject = bone, targets = [target],
            mode = TavitAuthoringOrientConstraint.Mode.Authoring, axis = TavitAuthoringOrientConstraint.Axis.Y,
        };
        constraint.Initialize();
        constraint.Apply();
        // 20 degrees about the tool's Y are -20 here, because the two systems mirror each other.
        // The bone reports that as 340, so 360 is taken off before comparing.
        Assert.True(Vector3.Distance(new(0, -20, 0), bone.LocalAngles - new Vector3(0, 360, 0)) < 1e-3f, $"{bone.LocalAngles}");
        Assert.True(Vector3.Distance(new(1, 2, 3), bone.LocalPosition) < 1e-5f, $"{bone.LocalPosition}");
    }

    [Fact]
    public void An_aim_keeps_the_bones_own_pose()
    {
        Transform bone = Node("bone"), target = Node("target", new(1, 2, 3));
        bone.LocalAngles = new(10, 20, 30);
        var before = bone.LocalRotation;
        var constraint = new TavitAimConstraint { constrainedObject = bone, targets = [target] };
        // The offset is the difference between the aim and the bone's pose at this moment, so it
        // must be computed before the angles are cleared. Apply then brings the old pose back from
        // the offset alone.
        constraint.ComputeOffsetRotation();
        bone.LocalAngles = default;
        constraint.Apply();
        // A quaternion and its negative are the same turn, so the size of the dot product is
        // compared, and 1 means equal.
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(before, bone.LocalRotation)), 4);
        target.Position = new(-1, 2, 3);
        constraint.Apply();
        Assert.NotEqual(1, MathF.Abs(Quaternion.Dot(before, bone.LocalRotation)), 2);
    }

    [Fact]
    public void What_aims_by_itself_begins_in_its_own_pose_and_keeps_it_on_top_of_its_target()
    {
        Transform parent = Node("parent"), bone = Node("bone", parent: parent), target = Node("target", new(1, 2, 3));
        (parent.LocalAngles, bone.LocalAngles) = (new(0, 70, 10), new(10, 20, 30));
        var before = bone.Rotation;
        // The first source has no transform and must be passed over without pulling the aim
        // anywhere.
        bone.Object.Add<AimConstraint>().sources = [new(), new() { transform = target }];
        // In the second and third rounds the target lies on the bone itself, which gives no
        // direction to aim along. The bone must keep its turn, and a second such step shows that
        // it does not drift.
        foreach (var place in new[] { target.Position, bone.Position, bone.Position })
        {
            target.Position = place;
            Loop.Step();
            Assert.Equal(1, MathF.Abs(Quaternion.Dot(before, bone.Rotation)), 4);
        }
    }

    [Fact]
    public void What_aims_by_itself_looks_between_two_sources()
    {
        Transform bone = Node("bone", new(0, 5, 0)), left = Node("left", new(-1, 5, 9)), right = Node("right", new(1, 5, 9));
        bone.Object.Add<AimConstraint>().sources = [new() { transform = left }, new() { transform = right }];
        // This step sets the rest pose while the middle of both sources, (0, 5, 9), lies straight
        // ahead. Without it the raised sources would become the rest pose and the bone would not
        // turn.
        Loop.Step();
        (left.Position, right.Position) = (new(-1, 14, 9), new(1, 14, 9));
        Loop.Step();
        // The middle is now (0, 14, 9), which is 9 up and 9 ahead of the bone, hence equal parts
        // of .70711.
        Assert.True(Vector3.Distance(new(0, .70711f, .70711f), bone.Forward) < 1e-3f, $"{bone.Forward}");
    }

    [Fact]
    public void What_aims_by_itself_points_with_the_axis_that_it_is_told()
    {
        Transform parent = Node("parent"), arrow = Node("arrow", parent: parent), target = Node("target", new(3, 0, 4));
        parent.LocalAngles = new(0, 70, 10);
        var aim = arrow.Object.Add<AimConstraint>();
        (aim.aimVector, aim.upVector, aim.sources) = (Vector3.UnitY, Vector3.UnitZ, [new() { transform = target }]);
        Loop.Step();
        Assert.True(Vector3.Distance(new(.6f, 0, .8f), arrow.Up) < 1e-4f, $"{arrow.Up}");
        Assert.True(Vector3.Distance(Vector3.UnitY, arrow.Forward) < 1e-4f, $"{arrow.Forward}");
    }

    /// <summary>
    /// 315 degrees are -45, which lies before the first key at -30, so the value there holds; 90
    /// lies past the last key at 60.
    /// </summary>
    [Theory]
    // 350 degrees are -10, and beyond its keys a curve stands still.
    [InlineData(350, -10)]
    [InlineData(315, -30)]
    [InlineData(90, 60)]
    public void A_driven_key_reads_angles_around_zero(float driver, float expected)
    {
        Transform from = Node("from"), to = Node("to");
        from.LocalAngles = new(0, driver, 0);
        var key = new DrivenKey
        {
            driver = from, driverAttribute = DrivenKey.DrivenAttribute.RotateY, driven = to, drivenAttribute = DrivenKey.DrivenAttribute.TranslateZ,
            animationCurve = Curve.Linear(-30, -30, 60, 60),
        };
        key.Initialize();
        key.Apply();
        Assert.Equal(expected, to.LocalPosition.Z, 2);
    }

    /// <summary>
    /// The keys name no tangents, so they are flat: 3 * .25² - 2 * .25³ = .15625.
    /// </summary>
    [Theory]
    [InlineData("", .15625f)]
    // Tangents without length leave a straight line.
    [InlineData("inWeight='0' outWeight='0'", .25f)]
    public void The_curve_of_an_authored_key_minds_its_weights(string weights, float expected)
    {
        var key = Markup.Read<DrivenKey>(
            $"<DrivenKey> <animationCurve> <Key time='0' value='0' {weights} /> <Key time='1' value='1' {weights} /> </animationCurve> </DrivenKey>", "test");
        Assert.Equal(expected, key.animationCurve!.Evaluate(.25f), 5);
    }

    [Fact]
    public void Angles_of_the_modelling_tool_mirror_ours()
    {
        var angles = AuthoringEulerAngles.QuaternionToAuthoringEuler(Turn.FromAngles(0, 30, 0));
        Assert.True(Vector3.Distance(new(0, -30, 0), angles) < 1e-3f, $"{angles}");
        var turn = AuthoringEulerAngles.AuthoringEulerToQuaternion(new(10, 20, 30));
        // The difference is taken part by part, so the sign of the quaternion counts here too,
        // unlike in a comparison by dot product.
        Assert.True((turn - new Quaternion(.038135f, -.189308f, -.239298f, .951549f)).Length() < 1e-5f, $"{turn}");
        Assert.True(Vector3.Distance(new(10, 20, 30), AuthoringEulerAngles.QuaternionToAuthoringEuler(turn)) < 1e-3f);
    }
}
