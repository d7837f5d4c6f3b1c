/*
 * Checks where cameras are put and which clip planes they get, and how positions of effects are
 * fitted to pictures of other shapes. The constructor builds a stage with a main camera and two
 * sub cameras for each test and makes the main one known to the application. Overrides are
 * requested through a camera's shot state and take effect when the loop steps. The tests of planes
 * and matrices ask for their results directly, without a step.
 */
namespace Tests.Stage;

public sealed class StageCameraTests : WorldTest
{
    readonly LiveCameraManager cameras;

    public StageCameraTests()
    {
        // The planes for sub cameras are listed by camera number, with the main camera as 0:
        // camera 1 gets #off and camera 2 gets #near.
        var stage = new Template("""
            <Object>
              <LiveApplication />
              <LiveCameraManager _subCameraEffects="#first #second" _positionToClipPlanes="#far" _subCameraPositionToClipPlanes="#far #off #near" />
              <Object> <Camera /> </Object>
              <Object id="first"> <Camera /> <LiveSubCameraEffect _camera="#first" /> </Object>
              <Object id="second"> <Camera /> <LiveSubCameraEffect _camera="#second" /> </Object>
              <Object id="far"> <LivePositionToClipPlanes _defaultFarClip="200" /> </Object>
              <Object id="off"> <LivePositionToClipPlanes IsEnabled="false" /> </Object>
              <Object id="near"> <LivePositionToClipPlanes _defaultNearClip="3" /> </Object>
            </Object>
            """, "stage").Instantiate();
        cameras = stage.Find<LiveCameraManager>()!;
        // Find returns the first camera of the markup, the one without an id, which thereby
        // becomes the main camera.
        LiveApplication.Instance.Initialize(new(), stage.Find<Camera>()!);
    }

    [Fact]
    public void What_a_shot_wants_of_a_camera_holds_for_one_frame()
    {
        // Number 0 is the main camera and sub cameras start at 1, hence the <= in the condition.
        for (int i = 0; i <= cameras.SubCameraCount; i++)
        {
            var camera = cameras.GetCamera(i)!;
            camera.Transform.Position = new(1, 2, 5);
            var shot = cameras.GetCameraShotState(i);
            (shot.ActualSizeCameraBasePosition, shot.NormalSizeCameraBasePosition, shot.CurrentScale) = (new(0, 1.5f, 0), new(0, 1, 0), 2);
            // The movement is what has to be added to the camera's place. The target is 1.5 + 2 *
            // (2 - 1) = 3.5 in height, which is 1.5 above the 2 where it stands.
            Assert.Equal(new(1, 1.5f, 5), cameras.GetCameraMovement(i));
            (shot.OverrideCameraPosition, shot.OverrideCameraNearClipPlane, shot.OverrideCameraFarClipPlane) = (true, true, true);
            (shot.CameraNearClipPlane, shot.CameraFarClipPlane) = (.5f, 50);
            for (int frame = 0; frame < 2; frame++)
            {
                // The first step uses up the overrides. In the second the planes return to what
                // drives them, while the position stays, since nothing else moves the camera.
                Loop.Step();
                Assert.Equal(new(2, 3.5f, 10), camera.Transform.Position);
                // What drives the first sub camera's planes is switched off.
                Assert.Equal(frame == 0 || i == 1 ? (.5f, 50) : i == 0 ? (.1f, 200) : (3, 500), (camera.Near, camera.Far));
            }
            // A camera that stands still doesn't go further with every frame.
            shot.OverrideCameraPosition = true;
            // The place is worked out from the (1, 2, 5) set by the test. Starting from the moved
            // camera would give a height of 1.5 + 2 * (3.5 - 1) = 6.5.
            Loop.Step();
            Assert.Equal((new(2, 3.5f, 10), new(1, 1.5f, 5)), (camera.Transform.Position, cameras.GetCameraMovement(i)));
        }
    }

    /// <summary>
    /// The size of x gives the near plane and -y the far one, unless the default far plane is
    /// forced. Without limits, 3000 * 2 + 10 = 6010 is allowed; with them 3000 ends at 2000. At 0
    /// without limits the far plane still stays beyond the near one.
    /// </summary>
    [Theory]
    [InlineData("", -3, 800, 3, 500)]
    [InlineData("", 0, 0, .1, 500)]
    [InlineData("ForceDefaultFarClip='false'", 1, -3000, 1, 2000)]
    [InlineData("ForceDefaultFarClip='false' enforceLimits='false' _farScale='2' _farOffset='10'", 1, -3000, 1, 6010)]
    [InlineData("ForceDefaultFarClip='false' enforceLimits='false'", 0, 0, .0001, .0002)]
    public void A_place_drives_the_clip_planes(string settings, float x, float y, float near, float far)
    {
        var planes = new Template($"<Object><LivePositionToClipPlanes {settings} /></Object>", "planes").Instantiate().Get<LivePositionToClipPlanes>()!;
        planes.Transform.LocalPosition = new(x, y, 0);
        Assert.Equal((near, far), planes.GetClipPlanes());
    }

    /// <summary>Lower left corners of pictures, in a frame of 16:9 that has its middle where theirs is.</summary>
    [Theory]
    [InlineData(16f / 9, 0, 0, -.1666667, -.1666667)]
    [InlineData(4f / 3, 0, -.1666667, -.109375, -.3125)]
    [InlineData(13f / 6, -.109375, 0, -.3125, -.1666667)]
    public void Effects_keep_their_place_in_pictures_of_any_shape(float aspect, double x, double y, double amongControlsX, double amongControlsY)
    {
        // The origin is the picture's lower left corner. A 4:3 picture as wide as the frame is (16
        // / 9) / (4 / 3) = 1.333 times as high, so half of the extra third, .1667, lies below the
        // frame.
        var corners = Vector2.Transform(default, LiveSpaceEffectUtil.GetReferenceAspectSpaceMatrix(aspect));
        var amongControls = Vector2.Transform(default, LiveSpaceEffectUtil.GetAspectRangeUIReferenceSpaceMatrix(aspect));
        var expected = new Vector4((float)x, (float)y, (float)amongControlsX, (float)amongControlsY);
        Assert.True(Vector4.Distance(expected, new(corners, amongControls.X, amongControls.Y)) < 1e-5f, $"{corners} {amongControls}");
    }

    /// <summary>
    /// Positions are shares of the picture, with .5 in the middle. A light far to the side stops at
    /// 1.25 and one behind the viewer at -.25, a quarter of the picture outside.
    /// </summary>
    [Theory]
    [InlineData(0, 5, .5)]
    [InlineData(100, 1, 1.25)]
    [InlineData(0, -5, -.25)]
    public void Lights_that_leave_the_picture_stay_near_it(float x, float z, double seen) =>
        Assert.Equal(new((float)seen, .5f), LiveSpaceEffectUtil.CalcScreenPosition(new(x, 0, z)));
}
