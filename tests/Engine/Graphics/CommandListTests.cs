/*
 * Checks what a command list does to a picture, whether a camera runs it at a hook point or it
 * runs alone. Most tests put coloured squares before the camera of the base class, record commands
 * and attach them, then let AssertShows render and compare one pixel. Colours are chosen so that
 * each order of steps ends in another one. A list stays attached and recorded between renderings,
 * so several tests change the scene, a material or the list itself and render again.
 */
using Gallery;

namespace Tests.Engine.Graphics;

public sealed class CommandListTests : PictureTest
{
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void A_second_camera_goes_on_behind_and_before_what_the_first_has_drawn(int samples)
    {
        var exhibit = new DepthHandOver();
        Loop.Wait(exhibit.Build());
        exhibit.First.Target = new(64, 36, depth: true, samples: samples);
        // With the parent standing still, the local z set below alone decides whether the moon is
        // behind or in front.
        exhibit.Moon.Parent!.Object.Get<Transforms.Spin>()!.Speed = 0;
        // The planet is red, the moon yellow.
        foreach (var (place, isMoonSeen) in new[] { (2, false), (-2, true) })
        {
            exhibit.Moon.LocalPosition = new(0, 0, place);
            Loop.Step();
            var seen = exhibit.Second.Target!.ReadPixel(320, 180);
            // Red and yellow both have red in them, so this only proves that something was drawn;
            // the green on the next line tells the moon from the planet.
            Assert.True(seen.X > .3f);
            Assert.Equal(isMoonSeen, seen.Y > .3f);
        }
    }

    [Fact]
    public void Lists_run_in_the_order_of_attachment_and_a_failing_one_stops_nobody()
    {
        AddSquare(1, Red);
        var lines = new List<string>();
        CommandList Clearing(Color color)
        {
            var commands = new CommandList();
            commands.ClearTarget(color, depth: false);
            return commands;
        }
        // Copying from a name that no command has rented makes this list fail when it runs, not
        // while it is recorded.
        var failing = new CommandList("Broken list");
        failing.Copy("_NeverRented", CommandTexture.CameraTarget);
        var last = Clearing(Blue);
        Camera.Attach(HookPoint.AfterOpaque, Clearing(Green));
        Camera.Attach(HookPoint.AfterOpaque, failing);
        Camera.Attach(HookPoint.AfterOpaque, last);
        // Attached last, yet it runs first, because its hook point comes before the square is
        // drawn. Were it run in order of attachment, the picture would end black.
        Camera.Attach(HookPoint.BeforeOpaque, Clearing(Black));
        // Listens for a single rendering only: the broken list stays attached and runs again in
        // the next one.
        Log.Written += lines.Add;
        AssertShows(Blue);
        Log.Written -= lines.Add;
        Assert.StartsWith("Error: \"Broken list\" failed.", Assert.Single(lines));
        Camera.Detach(HookPoint.AfterOpaque, last);
        AssertShows(Green);
        Camera.DetachAll(HookPoint.AfterOpaque);
        // The black list is still attached, but the square is drawn over what it clears.
        AssertShows(Red);
    }

    [Fact]
    public void Temporary_textures_go_through_several_passes_with_values_of_the_moment()
    {
        AddSquare(1, Red);
        // Each pass moves the channels on by one: red (1, 0, 0) becomes blue (0, 0, 1) in the
        // small texture, and that becomes green (0, 1, 0) on the way back. A skipped pass would
        // leave blue or red. Multiplying by 0.0 lets the shader sample the rented texture by its
        // name without changing the result.
        var swap = new Material(new Shader("Swap", """
            #property texture _MainTex Black
            #fullscreen
            uniform sampler2D _Half;
            uniform float _Share;
            void main() { result = texture(_MainTex, uv).gbra * _Share + texture(_Half, uv) * 0.0; }
            """));
        swap.Set("_Share", 1f);
        var commands = new CommandList();
        commands.RentTexture("_Half", 8, 8);
        commands.FullScreen(CommandTexture.CameraTarget, "_Half", swap);
        commands.FullScreen("_Half", CommandTexture.CameraTarget, swap);
        commands.ReturnTexture("_Half");
        Camera.Attach(HookPoint.BeforeImageEffects, commands);
        AssertShows(Green);
        // The list is not recorded again, so it has to read the material when it runs. Two passes
        // at one half leave .25 of the light, which the target stores as gamma.
        swap.Set("_Share", .5f);
        AssertShows(new Color(0, .25f, 0).ToGamma());
    }

    /// <summary>
    /// At 10 metres the square covers only the middle of the picture. At half a metre, turned by 80
    /// degrees, its near edge lies at .5 - 1.5 * sin 80°, about -.98, which is behind the camera,
    /// so no smaller area can be relied on.
    /// </summary>
    [Theory]
    [InlineData(10, 0, false)]
    // Who reaches past the viewer may be anywhere in the picture.
    [InlineData(.5f, 80, true)]
    public void A_pass_can_keep_to_where_a_camera_drew_something(float distance, float angle, bool fillsAll)
    {
        var square = AddSquare(distance, Red);
        square.Transform.LocalAngles = new(0, angle, 0);
        var fill = new Material(new Shader("Fill", """
            #fullscreen
            void main() { result = vec4(0.0, 1.0, 0.0, 1.0); }
            """));
        var commands = new CommandList();
        commands.FullScreen(CommandTexture.None, CommandTexture.CameraTarget, fill, within: Camera);
        Camera.ClearColor = Blue;
        Camera.Attach(HookPoint.AfterEverything, commands);
        AssertShows(Green);
        AssertColor(fillsAll ? Green : Blue, Target.ReadPixel(1, 1));
        // Another can take all the rest.
        commands.Clear();
        // The list is still attached after being cleared, so recording anew is enough. This pass
        // spares the area that the one before filled, and the middle keeps the square's red.
        commands.FullScreenAround(Camera, CommandTexture.None, CommandTexture.CameraTarget, fill);
        AssertShows(Red);
        // One point near each side of the picture. Where the area is the whole picture, nothing is
        // left around it and none of them turns green.
        foreach (var (x, y) in new[] { (1, 8), (14, 8), (8, 1), (8, 14) }) Assert.Equal(!fillsAll, Target.ReadPixel(x, y).Y > .5f);
        commands.Clear();
        commands.FullScreen(CommandTexture.None, CommandTexture.CameraTarget, fill, within: Camera);
        // So may whatever earlier passes draw.
        Camera.Attach(HookPoint.BeforeImageEffects, new());
        // Even an empty list at an earlier hook point widens the area to the whole picture, so the
        // corner is now green in both cases.
        AssertShows(Green);
        AssertColor(Green, Target.ReadPixel(1, 1));
        // Nothing is held back afterwards.
        Drawing.Clear(Target, Red);
        AssertColor(Red, Target.ReadPixel(1, 1));
    }

    [Fact]
    public void A_list_alone_draws_renderers_as_they_stand()
    {
        var square = AddSquare(50, Red);
        square.Enabled = false;
        // The slot's value goes before the material's red, so green below proves that it was used.
        square.SlotValues(0).Set("_Color", Green);
        var commands = new CommandList();
        commands.SetTarget(Target);
        commands.ClearTarget(Blue);
        commands.SetView(Camera.View, Camera.Projection);
        commands.DrawRenderer(square, 0);
        commands.Run();
        // At 50 metres the square is too small to reach this pixel near the edge.
        AssertColor(Blue, Target.ReadPixel(8, 1));
        square.Transform.Position = new(0, 0, 1);
        commands.Run();
        // The list was recorded before the move and follows it; that the renderer is disabled does
        // not matter to it.
        AssertColor(Green, Target.ReadPixel(8, 1));
        square.Object.DestroyNow();
        // A destroyed renderer is passed over, while the rest of the list still runs and clears to
        // blue.
        commands.Run();
        AssertColor(Blue, Target.ReadPixel(8, 1));
    }

    [Fact]
    public void A_limit_ends_with_its_target()
    {
        var commands = new CommandList();
        commands.SetTarget(Target);
        commands.ClearTarget(Blue);
        // The left half of 16 pixels is columns 0 to 7, so 7 and 8 are the neighbours on both
        // sides of the border. Clearing keeps to the limit as well.
        commands.Limit(new(0, 0, .5f, 1));
        commands.ClearTarget(Red);
        commands.Run();
        AssertColor(Red, Target.ReadPixel(7, 8));
        AssertColor(Blue, Target.ReadPixel(8, 8));
        Drawing.Clear(Target, Green);
        AssertColor(Green, Target.ReadPixel(8, 8));
    }
}
