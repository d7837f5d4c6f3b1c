using DALU2.Live;
using Engine;
using Tests.Engine;
using Xunit;

namespace Tests.Stage;

public sealed class StageCameraTests : WorldTest
{
    readonly LiveCameraManager cameras;

    public StageCameraTests()
    {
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
        LiveApplication.Instance.Initialize(new(), stage.Find<Camera>()!);
    }

    [Fact]
    public void What_a_shot_wants_of_a_camera_holds_for_one_frame()
    {
        for (int i = 0; i <= cameras.SubCameraCount; i++)
        {
            var camera = cameras.GetCamera(i)!;
            camera.Transform.Position = new(1, 2, 5);
            var shot = cameras.GetCameraShotState(i);
            (shot.ActualSizeCameraBasePosition, shot.NormalSizeCameraBasePosition, shot.CurrentScale) = (new(0, 1.5f, 0), new(0, 1, 0), 2);
            Assert.Equal(new(1, 1.5f, 5), cameras.GetCameraMovement(i));
            (shot.OverrideCameraPosition, shot.OverrideCameraNearClipPlane, shot.OverrideCameraFarClipPlane) = (true, true, true);
            (shot.CameraNearClipPlane, shot.CameraFarClipPlane) = (.5f, 50);
            for (int frame = 0; frame < 2; frame++)
            {
                Loop.Step();
                Assert.Equal(new(2, 3.5f, 10), camera.Transform.Position);
                // What drives the first sub camera's planes is switched off.
                Assert.Equal(frame == 0 || i == 1 ? (.5f, 50) : i == 0 ? (.1f, 200) : (3, 500), (camera.Near, camera.Far));
            }
        }
    }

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
}
