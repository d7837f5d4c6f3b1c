/*
 * Checks that an object tied to a point of the viewport stays there and faces the camera wherever
 * the camera goes, and that a screen wider than the picture is fitted by its width. Both tests
 * ship the content and load the live scene first, then read the main camera or its effect through
 * static instances.
 */
using Tests.Engine.Graphics;

namespace Tests.Stage;

/// <summary>Things on the stage that go with others.</summary>
public sealed class PlacesTests : GraphicsTest
{
    [Fact]
    public void Things_keep_their_place_in_the_picture_and_face_the_viewer()
    {
        Content.ShipBuilt();
        var stage = Loop.Wait(Vemlo.LiveSceneView.LoadAsync());
        var sign = new Template("""
            <Object> <Object id="place" LocalPosition="0.25, 0.75, 0" />
              <Object id="sign"> <LiveTransformControl _positionType="Viewport" _rotationType="LookAtCameraBillboard" _scaleType="AdjustToFullScreen" _viewportControl="#place" /> </Object>
            </Object>
            """, "sign").Instantiate().Find<LiveTransformControl>()!;
        foreach (var from in new Vector3[] { new(0, 1, 5), new(3, 2, -4) })
        {
            stage.UpdateCameraState(new() { Position = from, LookAtPosition = new(0, 1, 0), FieldOfView = 40 });
            // The new camera state is followed by a frame, so that the control can move the sign
            // before its place is read.
            Loop.Step();
            var camera = LiveApplication.Instance.MainCamera;
            var seen = camera.ToViewport(sign.Transform.Position);
            // Never nearer than the camera sees.
            Assert.Equal((.25f, .75f, .1f), (MathF.Round(seen.X, 3), MathF.Round(seen.Y, 3), MathF.Round(seen.Z, 3)));
            // A dot product of -1 means that the two directions are exactly opposite.
            Assert.Equal(-1, Vector3.Dot(sign.Transform.Forward, camera.Transform.Forward), 1e-4f);
            Assert.True(sign.Transform.LocalScale.X > 0);
        }
    }

    [Fact]
    public void A_wide_screen_shows_the_whole_width_of_the_stage()
    {
        Content.ShipBuilt();
        Loop.Wait(Vemlo.LiveSceneView.LoadAsync());
        var screen = new Template(
            """<Object id="screen"> <MeshRenderer /> <LiveCameraScreenView _shader="Stage/Wall" _renderer="#screen" _aspect="3" /> </Object>""", "screen").Instantiate();
        screen.Get<LiveCameraScreenView>()!.SetCamera(LiveCameraScreenSourceType.MainCamera, new() { IsTrackingEnabled = false });
        var place = screen.Get<CameraScreenLayer>()!.GetPicture().Place;
        Assert.Equal(1, place.M11, 1e-4f);
        // The width is filled and the height shrinks to match: at a picture aspect of 16/9, M22
        // would be about 0.593.
        Assert.Equal(LiveMainCameraEffect.Instance!.Aspect / 3, place.M22, 1e-4f);
    }
}
