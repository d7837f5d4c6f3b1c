/*
 * Checks the spring bone simulation on small chains of known length. Hang builds a manager, a bone
 * and a tail, switches automatic updates off and initializes the manager, so that a test decides
 * with UpdateDynamics when time goes on. Tests place a tail through tailPos and prevTailPos, whose
 * difference acts as its speed, and read tailPos afterwards. A test that adds a bone or collider
 * below the manager initializes it again. Hit tries colliders without a manager, and the timeline
 * test lets a director switch bones through theirs.
 */
using Tavit.SpringBoneJobs;

namespace Tests.Rig;

public class SpringTests : WorldTest
{
    /// <summary>A manager with one bone below it that hangs straight down.</summary>
    static (SpringManager Manager, SpringBone Bone) Hang(float length = 1, float strength = 100, float gravity = 0)
    {
        var root = new SceneObject("Root");
        var bone = new SceneObject("Bone", root.Transform).Add<SpringBone>();
        (bone.strength, bone.gravity) = (strength, gravity);
        new SceneObject("Tail", bone.Transform).Transform.LocalPosition = new(0, -length, 0);
        // With a fixed frame rate a step lasts the same however fast the test runs, and without
        // automatic updates Loop.Step adds none of its own.
        var manager = root.Add<SpringManager>();
        (manager.timeStepMethod, manager.automaticUpdates) = (TimeStepMethod.FixedFrameRate, false);
        manager.Initialize();
        return (manager, bone);
    }

    /// <summary>
    /// A tail that has become NaN fails here too, because comparing NaN with &lt;= gives false.
    /// </summary>
    static void AssertNear(Vector3 expected, Vector3 actual, float tolerance = 1e-4f) =>
        Assert.True(Vector3.Distance(expected, actual) <= tolerance, $"{actual} instead of {expected}");

    [Fact]
    public void A_tail_swings_back_to_its_rest()
    {
        var (manager, bone) = Hang();
        // (.6, -.8) lies at distance 1 from the head, which is the bone's length. Equal positions
        // let it start without speed: x then falls by .0135, .0250, .0348 and .0430, a little more
        // each time.
        bone.tailPos = bone.prevTailPos = new(.6f, -.8f, 0);
        foreach (var (x, y) in new[] { (.58651f, -.80994f), (.56150f, -.82748f), (.52667f, -.85007f), (.48368f, -.87524f) })
        {
            manager.UpdateDynamics();
            AssertNear(new(x, y, 0), bone.tailPos, 2e-5f);
        }
        // The bone itself must have been turned so that its own -y reaches the simulated tail.
        AssertNear(bone.tailPos, bone.Transform.ToWorldPoint(-Vector3.UnitY));
        for (int i = 0; i < 300; i++) manager.UpdateDynamics();
        AssertNear(-Vector3.UnitY, bone.tailPos);
    }

    [Fact]
    public void Damping_knows_spring_and_gravity() => Assert.Equal(17, Hang(.2f, 100, 9.8f).Bone.DampingCoefficient, 4);

    /// <summary>
    /// A frame twice as long doubles the two steps to 4. At 10 frames a second, six times the
    /// length would call for 12, but the count stops at 8.
    /// </summary>
    [Theory]
    [InlineData(60, 2)]
    [InlineData(30, 4)]
    [InlineData(10, 8)]
    public void Long_frames_take_more_steps(int frameRate, int steps)
    {
        var (manager, _) = Hang();
        (manager.updateIterationCount, manager.fixedFrameRate) = (2, frameRate);
        manager.UpdateDynamics();
        Assert.Equal(steps, manager.ActualIterationCount);
    }

    /// <summary>Half a second on the way, with frames in which no time goes by or without.</summary>
    [Theory]
    [InlineData(30, false)]
    [InlineData(60, true)]
    public void Hair_lags_behind_alike_at_every_frame_rate(int frameRate, bool hasEmptyFrames)
    {
        // The tolerance is a tenth of the bone's length.
        AssertNear(Walk(60, hasEmptyFrames: false), Walk(frameRate, hasEmptyFrames), .02f);

        static Vector3 Walk(int frameRate, bool hasEmptyFrames)
        {
            var (manager, bone) = Hang(.2f);
            (manager.fixedFrameRate, bone.rootPositionBoost) = (frameRate, .5f);
            for (int i = 0; i < frameRate / 2; i++)
            {
                // The way is the same at either rate: 15 frames of .02 or 30 frames of .01 make
                // .3.
                manager.Transform.Position += new Vector3(.6f / frameRate, 0, 0);
                manager.UpdateDynamics();
                if (!hasEmptyFrames) continue;
                // A frame without time follows the one that took up the move, and must neither add
                // to the lag nor wipe it out.
                manager.speed = 0;
                manager.UpdateDynamics();
                manager.speed = 1;
            }
            return bone.tailPos - bone.GetHeadPosition();
        }
    }

    /// <summary>
    /// RootPositionMovement is the part of the way that the spring feels; the tail is carried along
    /// by the rest. A way of 1.9 is felt whole and the tail stays at (0, -1, 0), while one of 2
    /// counts as a leap: nothing is felt and the tail goes along to (2, -1, 0). With the shares 0
    /// and 1, the way (.5, .5) is felt as (0, .5), which leaves the tail at (.5, -1, 0).
    /// </summary>
    [Theory]
    [InlineData(2, 0, 1, 1, 0)]
    [InlineData(1.9, 0, 1, 1, 1.9)]
    // Only the way up reaches the springs.
    [InlineData(.5, .5, 0, 1, .5)]
    public void Leaps_and_unwanted_ways_dont_swing(float x, float y, float shareX, float shareY, float felt)
    {
        var (manager, bone) = Hang();
        manager.rootPositionMovementMultiplier = new(shareX, shareY, 1);
        manager.Transform.Position = new(x, y, 0);
        manager.RecordRootMovement();
        Assert.Equal(felt, manager.RootPositionMovement.Length(), 4);
        AssertNear(new Vector3(x, y - 1, 0) - manager.RootPositionMovement, bone.tailPos);
    }

    [Fact]
    public void A_paused_bone_keeps_its_pose_whatever_the_animation_does()
    {
        var (manager, bone) = Hang();
        bone.tailPos = bone.prevTailPos = new(.6f, -.8f, 0);
        manager.UpdateDynamics();
        var (turn, tail) = (bone.Transform.LocalRotation, bone.tailPos);
        manager.isPaused = true;
        // This plays the part of an animation that writes its own pose. The paused update has to
        // put the last simulated turn back over it.
        bone.Transform.LocalRotation = Turn.FromAngles(0, 0, 70);
        manager.UpdateDynamics();
        Assert.Equal((turn, tail), (bone.Transform.LocalRotation, bone.tailPos));
    }

    /// <summary>Meanwhile he has walked on.</summary>
    [Fact]
    public void A_bone_that_swings_again_begins_where_it_is()
    {
        AssertCalm((_, bone, swings) => bone.Enabled = swings);
        AssertCalm((manager, _, swings) => manager.dynamicsRatio = swings ? 1 : 0);
        AssertCalm((manager, _, swings) => manager.Enabled = swings);
        AssertCalm((manager, _, swings) => manager.Object.Active = swings);
        // From here on a SpringBoneJobManager exists as well, so the last two ways of switching
        // are tried with it present.
        new SceneObject("Crowd").Add<SpringBoneJobManager>();
        AssertCalm((manager, _, swings) => manager.Object.Active = swings);
        AssertCalm((manager, _, swings) => manager.isPaused = !swings);

        static void AssertCalm(Action<SpringManager, SpringBone, bool> switchTo)
        {
            var (manager, bone) = Hang(.2f);
            // Hang switches this off, but here Loop.Step has to drive the manager, since switching
            // it off and on is what is tested.
            manager.automaticUpdates = true;
            Loop.Step(1f / 60);
            switchTo(manager, bone, false);
            for (int i = 0; i < 60; i++)
            {
                // 60 times .02 makes 1.2, six times the bone's length but short of the 2 that
                // counts as a leap, so a tail left behind would show.
                manager.Transform.Position += new Vector3(.02f, 0, 0);
                Loop.Step(1f / 60);
            }
            switchTo(manager, bone, true);
            Loop.Step(1f / 60);
            AssertNear(new(0, -.2f, 0), bone.tailPos - bone.GetHeadPosition());
        }
    }

    /// <summary>As when he draws the tail of his hair through his hand.</summary>
    [Fact]
    public void A_bone_goes_where_an_animation_holds_it_and_swings_on_from_there()
    {
        var (manager, bone) = Hang();
        // Held at 1, the tail follows the animated turn, here up to 60 degrees, where the bone's
        // -y points to (.866, -.5, 0).
        for (int angle = 0; angle <= 60; angle += 5) Show(held: 1, angle);
        var side = Vector3.Transform(-Vector3.UnitY, Turn.FromAngles(0, 0, 60));
        AssertNear(side, bone.tailPos);
        // A camera's cut in the middle of it
        manager.ResetToAnimationThisFrame(5);
        Show(held: 1, 60);
        AssertNear(side, bone.tailPos);

        Show(held: 0, 0);
        // From side to rest is a distance of 1. The lower bound shows that the tail lets go at
        // once, the upper one that it swings there and doesn't jump.
        Assert.InRange(Vector3.Distance(side, bone.tailPos), .001f, .12f);
        for (int i = 0; i < 300; i++) Show(held: 0, 0);
        AssertNear(-Vector3.UnitY, bone.tailPos);

        void Show(float held, float angle)
        {
            (bone.held, bone.Transform.LocalRotation) = (held, Turn.FromAngles(0, 0, angle));
            manager.UpdateDynamics();
        }
    }

    [Fact]
    public void After_a_reset_and_after_a_frame_without_time_everything_is_calm()
    {
        var (manager, bone) = Hang();
        // Only tailPos is moved, so the tail carries speed into a frame of zero length, where
        // dividing by the time would give something that isn't finite.
        bone.tailPos = new(1, 0, 0);
        manager.speed = 0;
        manager.UpdateDynamics();
        manager.speed = 1;
        manager.UpdateDynamics();
        // One infinite or NaN coordinate spoils the squared length as well, so this covers x, y
        // and z at once.
        Assert.True(float.IsFinite(bone.tailPos.LengthSquared()));

        manager.Transform.SetPlace(new(5, 0, 0), Turn.FromAngles(0, 0, 90));
        // The root has leapt by 5 and turned. After the reset the tail lies along the turned -y,
        // which is +x, at 5 + 1 = 6, and equal positions show that no speed is left.
        manager.ResetToAnimationThisFrame(5, .04f);
        manager.UpdateDynamics();
        AssertNear(new(6, 0, 0), bone.tailPos);
        AssertNear(bone.prevTailPos, bone.tailPos);
    }

    [Theory]
    [InlineData(0, 1, 0)]
    // Halfway from its own tail to the middle of the whole chain
    [InlineData(.5f, .9487f, -.3162f)]
    public void A_chain_loses_its_kinks_and_stays_one(float smoothing, float x, float y)
    {
        var (manager, bone) = Hang();
        var next = bone.Transform.Children[0].Object.Add<SpringBone>();
        new SceneObject("End", next.Transform).Transform.LocalPosition = new(0, -1, 0);
        manager.Initialize();
        (bone.tailPos, next.tailPos) = (new(1, 0, 0), new(1, -1, 0));
        var smoother = bone.Object.Add<SpringBoneChainSmoother>();
        (smoother.Smoothing, smoother.Bones) = (smoothing, [bone, next]);
        smoother.Apply();
        // Unsmoothed, the second bone sits on the first one's tail at (1, 0). With .5 it aims
        // halfway to the chain's middle (.5, -.5), which is (.75, -.25); stretched back to the
        // bone's length of 1, that becomes (.9487, -.3162).
        AssertNear(new(x, y, 0), next.Transform.Position, 1e-3f);
        // As the second bone has moved, it must be turned to point from its new place at its own
        // tail.
        AssertNear((next.tailPos - next.Transform.Position).Normal(), (next.Transform.ToWorldPoint(-Vector3.UnitY) - next.Transform.Position).Normal());
    }

    static (SpringBone.CollisionStatus Status, Vector3 Tail) Hit(SpringCollider collider, Vector3 head, Vector3 tail, float radius = .015f)
    {
        var normal = Vector3.UnitZ;
        // Caching comes first, as the check works from those values. The tail goes in by reference
        // and is returned as the collider left it.
        collider.CachePerFrameData();
        return (collider.CheckForCollisionAndReact(head, Vector3.Distance(head, tail), ref tail, radius, ref normal), tail);
    }

    [Fact]
    public void Tails_stay_outside_of_bodies()
    {
        var sphere = new SceneObject("Sphere").Add<SpringSphereCollider>();
        var (status, tail) = Hit(sphere, new(0, .3f, 0), new(.05f, .05f, 0));
        Assert.Equal(SpringBone.CollisionStatus.TailCollision, status);
        // Pushed out, the tail is .115 from the centre, of which .015 is its own radius, and still
        // .255 from the head, so the bone keeps its length.
        AssertNear(new(.09574f, .06371f, 0), tail, 2e-5f);
        // A tail at exactly .115 only touches the ball, which doesn't count as a collision.
        Assert.Equal(SpringBone.CollisionStatus.NoCollision, Hit(sphere, new(0, 1, 0), new(.115f, 0, 0)).Status);
        Assert.Equal(SpringBone.CollisionStatus.HeadIsEmbedded, Hit(sphere, new(.01f, 0, 0), new(.05f, 0, 0)).Status);

        var capsule = new SceneObject("Capsule").Add<SpringCapsuleCollider>();
        // The tail goes straight out to the side, from x .02 to .09, without regard to the bone's
        // length.
        AssertNear(new(.09f, .1f, 0), Hit(capsule, new(.3f, .3f, 0), new(.02f, .1f, 0)).Tail);
        // In the middle there is no way out that would be nearer than others.
        AssertNear(new(0, .1f, 0), Hit(capsule, new(.3f, .3f, 0), new(0, .1f, 0)).Tail);

        var panel = new SceneObject("Panel").Add<SpringPanelCollider>();
        (status, tail) = Hit(panel, new(.05f, 0, -.1f), new(0, 0, -.2f));
        Assert.Equal(SpringBone.CollisionStatus.HeadIsEmbedded, status);
        // The head is .1 behind the panel and the bone only .112 long. The tail is still set
        // straight in front of the head, .015 before the panel, although that is .115 away.
        AssertNear(new(.05f, 0, .015f), tail);
    }

    [Fact]
    public void A_ball_that_has_shrunk_to_nothing_leaves_hair_alone()
    {
        var (manager, bone) = Hang();
        // A scale of zero can't be inverted. The ball lies 5 away from the bone, so only numbers
        // spoiled by that scale could move the tail.
        var ball = new SceneObject("Ball", manager.Transform).Add<SpringSphereCollider>();
        (ball.Transform.LocalPosition, ball.Transform.LocalScale) = (new(5, 0, 0), default);
        bone.AddCollider(ball);
        manager.Initialize();
        manager.UpdateDynamics();
        AssertNear(-Vector3.UnitY, bone.tailPos);
    }

    [Fact]
    public void Limits_hold_a_bone_back()
    {
        var (manager, bone) = Hang();
        bone.pivotNode = new SceneObject("Pivot", manager.Transform).Transform;
        // Its -x points down, as the bone does.
        bone.pivotNode.LocalAngles = new(0, 0, 90);
        (bone.yAngleLimits.active, bone.yAngleLimits.min, bone.yAngleLimits.max) = (true, -10, 20);
        bone.yAngleLimits.UpdateProperties();
        // Both starts are 90 degrees off: the one at -x is stopped by min at 10, the one at +x by
        // max at 20. For a bone of length 1, the tail's x is the sine of its angle.
        foreach (var (side, angle) in new[] { (-1f, 10f), (1f, 20f) })
        {
            bone.tailPos = bone.prevTailPos = new(side, 0, 0);
            manager.UpdateDynamics();
            Assert.Equal(angle, float.RadiansToDegrees(MathF.Asin(MathF.Abs(bone.tailPos.X))), 2);
        }
    }

    [Fact]
    public void Wind_blows_in_gusts_of_one_length()
    {
        var (_, bone) = Hang();
        var wind = new SceneObject("Wind").Add<WindVolume>();
        Assert.Equal(default, wind.GetForceOnBone(bone));
        (wind.weight, wind.peakDistance) = (1, 0);
        // Springs may ask before the wind has ever been updated.
        Assert.Equal(default, wind.GetForceOnBone(bone));
        // With gusts of .5, the places .1 and .6 feel the same force, while .3 lies elsewhere
        // within a gust and feels another.
        wind.peakDistance = .5f;
        wind.PerformPerFrameUpdate(.3f);
        AssertNear(wind.GetForceAtPosition(new(.1f, 0, 0)), wind.GetForceAtPosition(new(.6f, 0, 0)), 1e-3f);
        Assert.NotEqual(wind.GetForceAtPosition(new(.1f, 0, 0)), wind.GetForceAtPosition(new(.3f, 0, 0)));
    }

    [Fact]
    public void Timelines_switch_bones_and_leave_them_so()
    {
        var root = new Template("""
            <Object name="Root"> <SpringManager /> <Director />
              <Object name="Lock"><SpringBone /></Object> <Object name="Belt"><SpringBone /></Object> <Object name="Scarf"><SpringBone /></Object>
            </Object>
            """, "test").Instantiate();
        // The disabling clip finds names in either letter case. Lock, in its first list, loses
        // resetTarget too, while Belt, in the second, keeps it.
        var timeline = Markup.Read<TimelineAsset>("""
            <TimelineAsset length="9"> <tracks>
              <SetSpringBonesDisabledTrack> <clips> <TimelineClip duration="1"> <asset>
                <SetSpringBonesDisabledAsset handMadeAnimationBoneNames="lock" otherBoneNames="belt" />
              </asset> </TimelineClip> </clips> </SetSpringBonesDisabledTrack>
              <SetSpringBonesEnabledTrack> <clips> <TimelineClip start="2" duration="1"> <asset>
                <SetSpringBonesEnabledAsset enableBones="true" boneNames="Lock belt" />
              </asset> </TimelineClip> </clips> </SetSpringBonesEnabledTrack>
            </tracks> </TimelineAsset>
            """, "test");
        var director = root.Get<Director>()!;
        director.Asset = timeline;
        foreach (var track in timeline.OutputTracks) director.Bind(track, root.Get<SpringManager>());
        director.Play();
        AssertBones(.5, (false, false), (false, true), (true, true));
        // The first clip ended at 1, yet nothing is switched back.
        AssertBones(1.5, (false, false), (false, true), (true, true));
        // Here letter case counts.
        AssertBones(2.5, (true, false), (false, true), (true, true));

        void AssertBones(double time, params (bool Enabled, bool ResetTarget)[] expected)
        {
            director.Time = time;
            Loop.Step();
            Assert.Equal(expected, root.FindAll<SpringBone>().Select(bone => (bone.Enabled, bone.resetTarget)));
        }
    }
}
