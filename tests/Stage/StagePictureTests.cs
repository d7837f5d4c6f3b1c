using DALU2.Live;
using Engine;
using Tests.Engine.Graphics;
using Xunit;

namespace Tests.Stage;

public sealed class StagePictureTests : GraphicsTest
{
    /// <summary>Alpha says whether it is a performer.</summary>
    static readonly Shader Plain = new("Plain thing", """
        #property vector _Light 1 1 1 0
        #cull Off
        #pass Surface
        #vertex
        void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main() { result = _Light; }
        """);

    static readonly Mesh Square = NewSquare();

    readonly LiveMainCameraEffect effect;

    public StagePictureTests()
    {
        Content.ShipViews();
        const string markup = """
            <Object>
              <LiveApplication />
              <LiveMainCameraEffect _spaceEffect="#parts" _bloomEffect="#parts" _dofEffect="#parts" _opaqueCamera="#solid" _transparentCamera="#clear" _performerCamera="#performers" _fullMovie="#movie" />
              <Object id="parts"> <LiveSpaceEffect _camera="#solid" /> <LiveBloomEffect _colorGradingEffect="#parts" /> <LiveColorGradingEffect /> <LiveDofEffect _camera="#solid" /> </Object>
              <Object id="solid"> <Camera CullingMask="Default" ClearColor="00000000" /> </Object>
              <Object id="performers"> <Camera Depth=".5" CullingMask="Character" ClearColor="00000000" /> </Object>
              <Object id="clear"> <Camera Depth="1" CullingMask="LiveTransparent" ClearMode="Nothing" /> </Object>
              <Object> <InterfaceLayer /> <Image id="movie" fill="0" active="false" /> </Object>
            </Object>
            """;
        effect = new Template(markup, "stage").Instantiate().Find<LiveMainCameraEffect>()!;
        foreach (string name in (string[])["_StageGain", "_SoftStage", "_SideCalm", "_Vignette", "_SunHaze"]) Shader.Globals.Remove(name);
    }

    static Mesh NewSquare()
    {
        var mesh = new Mesh { Positions = [new(-9, -9, 0), new(-9, 9, 0), new(9, 9, 0), new(9, -9, 0)], Indices = [0, 1, 2, 0, 2, 3] };
        mesh.Changed();
        return mesh;
    }

    void Begin(int samples = 1, float characterScale = 0)
    {
        effect.Initialize(new()
        {
            Quality = QualityType.FittingRoom, Resolution = 64, OpaqueMsaa = samples, TransparentMsaa = 1, CharacterScale = characterScale, Brightness = 1,
        });
        LiveApplication.Instance.Initialize(effect.QualitySetting, effect.OpaqueCamera);
    }

    static MeshRenderer Add(float distance, Vector4 light, int layer = Layers.Default)
    {
        var renderer = new SceneObject("Square") { Layer = layer }.Add<MeshRenderer>();
        (renderer.Mesh, renderer.Materials, renderer.Transform.Position) = (Square, [new(Plain)], new(0, 0, distance));
        renderer.Values.Set("_Light", light);
        return renderer;
    }

    Vector4 Middle()
    {
        Loop.Step();
        return effect.RenderTexture.ReadPixel(effect.Resolution.Width / 2, 32);
    }

    [Theory]
    [InlineData(1, 0)]
    [InlineData(4, 0)]
    [InlineData(1, 2)]
    [InlineData(1, 1.5f)]
    public void Things_stand_before_a_performer_or_behind_him(int samples, float characterScale)
    {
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
        effect.UpdateCameraTarget((float)screenWidth / screenHeight);
        Assert.Equal((width, height), effect.Resolution);
        Assert.Equal((width, height), (effect.RenderTexture.Width, effect.RenderTexture.Height));
    }

    [Fact]
    public void Whoever_shows_the_stage_keeps_it_when_the_window_changes()
    {
        Begin();
        Add(3, new(0, 1, 0, 1));
        var (shown, recorder) = (effect.RenderTexture, new SceneObject("Recorder").Add<DepthNormalRecorder>());
        Middle();
        var recorded = (RenderTexture)recorder.Texture!;
        effect.OpaqueCamera.Enabled = false;
        effect.UpdateCameraTarget(4f / 3);
        // Even while the stage rests.
        AssertColor(new(0, 1, 0), shown.ReadPixel(80, 32));
        effect.OpaqueCamera.Enabled = true;
        Loop.Step();
        AssertColor(new(0, 1, 0), shown.ReadPixel(80, 32));
        Assert.Equal((84, 84), (shown.Width, recorded.Width));
        Assert.InRange(recorded.ReadPixel(80, 32).X, .01f, .1f);
    }

    [Fact]
    public void A_guests_faulty_pass_takes_nothing_away()
    {
        Begin();
        effect.AddCustomPostEffect((_, _, _) => throw new InvalidOperationException("A guest's mistake."));
        Add(3, new(1, 0, 0, 1));
        AssertColor(new(1, 0, 0), Middle());
    }

    [Fact]
    public void Grading_changes_what_it_is_told_and_nothing_else()
    {
        Begin();
        Add(3, new(.25f, .1f, .02f, 0));
        var plain = Middle();
        var grading = effect.Object.Find<LiveColorGradingEffect>()!;
        grading.SetSetting(new() { IsEnabled = true });
        AssertColor(Color.FromVector(plain), Middle(), tolerance: 3);
        grading.SetSetting(new() { IsEnabled = true, postExposure = 1 });
        AssertColor(new Color(.5f, .2f, .04f).ToGamma(), Middle(), tolerance: 4);
        grading.SetSetting(new() { IsEnabled = true, Saturation = -100 });
        var grey = Middle();
        Assert.Equal(grey.X, grey.Z, .012f);
        // What is too bright to be seen comes back.
        var lamp = Add(2, new(4, 2, .4f, 0));
        grading.SetSetting(new() { IsEnabled = true, postExposure = -2 });
        AssertColor(new Color(.93f, .5f, .1f).ToGamma(), Middle(), tolerance: 4);
        lamp.Object.Active = false;

        // A show may do the same for a while.
        var timeline = new TimelineAsset();
        var track = timeline.Add<ColorGradingEffectTimelineTrack>("");
        track.AddClip(new ColorGradingEffectTimelineClip { Setting = new() { IsEnabled = true, postExposure = 1 } }, 0, 1);
        var director = new SceneObject("show").Add<Director>();
        director.Asset = timeline;
        director.Bind(track, grading);
        director.Evaluate();
        AssertColor(new Color(.5f, .2f, .04f).ToGamma(), Middle(), tolerance: 4);
    }

    [Fact]
    public void What_is_out_of_focus_blurs_and_what_is_in_focus_stays_sharp()
    {
        Begin();
        var stripe = Add(2, new(1, 1, 1, 0));
        stripe.Transform.LocalScale = new(.005f, 1, 1);
        Add(30, new(0, 0, 0, 0)).Transform.LocalScale = new(9);
        var lens = effect.Object.Find<LiveDofEffect>()!;
        DofSetting focus = new() { IsBgEnabled = true, OverrideFocusDistance = true, FocusDistance = 2, OverrideFocalLength = true };
        lens.SetDofSetting(focus);
        float sharp = Middle().X;
        lens.SetDofSetting(focus with { FocusDistance = .4f });
        Assert.True(Middle().X < sharp * .8f, $"{Middle().X} against {sharp}");
    }

    [Fact]
    public void Haze_and_coloured_light_lie_in_the_depth_of_the_stage()
    {
        Begin();
        Add(3, new(.25f, .25f, .25f, 0));
        var space = effect.Object.Find<LiveSpaceEffect>()!;
        var light = new Color(.5f, 0, 0).ToGamma();
        FlareSetting before = new() { Depth = 1, Range = 1, Color1 = light }, behind = new() { Depth = 3.5f, Range = 1, Color1 = light };
        var haze = new HeightFogSettingType { Color = light, Boundary2Enabled = true, Boundary2 = new() { Axis = AxisType.Z, Min = 1, Max = 2 } };
        foreach (var (show, seen) in new (Action<bool>, Vector3)[]
        {
            (isOn => (space.IsFogEnabled, space.FogSetting) = (isOn, before), new(.5f, 0, 0)),
            (isOn => (space.IsFogEnabled, space.FogSetting) = (isOn, behind), new(.25f)),
            (isOn => (space.IsBackFlareEnabled, space.BackFlareSetting) = (isOn, before), new(.75f, .25f, .25f)),
            (isOn => (space.IsScreenEffectEnabled, space.ScreenEffectFlareSetting) = (isOn, before), new(.625f, .25f, .25f)),
            (isOn => (space.IsOverlayEnabled, space.OverlaySetting) = (isOn, before), new(.5f, 0, 0)),
            // One metre of haze lets 1 / e through.
            (isOn => (space.IsHeightFogEnabled, space.HeightFogSetting) = (isOn, haze), new(.408f, .092f, .092f)),
        })
        {
            show(true);
            space.Initialize();
            AssertColor(new Color(seen.X, seen.Y, seen.Z).ToGamma(), Middle(), tolerance: 2);
            show(false);
            space.Initialize();
        }
        AssertColor(new Color(.25f, .25f, .25f).ToGamma(), Middle());
    }

    [Fact]
    public void A_movie_takes_the_screen_in_its_own_shape_while_the_stage_rests()
    {
        Begin();
        effect.FullMovie!.Texture = Texture.White;
        effect.BeginFullMovie(1);
        Loop.Step();
        using (var screen = Screen.Capture())
            Assert.Equal((255, 0), (screen.GetPixel(screen.Width / 2 - screen.Height / 2 + 4, 9).Red, screen.GetPixel(screen.Width / 2 - screen.Height / 2 - 4, 9).Red));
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
        var picture = other.Show()!;
        Loop.Step();
        Assert.Equal((14, 8), (picture.Width, picture.Height));
        Assert.Equal(new(0, 1, 0, 0), picture.ReadPixel(7, 4));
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
        Add(2, new(0, 0, .25f, 0), Layers.LiveTransparent).Transform.Position = new(9.2f, 0, 2);
        var camera = effect.OpaqueCamera;
        var recorders = new Template("<Object> <OpaqueRecorder /> <DepthNormalRecorder /> <TransparentRecorder enabled='false' /> </Object>", "recorders").Instantiate();
        AssertColor(new Color(.5f, .25f, 0).ToGamma(), Middle());
        int middle = effect.Resolution.Width / 2;
        Assert.Equal(new(.5f, .25f, 0, 0), ((RenderTexture)recorders.Get<OpaqueRecorder>()!.Texture!).ReadPixel(middle, 32));
        Assert.Equal((3 - camera.Near) / (camera.Far - camera.Near), ((RenderTexture)recorders.Get<DepthNormalRecorder>()!.Texture!).ReadPixel(middle, 32).X, 1e-4f);
        recorders.Get<TransparentRecorder>()!.Enabled = true;
        AssertColor(Color.Black, Middle());
        AssertColor(new Color(0, 0, .25f).ToGamma(), effect.RenderTexture.ReadPixel(effect.Resolution.Width - 2, 32));
    }

    [Theory]
    [InlineData(720, 576, 384)]
    [InlineData(540, 432, 288)]
    public void Shadows_in_the_spot_light_soften(int height, int shadowWidth, int shadowHeight)
    {
        effect.Initialize(new() { Resolution = height, OpaqueMsaa = 1, TransparentMsaa = 1 });
        var source = new Template("<Object> <Camera enabled='false' IsOrthographic='true' CullingMask='Character' /> <SpotLightShadowSource /> </Object>", "light").Instantiate().Get<SpotLightShadowSource>()!;
        // It covers the left half.
        Add(3, Vector4.One, Layers.Character).Transform.Position = new(-9, 0, 3);
        source.SetCameraEnabled(true);
        Assert.Equal((0, 1, 0, 0), Shadow());
        source.SetBlur(true, 2, 0, .5f, 0, 0, 4);
        var (_, left, edge, right) = Shadow();
        Assert.Equal((1, 0), (left, right));
        Assert.InRange(edge, .2f, .5f);
        source.SetBlur(false, 0, 0, 0, 0, 0, 0);
        Assert.Equal((0, 1, 0, 0), Shadow());

        (int Wrong, float Left, float Edge, float Right) Shadow()
        {
            Loop.Step();
            var texture = (RenderTexture)source.Texture!;
            int middle = texture.Width / 2, row = texture.Height / 2;
            return (Math.Abs(texture.Width - shadowWidth) + Math.Abs(texture.Height - shadowHeight), texture.ReadPixel(middle - 30, row).X,
                texture.ReadPixel(middle + 1, row).X, texture.ReadPixel(middle + 30, row).X);
        }
    }

    [Fact]
    public void A_show_steers_the_picture_and_leaves_it_as_it_was_last()
    {
        Begin();
        Add(3, new(.4f, .1f, .1f, 0));
        var floor = new SceneObject("Values").Add<LiveShaderSettingManager>();
        var lens = effect.Object.Find<LiveDofEffect>()!;
        var director = new Template("""
            <Object> <Director playsOnLoad="false"> <asset> <tracks>
              <PostProcessTimelineTrack> <clips>
                <TimelineClip duration="1"> <asset> <PostProcessTimelineClip> <Setting Threshold="0" Intensity="10" /> </PostProcessTimelineClip> </asset> </TimelineClip>
                <TimelineClip start="1" duration="1"> <asset> <PostProcessTimelineClip /> </asset> </TimelineClip>
              </clips> </PostProcessTimelineTrack>
              <ColorGradingEffectTimelineTrack> <clips>
                <TimelineClip duration="1"> <asset> <ColorGradingEffectTimelineClip /> </asset> </TimelineClip>
                <TimelineClip start="1" duration="1"> <asset> <ColorGradingEffectTimelineClip> <Setting IsEnabled="true" Saturation="-100" /> </ColorGradingEffectTimelineClip> </asset> </TimelineClip>
              </clips> </ColorGradingEffectTimelineTrack>
              <DofEffectTimelineTrack> <clips>
                <TimelineClip duration="1"> <asset> <DofEffectTimelineClip> <Setting IsFgEnabled="true" /> </DofEffectTimelineClip> </asset> </TimelineClip>
                <TimelineClip start="1" duration="1"> <asset> <DofEffectTimelineClip /> </asset> </TimelineClip>
              </clips> </DofEffectTimelineTrack>
              <LiveGlobalEffectSettingTimelineTrack> <clips>
                <TimelineClip duration="1"> <asset> <LiveGlobalEffectSettingTimelineClip OverwriteReflectionCondition="true" /> </asset> </TimelineClip>
                <TimelineClip start="1" duration="1"> <asset> <LiveGlobalEffectSettingTimelineClip EnableFloorEffect="false" /> </asset> </TimelineClip>
              </clips> </LiveGlobalEffectSettingTimelineTrack>
              <LiveGlobalShaderSettingTimelineTrack> <clips>
                <TimelineClip duration="1"> <asset> <LiveGlobalShaderSettingTimelineClip ReflectionRateMultiplier="3" /> </asset> </TimelineClip>
                <TimelineClip start="1" duration="1"> <asset> <LiveGlobalShaderSettingTimelineClip /> </asset> </TimelineClip>
              </clips> </LiveGlobalShaderSettingTimelineTrack>
            </tracks> </asset> </Director> </Object>
            """, "show").Instantiate().Get<Director>()!;
        foreach (var track in director.Asset!.OutputTracks)
            director.Bind(track, track switch
            {
                PostProcessTimelineTrack => effect.Object.Find<LiveBloomEffect>(),
                ColorGradingEffectTimelineTrack => effect.Object.Find<LiveColorGradingEffect>(),
                DofEffectTimelineTrack => lens,
                _ => null,
            });
        // Small pictures never show the stage in the floor.
        Preferences.Set("StagePicture", "full");
        using var usual = R3.Disposable.Create(static () => Preferences.Delete("StagePicture"));
        (bool, bool, bool, bool, bool, float) first = (true, true, true, true, true, 3), second = (false, false, false, false, false, 1);

        director.Play();
        Assert.Equal(first, Seen());
        while (director.Time < 1.5) Loop.Step();
        Assert.Equal(second, Seen());
        director.Pause();
        lens.SetDofSetting(new() { IsBgEnabled = true });
        Loop.Step();
        Assert.True(lens.IsEnabled);
        foreach (var (time, expected) in new[] { (1.2, second), (.5, first), (2.5, second) })
        {
            director.Time = time;
            director.Evaluate();
            Assert.Equal(expected, Seen());
        }

        (bool Glows, bool IsColoured, bool IsBlurred, bool HasFloorEffect, bool IsMirrored, float Rate) Seen()
        {
            Middle();
            var color = Middle();
            return (color.X > .75f, color.X - color.Y > .1f, lens.IsEnabled, floor.IsFloorEffectEnabled, floor.IsFloorReflectionEnabled,
                Shader.Globals.GetFloat("_ReflectionRateMultiplier"));
        }
    }

    [Fact]
    public void Every_shader_of_the_game_compiles_with_all_that_it_knows()
    {
        string folder = global::Content.Repository.PathOf("content/shaders");
        using var target = new RenderTexture(8, 8, depth: true);
        foreach (string file in Directory.EnumerateFiles(folder, "*.glsl", SearchOption.AllDirectories))
        {
            string text = File.ReadAllText(file);
            string name = Path.GetRelativePath(folder, file)[..^5].Replace('\\', '/');
            // The others are included by these.
            if (name == "Character/Passes" || !text.Contains("\n#pass") && !text.Contains("\n#fullscreen") && !text.Contains("\n#include \"Character/Passes\"")) continue;
            var shader = Shader.Find(name);
            var keywords = text.Split('\n').Where(line => line.StartsWith("#keywords")).SelectMany(line => line.Split(' ')[1..]).Append("");
            foreach (string keyword in keywords)
            {
                var material = new Material(shader);
                if (keyword != "") material.Keywords[keyword.Trim()] = true;
                WarmUp.Run(material, target);
                Assert.False(shader.IsBroken, $"{name} {keyword}");
            }
        }
    }
}
