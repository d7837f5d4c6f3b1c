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
              <LiveMainCameraEffect _spaceEffect="#parts" _bloomEffect="#parts" _dofEffect="#parts" _opaqueCamera="#solid" _transparentCamera="#clear" />
              <Object id="parts"> <LiveSpaceEffect _camera="#solid" /> <LiveBloomEffect _colorGradingEffect="#parts" /> <LiveColorGradingEffect /> <LiveDofEffect _camera="#solid" /> </Object>
              <Object id="solid"> <Camera CullingMask="Default" ClearColor="00000000" /> </Object>
              <Object id="clear"> <Camera Depth="1" CullingMask="LiveTransparent" ClearMode="Nothing" /> </Object>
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

    void Begin(int samples = 1) => effect.Initialize(new() { Resolution = 64, OpaqueMsaa = samples, TransparentMsaa = 1, Brightness = 1 });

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
        return effect.RenderTexture!.ReadPixel(effect.Resolution.Width / 2, 32);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void Transparent_things_meet_the_depth_of_solid_ones(int samples)
    {
        Begin(samples);
        Add(3, new(.5f, .5f, .5f, 1));
        var light = Add(4, new(0, 0, 1, 0), Layers.LiveTransparent);
        AssertColor(new(188 / 255f, 188 / 255f, 188 / 255f), Middle());
        light.Transform.Position = new(0, 0, 2);
        AssertColor(new(0, 0, 1), Middle() with { W = 1 }, tolerance: 8);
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
        Assert.Equal((width, height), (effect.RenderTexture!.Width, effect.RenderTexture.Height));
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
        Add(3, new(.25f, .1f, .02f, 1));
        var plain = Middle();
        var grading = effect.Object.Find<LiveColorGradingEffect>()!;
        grading.SetSetting(new() { IsEnabled = true });
        AssertColor(Color.FromVector(plain), Middle(), tolerance: 3);
        grading.SetSetting(new() { IsEnabled = true, postExposure = 1 });
        AssertColor(new Color(.5f, .2f, .04f).ToGamma(), Middle(), tolerance: 4);
        grading.SetSetting(new() { IsEnabled = true, Saturation = -100 });
        var grey = Middle();
        Assert.Equal(grey.X, grey.Z, .012f);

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
