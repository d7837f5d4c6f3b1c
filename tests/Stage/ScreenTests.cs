/*
 * Draws the stage's screens, floors, domes and lit things into small render targets and reads
 * single pixels back, beside a few checks of plain calculations. Most tests build a scene from
 * markup, give a layer a film or picture, run a frame with Loop.Step and then look at the camera's
 * target or the mixture. Mixture and At serve the composite view, Filmed serves screens seen by a
 * camera, and Thing serves stage objects. A layer's setting has to be in place before the frame
 * that is to show it.
 */
using DALU2;
using DALU2.Live.ColorV2;
using Tests.Engine.Graphics;

namespace Tests.Stage;

/// <summary>What screens of the stage show.</summary>
public sealed class ScreenTests : GraphicsTest
{
    /// <summary>
    /// Red is the lowest byte and alpha the highest, so on a little-endian machine the bytes lie in
    /// memory as red, green, blue, alpha, the order in which Picture hands them over.
    /// </summary>
    const uint Red = 0xFF0000FF, Green = 0xFF00FF00, Blue = 0xFFFF0000, White = 0xFFFFFFFF;

    public ScreenTests() => Content.ShipViews();

    /// <summary>
    /// One row, as wide as there are pixels. Nearest filtering keeps neighbours from running into
    /// each other when the row is stretched over a larger picture.
    /// </summary>
    static Texture Picture(params uint[] pixels) =>
        new(pixels.Length, 1, TextureFormat.Color, System.Runtime.InteropServices.MemoryMarshal.AsBytes<uint>(pixels)) { Filter = TextureFilter.Nearest };

    /// <summary>Red, green and blue, a second each.</summary>
    static TextureMovieSetting Film() => new()
    {
        TextureMovieAsset = new()
        {
            Texture = Picture(Red, Green, Blue), TextureWidth = 3, TextureHeight = 1,
            CellWidth = 1, CellHeight = 1, ShrinkEdge = 0, CellCount = 3, Fps = 1,
        },
    };

    /// <summary>
    /// The film is the first layer and the picture the second, above it. There is no mesh here: the
    /// result is read from the view's own texture.
    /// </summary>
    static SceneObject Mixture() => new Template("""
        <Object id="screen">
          <CameraCallbackManager />
          <Camera />
          <TextureMovieLayer />
          <UvAnimationLayer />
          <ScreenCompositeView _shader="Stage/Composite" textureSize="8, 8" _textureMovieLayer1="#screen" _uvAnimationLayer2="#screen" />
        </Object>
        """, "screen").Instantiate();

    /// <summary>
    /// Makes the target on the first call and keeps it for later ones, runs a frame, then reads
    /// column x of the fifth row of the 8 by 8 mixture. Alpha is dropped.
    /// </summary>
    static Color At(SceneObject screen, int x)
    {
        screen.Get<Camera>()!.Target ??= new(8, 8);
        Loop.Step();
        var pixel = ((RenderTexture)screen.Get<ScreenCompositeView>()!.Texture).ReadPixel(x, 4);
        return new(pixel.X, pixel.Y, pixel.Z);
    }

    /// <summary>
    /// At one cell a second, 1.5 s gives cell 1 and 3 s wraps to cell 0. Offsets wrap as well: -1
    /// leads to cell 2, and 4 to cell 1 even when the speed is 0. Backwards from cell 2, an offset
    /// of 2 gives 4 and so cell 1.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0, Red)]
    [InlineData(1.5f, 1, 0, Green)]
    [InlineData(3, 1, 0, Red)]
    [InlineData(0, 1, -1, Blue)]
    [InlineData(0, 0, 4, Green)]
    // Backwards from the last cell; with an offset, numbers beyond the film still show it.
    [InlineData(0, -1, 0, Blue)]
    [InlineData(.5f, -1, 0, Green)]
    [InlineData(0, -1, 2, Green)]
    public void Films_show_a_cell_for_each_time(float time, float speed, int offset, uint color)
    {
        var screen = Mixture();
        var film = Film();
        (film.Speed, film.FrameOffset) = (speed, offset);
        film.Play(time, 0);
        screen.Get<TextureMovieLayer>()!.Set(film);
        // Takes the packed colour apart byte by byte; the shift binds tighter than the mask, so
        // for Green (color >> 8) & 255 is 255.
        AssertColor(new((color & 255) / 255f, (color >> 8 & 255) / 255f, (color >> 16 & 255) / 255f), At(screen, 4).Vector);
    }

    [Fact]
    public void Cells_lie_in_rows_from_the_upper_left_corner()
    {
        // Four cells fit in a row of 512 pixels, so an offset of 3 begins at the last cell of the
        // first row.
        var film = new LiveTextureMovieAsset { TextureWidth = 512, TextureHeight = 512, CellWidth = 128, CellHeight = 128, CellIndexOffset = 3, CellCount = 4 };
        var cells = new List<Vector4>();
        LiveTextureMovieUtil.CalcCellUVs(film, cells);
        // A cell of 128 pixels loses one on each side, which leaves 126. ShrinkEdge is not set
        // here; Film sets it to 0, as its cells are one pixel wide and would vanish.
        const float edge = 1 / 512f, size = 126 / 512f;
        // The last of the first row, then the first three of the second.
        Assert.Equal([new(.75f + edge, .75f + edge, size, size), new(edge, .5f + edge, size, size), new(.25f + edge, .5f + edge, size, size),
            new(.5f + edge, .5f + edge, size, size)], cells);
        // Number 6 wraps to 2 among four cells, and the offset makes it cell 5 of the sheet:
        // second row, second column. V grows upwards, so the top is at .75 and the bottom at .5.
        Assert.Equal(
            (new(.25f + edge, .75f - edge), new(.5f - edge, .5f + edge)),
            (LiveTextureMovieUtil.CalcUV(film, 6).TopLeft, LiveTextureMovieUtil.CalcUV(film, 6).BottomRight));
    }

    [Fact]
    public void An_older_screen_says_once_what_it_cannot_show()
    {
        var faults = new List<string>();
        Log.Written += faults.Add;
        var floor = new Template(
            """<Object id="floor"> <MeshRenderer /> <LiveFloorScreen _shader="Stage/Wall" _renderer="#floor" /> </Object>""", "floor")
                .Instantiate().Get<LiveFloorScreen>()!;
        for (int i = 0; i < 3; i++) floor.Show(Film());
        // The event is static and would go on filling the list during other tests. Two delegates
        // for the same method of the same list are equal, so this finds the one added above.
        Log.Written -= faults.Add;
        Assert.Contains("TextureMovieSetting", Assert.Single(faults));
    }

    [Fact]
    public void Layers_cover_those_below_only_where_they_are()
    {
        var screen = Mixture();
        screen.Get<TextureMovieLayer>()!.Set(Film());
        // The picture covers the right half alone, so pixel 1 shows the film and pixel 6 shows
        // both.
        screen.Get<UvAnimationLayer>()!.Set(
            new() { Texture = Picture(White), Position = new(.5f, 0), Scale = new(.5f, 1), Color = Color.White.WithAlpha(.5f) });
        AssertColor(new(1, 0, 0), At(screen, 1).Vector);
        // Half white over red leaves red full and brings green and blue to half in linear light,
        // which is 188 of 255 once encoded as sRGB.
        AssertColor(new(1, 188 / 255f, 188 / 255f), At(screen, 6).Vector);
        // Two layers are mixed; one alone needs no mixture.
        Assert.Equal(2, screen.Get<ScreenCompositeView>()!.GetActiveLayers().Count);
        // A setting without a texture takes its layer out, so the count falls to 1 and the film's
        // layer itself is returned.
        screen.Get<UvAnimationLayer>()!.Set(new());
        Assert.Equal((1, screen.Get<TextureMovieLayer>()), screen.Get<ScreenCompositeView>()!.GetActiveLayers());
    }

    [Theory]
    [InlineData(ScreenBlendMode.Alpha)]
    [InlineData(ScreenBlendMode.Pma)]
    public void The_lowest_layer_of_a_clear_mixture_fades(ScreenBlendMode mode)
    {
        var screen = Mixture();
        screen.Get<ScreenCompositeView>()!.IsTransparent = true;
        var film = Film();
        (film.Color, film.BlendMode) = (Color.White.WithAlpha(.5f), mode);
        screen.Get<TextureMovieLayer>()!.Set(film);
        // Nothing lies beneath, so half of the red's linear light is left, again 188 of 255,
        // whichever blend mode is used.
        AssertColor(new(188 / 255f, 0, 0), At(screen, 1).Vector);
    }

    /// <summary>
    /// A square of side 1 around the origin, facing -Z, where Filmed and Thing put their cameras.
    /// </summary>
    static Mesh Square()
    {
        var mesh = new Mesh
        {
            Positions = [new(-.5f, -.5f, 0), new(-.5f, .5f, 0), new(.5f, .5f, 0), new(.5f, -.5f, 0)], Indices = [0, 1, 2, 0, 2, 3],
            Uv0 = [default, new(0, 1, 0, 0), new(1, 1, 0, 0), new(1, 0, 0, 0)], Normals = [.. Enumerable.Repeat(-Vector3.UnitZ, 4)],
        };
        // Called once the arrays are filled, before a renderer gets the mesh.
        mesh.Changed();
        return mesh;
    }

    /// <summary>
    /// Each text stops inside its last tag, so that a test can add the layers it needs and then
    /// close the tag itself. Strips also brings the handler and the renderer group that its view
    /// refers to.
    /// </summary>
    const string Strips = "<InstancedMaterialHandler /> <InstancedMaterialRendererGroup _materialHandlers='#screen' />"
        + "<LineScreenView _rendererGroup='#screen'",
        Wall = "<StandardScreenView _shader='Stage/Wall' _gridEnabled='false' _screenRenderers='#screen'",
        Surround = "<OutsideScreenView _shader='Stage/Wall' _gridEnabled='false' _screenRenderers='#screen'";

    [Theory]
    [InlineData(Strips, 1)]
    [InlineData(Strips, 2)]
    [InlineData(Strips, 3)]
    [InlineData(Wall, 1)]
    [InlineData(Wall, 2)]
    [InlineData(Surround, 1)]
    public void Layers_shine_as_much_as_they_are_opaque(string view, int layer)
    {
        var (screen, camera) = Filmed($"{view} _uvAnimationLayer{layer}='#screen' />");
        float whole = Light(1), half = Light(.5f);
        // Without this a black screen would pass, since half of nothing is nothing.
        Assert.True(whole > .2f);
        Assert.Equal(whole / 2, half, .01f);
        Assert.Equal(half, Light(.5f, ScreenBlendMode.Pma), .01f);

        // Replaces the whole setting, draws a frame and reads red near the middle. The picture is
        // white, so the value shows how much of the layer comes through.
        float Light(float alpha, ScreenBlendMode mode = ScreenBlendMode.Alpha)
        {
            screen.Get<UvAnimationLayer>()!.Set(new() { Texture = Picture(White), Color = Color.White.WithAlpha(alpha), BlendMode = mode });
            Loop.Step();
            return camera.Target!.ReadPixel(4, 4).X;
        }
    }

    [Theory]
    [InlineData("<TransparentScreenView _shader='Stage/Glass' _gridEnabled='false' _screenRenderers='#screen'")]
    [InlineData(Strips)]
    public void Screens_that_can_be_seen_through_fade_with_their_colour(string view)
    {
        var (screen, camera) = Filmed($"{view} _color='#color' _uvAnimationLayer1='#screen' /> <Object id='color'> <ColorObject /> </Object>");
        screen.Get<UvAnimationLayer>()!.Set(new() { Texture = Picture(White) });
        float whole = Light(1);
        Assert.True(whole > .2f);
        Assert.Equal(whole / 2, Light(.5f), .01f);

        // Changes just the alpha of the colour object; the picture on the layer stays opaque, so a
        // darker pixel can come from the screen's colour alone.
        float Light(float alpha)
        {
            screen.Find<ColorObject>()!.SetAlpha(alpha);
            Loop.Step();
            return camera.Target!.ReadPixel(4, 4).X;
        }
    }

    /// <summary>A screen that fills the picture of a camera.</summary>
    static (SceneObject, Camera) Filmed(string view)
    {
        var screen = new Template($"""
            <Object id="screen" LocalScale="9, 9, 1">
              <MeshRenderer /> <TextureMovieLayer /> <UvAnimationLayer />
              <Object LocalPosition="0, 0, -3"> <Camera IsOrthographic="true" OrthographicSize="1" ClearColor="000000" /> </Object>
              {view}
            </Object>
            """, "screen").Instantiate();
        screen.Get<MeshRenderer>()!.Mesh = Square();
        // Views made of strips bring a handler that needs a material. The others have none and are
        // passed over here, as they name their shader in the markup.
        screen.Get<InstancedMaterialHandler>()?.SetMaterial(new(Shader.Find("Stage/Strips")));
        var camera = screen.Find<Camera>()!;
        // Floating-point pixels keep linear light, so half the opacity reads as half the value,
        // without the sRGB curve that gives 188 in the mixtures.
        camera.Target = new(8, 8, TextureFormat.Rgba16F);
        return (screen, camera);
    }

    [Theory]
    [InlineData(Strips)]
    [InlineData(Wall)]
    public void A_drawing_without_a_table_takes_the_shows_also_after_one_that_brought_its_own(string view)
    {
        var (screen, camera) = Filmed($"{view} _textureMovieLayer1='#screen' />");
        // The film's red has X = 1 and picks the right end of a table: green in this global one,
        // blue in the film's own. More green than blue at the end shows that the film's table is
        // no longer in use.
        Shader.Globals.Set("_Tex1Lut", Picture(Red, Green));
        var film = Film();
        (film.LutMode, film.LutTexture) = (LutMode.XYtoUV, Picture(Red, Blue));
        screen.Get<TextureMovieLayer>()!.Set(film);
        // This frame draws with the film's own table, so that there is something that could be
        // left behind when it is taken away.
        Loop.Step();
        film.LutTexture = null;
        Loop.Step();
        // Globals are shared by all shaders, so the table is taken out again before the test ends.
        Shader.Globals.Remove("_Tex1Lut");
        var seen = camera.Target!.ReadPixel(4, 4);
        Assert.True(seen.Y > seen.Z, $"{seen}");
    }

    /// <summary>A square that fills the picture of a camera, which may also throw something on it.</summary>
    static (SceneObject, Camera) Thing(string view, string parts)
    {
        // A square of side 1 scaled to 2 fills exactly the two units that a camera of orthographic
        // size 1 sees, so halves of the thing are halves of the picture.
        var thing = new Template($"""
            <Object id="thing" LocalScale="2, 2, 1">
              <MeshRenderer /> <InstancedMaterialHandler /> <InstancedMaterialRendererGroup _materialHandlers="#thing" />
              <StageObjectScreenView _rendererGroups="#thing" {view} />
              <Object id="eye" LocalPosition="0, 0, -3"> <Camera IsOrthographic="true" OrthographicSize="1" ClearColor="000000" /> </Object>
              {parts}
            </Object>
            """, "thing").Instantiate();
        thing.Get<MeshRenderer>()!.Mesh = Square();
        thing.Get<InstancedMaterialHandler>()!.SetMaterial(new(Shader.Find("Stage/Thing")));
        var camera = thing.Find<Camera>()!;
        camera.Target = new(8, 8, TextureFormat.Rgba16F);
        return (thing, camera);
    }

    /// <summary>
    /// With the eye as projector the picture is thrown from where it is looked at, so it must fall
    /// on the same pixels as without one.
    /// </summary>
    [Theory]
    [InlineData("_screenProjectionCamera='#eye'")]
    [InlineData("")]
    public void Pictures_lie_on_things_as_on_screens_with_and_without_a_projector(string projector)
    {
        var (thing, camera) = Thing($"_uvAnimationLayer='#thing' {projector}", "<UvAnimationLayer />");
        // The left half.
        thing.Get<UvAnimationLayer>()!.Set(new() { Texture = Picture(White), Scale = new(.5f, 1) });
        Loop.Step();
        // Half of eight pixels: columns 0 to 3 are lit and 4 to 7 are not.
        Assert.Equal([true, true, true, true, false, false, false, false], Enumerable.Range(0, 8).Select(x => camera.Target!.ReadPixel(x, 4).X > .8f));
    }

    [Fact]
    public void Shadows_on_things_need_no_colour()
    {
        var (thing, camera) = Thing("_textureLayer2='#thing'", """
            <TextureLayer _textureSource="#lamp" />
            <Object id="lamp" LocalRotation="0, 180, 0"> <Camera ClearColor="FF0000" /> <FloorEffectSource _camera="#lamp" _blendMode="Multiply" /> </Object>
            """);
        // The lamp's camera has no Depth that would put it before the eye, so a second frame makes
        // sure that its picture is there to be used.
        Loop.Step();
        Loop.Step();
        // The lamp's picture is plain red, and multiplying by it takes away all blue.
        Assert.Equal(0, camera.Target!.ReadPixel(4, 4).Z, .01f);
        thing.Find<FloorEffectSource>()!.Enabled = false;
        Loop.Step();
        // With the source off the blue comes back, which shows that the thing was not simply
        // black.
        Assert.True(camera.Target.ReadPixel(4, 4).Z > .1f);
    }

    [Fact]
    public void A_shadow_on_a_poster_goes_with_its_light()
    {
        // A Depth of -1 lets the lamp draw before the poster's camera, so one frame is enough for
        // its shadow to be seen.
        var (poster, camera) = Filmed("""
            <TextureLayer _textureSource="#lamp" />
            <ShadowedImageView _renderer="#screen" _uvAnimationLayer="#screen" _textureLayer="#screen" />
            <Object id="lamp" LocalRotation="0, 180, 0"> <Camera Depth="-1" ClearColor="FF0000" /> <FloorEffectSource _camera="#lamp" /> </Object>
            """);
        poster.Get<MeshRenderer>()!.Materials = [new(Shader.Find("Stage/Poster"))];
        poster.Get<UvAnimationLayer>()!.Set(new() { Texture = Picture(White) });
        Loop.Step();
        float shaded = camera.Target!.ReadPixel(4, 4).X;
        poster.Find<FloorEffectSource>()!.Enabled = false;
        Loop.Step();
        float lit = camera.Target.ReadPixel(4, 4).X;
        Assert.True(shaded < lit / 2, $"{shaded}, {lit}");
    }

    [Fact]
    public void Screens_that_play_allocate_nothing_in_a_frame()
    {
        var screen = Mixture();
        var others = new Template("""
            <Object id="all">
              <MeshRenderer />
              <InstancedMaterialHandler />
              <InstancedMaterialRendererGroup _materialHandlers="#all" />
              <TextureMovieLayer />
              <UvAnimationLayer />
              <LineScreenView _rendererGroup="#all" _textureMovieLayer1="#all" _uvAnimationLayer2="#all" />
              <StandardScreenView _shader="Stage/Wall" _screenRenderers="#all" _textureMovieLayer1="#all" _uvAnimationLayer2="#all" />
            </Object>
            """, "others").Instantiate();
        others.Get<MeshRenderer>()!.Materials = [new(Shader.Find("Stage/Strips"))];
        others.Get<InstancedMaterialHandler>()!.ChangeSharedMaterial();
        others.Get<InstancedMaterialHandler>()!.InstantiateSharedMaterial();
        foreach (var film in (TextureMovieLayer[])[screen.Get<TextureMovieLayer>()!, others.Get<TextureMovieLayer>()!]) film.Set(Film());
        foreach (var picture in (UvAnimationLayer[])[screen.Get<UvAnimationLayer>()!, others.Get<UvAnimationLayer>()!])
            picture.Set(new() { Texture = Picture(White) });
        screen.Get<Camera>()!.Target = new(8, 8);
        // The first frames may create what is kept afterwards, so they run before counting begins.
        for (int i = 0; i < 5; i++) Loop.Step();
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 10; i++)
        {
            // Moves the film by a cell in each frame, so that changing pictures are measured and
            // not just a still one. Only the second object's film moves; the mixture has a Film of
            // its own.
            others.Get<TextureMovieLayer>()!.Setting!.Play(i, 0);
            Loop.Step();
        }
        // The counter covers this thread alone and is read before the assertion does its own work.
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void A_drawing_takes_the_colours_of_its_table()
    {
        var screen = Mixture();
        var film = Film();
        (film.LutMode, film.LutTexture) = (LutMode.XYtoUV, Picture(Green, Blue));
        screen.Get<TextureMovieLayer>()!.Set(film);
        // The red film has X = 1 and Y = 0, which leads to the right end of the table, blue; an X
        // of 0 would have led to green.
        AssertColor(new(0, 0, 1), At(screen, 4).Vector);
    }

    /// <summary>
    /// The index loses its fraction, 1.7 becoming 1, and is held within the list: -2 gives the
    /// first and 10 the third.
    /// </summary>
    [Theory]
    [InlineData(1.7f, 1, "second")]
    [InlineData(-2, 1, "first")]
    [InlineData(10, 2, "third")]
    public void Settings_are_chosen_by_number_or_by_the_shows_effect(float index, int effect, string expected)
    {
        string[] names = ["first", "second", "third"];
        var things = new Template("""
            <Object>
              <LiveApplication />
              <Object id="first"> <UvAnimationSettingState /> </Object> <Object id="second"> <UvAnimationSettingState /> </Object> <Object id="third"> <UvAnimationSettingState /> </Object>
              <Object id="index"> <FloatState /> </Object>
              <SwitchUvAnimationSettingBehaviour _settings="#first #second #third" _index="#index" />
              <MultiEffectUvAnimationSettingBehaviour> <_settingBehaviours>
                <SettingBehaviourWithId MultiEffectId="1" Setting="#first" /> <SettingBehaviourWithId MultiEffectId="1" Setting="#second" />
              </_settingBehaviours> </MultiEffectUvAnimationSettingBehaviour>
            </Object>
            """, "settings").Instantiate();
        // Each name gets a setting of its own, since the assertions compare by identity and not by
        // content.
        var settings = names.ToDictionary(name => name, _ => new UvAnimationSetting());
        foreach (var (name, setting) in settings) things.Transform.Find(name)!.Object.Get<UvAnimationSettingState>()!.Set(setting);
        things.Find<FloatState>()!.Set(index);
        Assert.Same(settings[expected], things.Get<SwitchUvAnimationSettingBehaviour>()!.GetSetting());
        LiveApplication.Instance.CurrentPlaySetting = new LivePlaySetting { LiveMultiEffectId = effect };
        // Two entries carry the id 1 and the earlier one wins. Effect 2 has no entry and gives
        // null.
        Assert.Same(effect == 1 ? settings["first"] : null, things.Get<MultiEffectUvAnimationSettingBehaviour>()!.GetSetting());
    }

    /// <summary>
    /// The floor is 4 by 2, so its edges lie at 2 and 1. At 0.075 beyond an edge half is left, and
    /// at 0.2 nothing. Beyond both edges the shares multiply, .5 * .5 = .25, while the height above
    /// the floor does not count.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, 1)]
    [InlineData(2, 1, 5, 1)]
    [InlineData(2.075f, 0, 0, .5f)]
    [InlineData(2.075f, 1.075f, 0, .25f)]
    [InlineData(2.2f, 0, 0, 0)]
    public void Floors_of_lamps_reach_a_hand_beyond_their_edges(float x, float y, float above, float share)
    {
        var floor = new Template(
            """<Object id="floor" LocalScale="4, 2, 1"> <MeshRenderer /> <LiveFloorScreen _shader="Stage/Wall" _renderer="#floor" _rangeTransform="#floor" /> </Object>""", "floor");
        Assert.Equal(share, floor.Instantiate().Get<LiveFloorScreen>()!.InsideRate(new(x, y, above)), 1e-4f);
    }

    [Fact]
    public void The_cells_of_a_dome_know_their_number_and_get_lower_towards_the_poles()
    {
        var mesh = new DomeShape().ToMesh();
        // 24 rows of 24 cells make 576, each with four corners and six indices of its own.
        Assert.Equal((2304, 3456), (mesh.Positions.Length, mesh.Indices.Length));
        // The first corner of the cell in row 5, column 3.
        var corner = mesh.Uv0[(5 * 24 + 3) * 4];
        // X and Y have to be divided by Z before they are used. Rows count from the middle, 5 - 12
        // = -7, and the extra .001 keeps the corner inside its cell when the number is rounded
        // down.
        Assert.Equal((3.001f, -6.999f), (MathF.Round(corner.X / corner.Z, 3), MathF.Round(corner.Y / corner.Z, 3)));
        // On a sphere of radius 1, Z is the sine of the height angle. The cells end near 85
        // degrees and do not reach the pole.
        Assert.Equal(85.051f, MathF.Asin(mesh.Positions.Max(p => p.Z)) * 180 / MathF.PI, .01f);
        Assert.All(mesh.Positions, p => Assert.Equal(1, p.Length(), 1e-5f));
    }

    [Fact]
    public void Colour_on_a_dome_reaches_over_the_beginning_of_its_circle()
    {
        var dome = new Template("""
            <Object id="dome">
              <MeshRenderer />
              <OutsideScreenView _shader="Stage/Dome" _gridEnabled="false" _screenRenderers="#dome">
                <_fadeColorSettings> <FadeColorSetting PositionX="0" RangeX="0.2" RangeY="0.2" AdditiveColor="FFFFFF" /> </_fadeColorSettings>
              </OutsideScreenView>
              <Object LocalRotation="90, 0, 0"> <Camera ClearColor="000000" /> </Object>
            </Object>
            """, "dome").Instantiate();
        var camera = dome.Find<Camera>()!;
        camera.Target = new(8, 8);
        Loop.Step();
        // The colour is centred on position 0, where the circle begins and ends. These pixels lie
        // on either side of the picture's middle, and one would stay dark if the distance did not
        // wrap round.
        float left = camera.Target.ReadPixel(2, 4).X, right = camera.Target.ReadPixel(5, 4).X;
        Assert.True(left > .5f && right > .5f, $"{left}, {right}");
    }

    [Fact]
    public void What_is_done_before_a_picture_may_draw_one_itself()
    {
        var manager = new SceneObject("callbacks").Add<CameraCallbackManager>();
        // The other camera is disabled, so the frame does not draw it by itself and it is drawn
        // only by the callback.
        Camera seen = new SceneObject("seen").Add<Camera>(), other = new SceneObject("other").Add<Camera>();
        (seen.Target, other.Target, other.Enabled) = (new(8, 8), new(8, 8), false);
        int times = 0;
        manager.Add(new(() =>
        {
            // Drawing from inside a callback must not call it again. Should that happen, the limit
            // of 5 ends the recursion, and the test fails on the count instead of running on.
            if (++times < 5) other.Render();
        }, 0, "mirror"));
        Loop.Step();
        Assert.Equal(1, times);
    }
}
