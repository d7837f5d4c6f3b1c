/*
 * Draws whole frames of the small stage and reads pixels of the result, of recorders, of further
 * cameras and of the screen. Begin, Add and Middle come from the base class; the tests then move
 * squares, switch cameras or change the size and draw again. Squares carry linear light, but the
 * finished picture holds gamma values, so a light of .5 is expected as 188 / 255. Changes to the
 * scene show only after another step of the loop.
 */
namespace Tests.Stage;

public sealed class StagePictureTests : SmallPicture
{
    [Theory]
    [InlineData(1, 0)]
    [InlineData(4, 0)]
    [InlineData(1, 2)]
    [InlineData(1, 1.5f)]
    public void Things_stand_before_a_performer_or_behind_him(int samples, float characterScale)
    {
        // The performer stands at 3, with a solid thing at 4 and a transparent one at 3.5 behind
        // him. Each is then brought to 2, in front of him, and must cover him, also when his
        // picture is drawn at another scale or with several samples.
        Begin(samples, characterScale);
        Add(3, new(.5f, .5f, .5f, 1), Layers.Character);
        var solid = Add(4, new(0, 1, 0, 0));
        var light = Add(3.5f, new(0, 0, 1, 0), Layers.LiveTransparent);
        AssertColor(new(188 / 255f, 188 / 255f, 188 / 255f), Middle());
        light.Transform.Position = new(0, 0, 2);
        AssertColor(new(0, 0, 1), Middle(), tolerance: 9);
        light.Object.Active = false;
        solid.Transform.Position = new(0, 0, 2);
        AssertColor(new(0, 1, 0), Middle(), tolerance: 9);
    }

    [Fact]
    public void The_stage_is_graded_and_glows_but_never_its_performers()
    {
        Begin();
        Shader.Globals.Set("_StageGain", new Vector3(.25f));
        var thing = Add(3, new(.5f, .5f, .5f, 1));
        AssertColor(new(188 / 255f, 188 / 255f, 188 / 255f), Middle());
        // Without alpha the square counts as part of the stage, so the gain applies: .5 * .25 =
        // .125, which is 99 / 255 in gamma. With alpha 1 the same light stayed at 188.
        thing.Values.Set("_Light", new Vector4(.5f, .5f, .5f, 0));
        AssertColor(new(99 / 255f, 99 / 255f, 99 / 255f), Middle());
    }

    [Theory]
    [InlineData(1920, 1080, 720, 1280)]
    [InlineData(2400, 1080, 720, 1560)]
    [InlineData(768, 1024, 720, 960)]
    // Halfway between two sizes, the even number of steps counts.
    [InlineData(1620, 1080, 540, 808)]
    public void Its_width_follows_the_screen_within_the_shapes_that_the_game_is_made_for(int screenWidth, int screenHeight, int height, int width)
    {
        effect.Initialize(new() { Resolution = height, OpaqueMsaa = 1, TransparentMsaa = 1 });
        // The shape is held between 4:3 and 13:6, and the width rounded to steps of 4. So 2400 x
        // 1080 gives 720 * 13 / 6 = 1560, and 540 * 1.5 = 810 is 202.5 steps, which become 202 or
        // 808.
        effect.UpdateCameraTarget((float)screenWidth / screenHeight);
        Assert.Equal((width, height), effect.Resolution);
        Assert.Equal((width, height), (effect.RenderTexture.Width, effect.RenderTexture.Height));
    }

    [Fact]
    public void Whoever_shows_the_stage_keeps_it_when_the_window_changes()
    {
        Begin();
        Add(3, new(0, 1, 0, 1));
        // The texture is taken before the change of size and used after it, so the effect has to
        // resize this very object instead of replacing it.
        var (shown, recorder) = (effect.RenderTexture, new SceneObject("Recorder").Add<DepthNormalRecorder>());
        Middle();
        var recorded = (RenderTexture)recorder.Texture!;
        // With the camera off nothing is drawn anew, so the green read below must have been
        // carried over into the resized texture.
        effect.OpaqueCamera.Enabled = false;
        effect.UpdateCameraTarget(4f / 3);
        // Even while the stage rests.
        AssertColor(new(0, 1, 0), shown.ReadPixel(80, 32));
        effect.OpaqueCamera.Enabled = true;
        Loop.Step();
        AssertColor(new(0, 1, 0), shown.ReadPixel(80, 32));
        // 64 * 4 / 3 = 85.3 is rounded to 84, a multiple of 4. Column 80 is therefore close to the
        // right edge and shows whether the full new width was drawn.
        Assert.Equal((84, 84), (shown.Width, recorded.Width));
        Assert.InRange(recorded.ReadPixel(80, 32).X, .01f, .1f);
    }

    [Fact]
    public void A_guests_faulty_pass_takes_nothing_away()
    {
        Begin();
        // The pass throws while the frame is drawn; the step must still finish and the red square
        // must arrive in the picture.
        effect.AddCustomPostEffect((_, _, _) => throw new InvalidOperationException("A guest's mistake."));
        Add(3, new(1, 0, 0, 1));
        AssertColor(new(1, 0, 0), Middle());
    }

    [Fact]
    public void A_movie_takes_the_screen_in_its_own_shape_while_the_stage_rests()
    {
        Begin();
        effect.FullMovie!.Texture = Texture.White;
        effect.BeginFullMovie(1);
        Loop.Step();
        // A shape of 1 makes the movie a square as high as the screen. Its left edge is half the
        // height from the middle: 4 pixels inside are white, 4 outside black.
        using (var screen = Screen.Capture())
            Assert.Equal(
                (255, 0), (screen.GetPixel(screen.Width / 2 - screen.Height / 2 + 4, 9).Red,
                    screen.GetPixel(screen.Width / 2 - screen.Height / 2 - 4, 9).Red));
        Assert.False(effect.OpaqueCamera.Enabled || effect.TransparentCamera.Enabled);
        effect.EndFullMovie();
        Assert.True(effect.OpaqueCamera.Enabled && effect.TransparentCamera.Enabled && !effect.FullMovie.Object.Active);
    }

    [Fact]
    public void Further_cameras_draw_only_while_somebody_shows_their_picture()
    {
        Begin();
        Add(3, new(0, 1, 0, 0));
        var other = new Template("""
            <Object id="camera"> <Camera Depth="-5" CullingMask="Default" /> <LiveSubCameraEffect _camera="#camera" CullingMask="Default" _defaultResolutionHeight="90" /> </Object>
            """, "camera").Instantiate().Get<LiveSubCameraEffect>()!;
        // Show asks for the next frame only, so whoever wants a moving picture has to call it
        // again for every frame.
        var picture = other.Show()!;
        Loop.Step();
        // The height of 90 is meant for a stage of 720 lines, so at 64 it is 90 * 64 / 720 = 8. At
        // the 128 lines set below it becomes 16.
        Assert.Equal((14, 8), (picture.Width, picture.Height));
        Assert.Equal(new(0, 1, 0, 0), picture.ReadPixel(7, 4));
        // The red square is nearer and would cover the green one if the camera drew again. Green
        // shows that the old picture was kept, first without a request, then with the effect
        // switched off.
        Add(2, new(1, 0, 0, 0));
        Loop.Step();
        Assert.Equal(new(0, 1, 0, 0), picture.ReadPixel(7, 4));
        other.Show();
        other.IsEnabled = false;
        Loop.Step();
        Assert.Equal(new(0, 1, 0, 0), picture.ReadPixel(7, 4));
        effect.Initialize(new() { Resolution = 128, OpaqueMsaa = 1, TransparentMsaa = 1 });
        Assert.Equal(16, other.RenderTexture!.Height);
    }

    [Fact]
    public void Parts_of_the_picture_can_be_recorded()
    {
        Begin();
        Add(3, new(.5f, .25f, 0, 0));
        // At 9.2 the square, 9 wide to either side, begins at .2. It leaves the middle pixel free
        // and covers the right edge.
        Add(2, new(0, 0, .25f, 0), Layers.LiveTransparent).Transform.Position = new(9.2f, 0, 2);
        var camera = effect.OpaqueCamera;
        var recorders = new Template(
            "<Object> <OpaqueRecorder /> <DepthNormalRecorder /> <TransparentRecorder enabled='false' /> </Object>", "recorders")
                .Instantiate();
        AssertColor(new Color(.5f, .25f, 0).ToGamma(), Middle());
        int middle = effect.Resolution.Width / 2;
        Assert.Equal(new(.5f, .25f, 0, 0), ((RenderTexture)recorders.Get<OpaqueRecorder>()!.Texture!).ReadPixel(middle, 32));
        // Depth is recorded linearly, as the share of the way from the near to the far plane; the
        // square stands at 3.
        Assert.Equal(
            (3 - camera.Near) / (camera.Far - camera.Near),
            ((RenderTexture)recorders.Get<DepthNormalRecorder>()!.Texture!).ReadPixel(middle, 32).X, 1e-4f);
        // While this recorder is on, the finished picture shows transparent things on black: the
        // solid square vanishes from the middle, and the right edge has the blue light alone.
        recorders.Get<TransparentRecorder>()!.Enabled = true;
        AssertColor(Color.Black, Middle());
        AssertColor(new Color(0, 0, .25f).ToGamma(), effect.RenderTexture.ReadPixel(effect.Resolution.Width - 2, 32));
    }
}
