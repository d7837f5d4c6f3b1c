/*
 * Checks the stage as a page drives it: load a character or a gesture, let frames pass, then look
 * at bones, cameras, the clip being played or SmallHost's journal. Each test gets the fresh stage
 * of SmallStage and calls Show before it looks at that stage. Waiting is counted in frames, so the
 * times given to Run have to be read against clips of half a second.
 */
using DALU2;
using Vemlo;

namespace Tests.App.Stage;

/// <summary>What pages do with the stage.</summary>
public sealed class StageTests : SmallStage
{
    /// <summary>
    /// The motion puts the hips at (1, 0.9, 2) and the man's size is 0.92. His height shrinks in
    /// both cases, 0.9 × 0.92 = 0.828, which keeps his feet on the floor; his way across it shrinks
    /// only with the fixed pivot, 2 × 0.92 = 1.84.
    /// </summary>
    [Theory]
    [InlineData(false, 1, .828, 2)]
    [InlineData(true, .92, .828, 1.84)]
    public async Task A_small_man_stands_on_the_floor_where_his_motion_wants_him(bool isFixed, double x, double y, double z)
    {
        await Show(Small);
        stage.Object.Find<Vemlo.LiveSceneManager>()!.SetCharacterPivotType(isFixed);
        Loop.Step();
        var hips = Instructor.GetBodyTransform("Hips")!.Position;
        Assert.True(Vector3.Distance(new((float)x, (float)y, (float)z), hips) < 1e-4f, $"His hips are at {hips}.");
        Assert.Equal(1.1f, Instructor.CharacterHead.LocalScale.X);
    }

    [Fact]
    public async Task The_camera_goes_with_the_instructors_size()
    {
        // Size offsets count per tenth of difference from 1: at 1.2 the height grows by 2 × 0.1,
        // at 0.95 it drops by 0.5 × 0.2. The angle takes a whole offset, +8 at 4:3 as well as at
        // 1:1, −4 on the long screen, and none at 16:9.
        var asset = new LiveSceneSettingAsset
        {
            CameraState = new() { Position = new(0, 1, 2), FieldOfView = 30 },
            LargeCharacterCameraStateOffset = new() { Position = new(0, .1f, 0) },
            SmallCharacterCameraStateOffset = new() { Position = new(0, -.2f, 0) },
            VerticalLongCameraStateOffset = new() { FieldOfView = 8 },
            HorizontalLongCameraStateOffset = new() { FieldOfView = -4 },
        };
        (float Scale, float Aspect, float Height, float Angle)[] cases =
        [
            (1, 16 / 9f, 1, 30), (1.2f, 16 / 9f, 1.2f, 30), (.95f, 16 / 9f, .9f, 30),
            (1, 4 / 3f, 1, 38), (1, 1, 1, 38), (1, 2.1666667f, 1, 26),
        ];
        foreach (var (scale, aspect, height, angle) in cases)
        {
            var state = asset.For(scale, aspect);
            Assert.Equal(height, state.Position.Y, .0001);
            Assert.Equal(angle, state.FieldOfView, .001);
        }
        await Show(Usual);
        float usual = stage.GetCameraState(LiveSceneType.Home).Position.Z;
        await Show(Tall);
        Assert.True(stage.GetCameraState(LiveSceneType.Home).Position.Z > usual + .3f);
    }

    [Fact]
    public async Task A_face_on_a_screen_keeps_its_place_from_the_first_picture_on()
    {
        await Show(Usual);
        var face = new SceneObject("face").Add<CameraScreenLayer>();
        face.Set(new() { CameraIndex = 0 });
        var before = face.GetPicture().Place;
        // Meanwhile the screen shows something else.
        stage.UpdateCameraState(stage.GetCameraState(LiveSceneType.Training));
        for (int i = 0; i < 3; i++) Loop.Step();
        var first = face.GetPicture().Place;
        Assert.NotEqual(before, first);
        // No time passes in this step, so nothing moves, and a difference could come only from the
        // layer placing the face anew.
        Loop.Step(0);
        Assert.Equal(first, face.GetPicture().Place);
    }

    [Fact]
    public async Task A_head_tips_by_size_and_never_further_from_frame_to_frame()
    {
        await Show(Tall);
        // Over 180 frames, a tilt added to that of the last frame instead of to the motion's would
        // grow far beyond the expected angle.
        Run(3);
        var head = Turn.ToAngles(Quaternion.Conjugate(Instructor.CharacterRoot.Rotation) * Instructor.CharacterHead.Rotation);
        Assert.Equal(9.0909, head.X, .01);
    }

    [Fact]
    public async Task Gestures_go_over_into_their_loop_unless_somebody_waits_for_their_end()
    {
        await Show(Usual);
        Assert.False(stage.IsMotionPlaying);
        Assert.True(await stage.LoadTalkAnimation("wave"));
        int ends = 0;
        // With a callback, "wave" stays when it ends and the callback comes once. Without one, the
        // same gesture goes on into "waving", and the ball follows from "ball" to "rolling".
        stage.PlayTalkAnimation("wave", () => ends++, pauseAfterPlay: false);
        Assert.True(stage.IsMotionPlaying);
        Run(2);
        Assert.Equal((1, "wave", false), (ends, stage.CurrentCharacterAnimator!.Current!.Clip.Name, stage.IsMotionPlaying));
        Assert.Equal("ball", Ball().Animator.Current!.Clip.Name);
        stage.PlayTalkAnimation("wave", null, pauseAfterPlay: false);
        Run(2);
        Assert.Equal(("waving", false), (stage.CurrentCharacterAnimator.Current!.Clip.Name, stage.IsMotionPlaying));
        Assert.Equal("rolling", Ball().Animator.Current!.Clip.Name);
        // Asked for the same again, he goes on with what he has; with another gesture he puts it away, also when that leads to the training.
        Assert.True(await stage.LoadTalkAnimation("nod"));
        foreach (var next in (Action[])[() => stage.PlayTalkAnimation("nod", null, pauseAfterPlay: false), () => stage.PlayTrainingStartAnimation("nod").Forget()])
        {
            stage.PlayTalkAnimation("wave", null, pauseAfterPlay: false);
            // The scale of this object tells whether the ball is in use: one while he holds it,
            // zero once it is put away.
            var held = Ball().Animator.Transform.Find("GodNull")!;
            Run(.1);
            Assert.Equal(Vector3.One, held.LocalScale);
            next();
            Run(.3);
            Assert.Equal(Vector3.Zero, held.LocalScale);
        }

        static DALU2.Live.PropView Ball() => LiveTimelineManager.Instance.CurrentTimelineBranch!.PropManager.GetPropViewFromAll(0)!;
    }

    [Fact]
    public async Task The_camera_moves_from_where_it_is_while_he_gets_ready_and_nothing_keeps_the_game_waiting()
    {
        await Show(Usual);
        var camera = stage.Object.Find<Vemlo.LiveSceneManager>()!.CameraTransform;
        float height = camera.Position.Y;
        foreach (bool isInterrupted in new[] { false, true })
        {
            // The nod lasts half a second: after 0.25 s the start is still running, after 0.3 s
            // more it is done. Another gesture ends it within 0.05 s, so whoever awaits it isn't
            // left hanging.
            var start = stage.PlayTrainingStartAnimation("nod");
            Run(.25);
            Assert.False(start.IsCompleted);
            Assert.InRange(camera.Position.Y, height + .0001f, height + .01f);
            if (isInterrupted) stage.PlayTalkAnimation("nod", null, pauseAfterPlay: false);
            Run(isInterrupted ? .05 : .3);
            Assert.True(start.IsCompleted);
            stage.UpdateSceneState();
            Loop.Step();
            Assert.Equal(height, camera.Position.Y);
        }
    }

    [Fact]
    public async Task What_is_loaded_stays_and_what_fails_takes_nothing_along()
    {
        await Show(Usual);
        await Show(Small);
        await Show(Usual);
        // The usual man's second visit and the small man's nod add no entry, as both assets are
        // still loaded.
        Assert.Equal(["small/usual", "small/nod_1", "small/small"], SmallHost.Instance.Journal);
        await Assert.ThrowsAsync<AssetLoadTimeoutException>(() => stage.LoadCharacter(Missing, "nod"));
        await Assert.ThrowsAsync<AssetLoadTimeoutException>(() => stage.LoadTalkAnimation("lost"));
        Assert.DoesNotContain(SmallHost.Instance.Journal, j => j.StartsWith('-'));
        stage.PlayTalkAnimation("nod", null, pauseAfterPlay: false);
        Run(.1);
        Assert.True(stage.IsMotionPlaying);

        // Inactive objects count too, so characters merely hidden at each change would raise the
        // number.
        int objects = Count();
        for (int i = 0; i < 5; i++) await Show(i % 2 == 0 ? Tall : Usual);
        Assert.Equal(objects, Count());
        stage.Dispose();
        Loop.Step();
        Assert.Contains("-small/usual", SmallHost.Instance.Journal);

        static int Count() => Scene.Active.FindAll<Component>(inactive: true).Count;
    }

    [Fact]
    public async Task Frames_allocate_nothing()
    {
        await Show(Usual);
        Assert.True(await stage.LoadTalkAnimation("wave"));
        stage.PlayTalkAnimation("wave", null, pauseAfterPlay: false);
        LiveTimelineManager.Instance.Play();
        // These seconds bring the gesture into its loop and get first-time work done before
        // anything is measured. The counter knows only the current thread, and Run steps the loop
        // on it.
        Run(3);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Run(2);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
