namespace Tests.Rig.Light;

/// <summary>What scenes use to light and order things without code of their own.</summary>
public sealed class SceneHelperTests : WorldTest
{
    static Mesh Points(params (Vector3 Place, Vector3 Normal)[] vertices) =>
        new() { Positions = [.. vertices.Select(v => v.Place)], Normals = [.. vertices.Select(v => v.Normal)] };

    [Fact]
    public void Meshes_that_meet_get_one_normal_there_and_a_hard_edge_within_one_stays()
    {
        Vector3 border = new(.3f, 1, -.2f), elsewhere = new(2, 0, 0), x = Vector3.UnitX, y = Vector3.UnitY, z = Vector3.UnitZ;
        var body = Points((border, x), (elsewhere, x), (elsewhere, y));
        var head = Points((border + new Vector3(.00005f, 0, 0), y), (border + new Vector3(0, .0002f, 0), z));
        var outline = Points((border, z), (-border, z));
        AverageEdgeNormals.AverageEdgeVertexNormals([body, head], [outline], .0001f);
        var between = (x + y).Normal();
        Assert.Equal([between, x, y], body.Normals);
        Assert.Equal([between, z], head.Normals);
        Assert.Equal([between, z], outline.Normals);
    }

    [Fact]
    public void A_preset_gives_lamps_of_its_names_back_what_they_had()
    {
        var lamps = new[] { "Rim Light", "Lantern" }.Select(name => new SceneObject(name).Add<SceneLight>()).ToArray();
        (lamps[0].Color, lamps[0].Intensity, lamps[0].Transform.LocalAngles) = (Color.Parse("FF8000"), 3, new(20, 30, 0));
        // Tools keep it as text.
        var kept = Markup.Read<LightingPreset>(Markup.WriteBriefly(new LightingPreset("Evening", [lamps[0].Object])), "evening");
        foreach (var lamp in lamps) (lamp.Color, lamp.Intensity, lamp.Transform.LocalAngles) = (Color.Black, 0, default);
        Assert.False(kept.AreSettingsEqual(new("", [lamps[0].Object])));
        kept.ApplyToLights(lamps.Select(lamp => lamp.Object));
        Assert.True(kept.AreSettingsEqual(new("", [lamps[0].Object])));
        Assert.Equal((Color.Black, 0), (lamps[1].Color, lamps[1].Intensity));
    }

    [Theory]
    [InlineData(-2, 50, false, 2, 50)]
    [InlineData(.05f, 50, false, .1f, 50)]
    [InlineData(1, 2000, false, 1, 1000)]
    [InlineData(3, 1, false, 3, 3.0001f)]
    [InlineData(3, 50, true, 3, 77)]
    public void A_place_moves_the_clip_planes(float x, float y, bool nearOnly, float near, float far)
    {
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Far = 77;
        var planes = new SceneObject("planes").Add<PositionToClipPlanes>();
        (planes.targetCamera, planes.applyNearOnly, planes.Transform.LocalPosition) = (camera, nearOnly, new(x, y, 0));
        Loop.Step();
        Assert.Equal((near, far), (camera.Near, camera.Far));
    }

    [Fact]
    public void A_camera_that_follows_another_sees_the_same_in_a_picture_of_another_shape()
    {
        var leader = new SceneObject("leader").Add<Camera>();
        var follower = new SceneObject("follower", leader.Transform).Add<Camera>();
        follower.Object.Add<MatchCameraToParent>();
        (leader.FieldOfView, leader.Target, follower.Target) = (35, new(64, 32), new(32, 32));
        Loop.Step();
        var thing = new Vector3(.3f, .2f, 2);
        Assert.Equal(leader.ToViewport(thing), follower.ToViewport(thing));
    }

    [Fact]
    public void A_long_shadow_is_as_fine_as_its_figure_is_small_and_rests_with_its_camera()
    {
        var scene = new Template("""
            <Object id="scene">
              <Object id="lamp" name="Lamp" />
              <Object> <Camera enabled="false" /> <ShadowCamera shadowLight="#lamp" shadowTarget="#scene" /> </Object>
              <Object name="Man"> <Animator /> <MeshRenderer /> </Object>
              <Object name="Floor"> <MeshRenderer /> </Object>
            </Object>
            """, "scene").Instantiate();
        foreach (var (renderer, reach) in scene.FindAll<MeshRenderer>().Zip([new Vector3(.4f, .9f, .3f), new(50, 0, 50)]))
        {
            renderer.Mesh = Points((-reach, default), (reach, default));
            renderer.Mesh.Changed();
        }
        Loop.Step();
        var camera = scene.Find<Camera>()!;
        Assert.Equal((true, 1.08f), (camera.Enabled, MathF.Round(camera.OrthographicSize, 3)));
        camera.Enabled = false;
        scene.Transform.Find("Lamp")!.LocalAngles = new(30, 0, 0);
        Loop.Step();
        Assert.Equal(Vector4.UnitZ, Shader.Globals.GetVector("ShadowLightDir"));
    }

    /// <summary>Scenes change like this: one comes, then the other goes.</summary>
    [Fact]
    public void Lamps_and_long_shadows_stay_when_the_scene_before_theirs_goes()
    {
        var scene = new Template("""
            <Object id="scene"> <SceneLightToShaderController /> <Camera /> <ShadowCamera shadowLight="#scene" shadowMapResolution="8" /> </Object>
            """, "scene");
        var before = scene.Instantiate();
        Loop.Step();
        scene.Instantiate();
        before.DestroyNow();
        Loop.Step();
        Assert.Equal((true, true), (Shader.GlobalKeywords["SCENE_LIGHTS"], Shader.GlobalKeywords[ShadowCamera.Keyword]));
    }

    [Theory]
    [InlineData("Hair 5", 5)]
    [InlineData("Body 1\r\nHAIR\t-3 remark", -3)]
    [InlineData("Hair  5", 0)]
    [InlineData("Hair much", 0)]
    public void A_text_orders_renderers(string text, int order)
    {
        var root = new SceneObject("root");
        var hair = new SceneObject("hair", root.Transform).Add<MeshRenderer>();
        SetRenderOrder.SetSortingOrder(root, text);
        Assert.Equal(order, hair.SortingOrder);
    }

    [Fact]
    public void A_timeline_colours_all_edges_of_light_and_leaves_them_so()
    {
        var rim = new SceneObject("rim").Add<ColorMultiplyParameter>();
        var timeline = new TimelineAsset();
        var track = timeline.Add<RimLightControlTrack>("rim");
        track.AddClip(new RimLightControlAsset { color = Color.Parse("FF8000"), intensity = 2 }, 0, .2);
        var director = rim.Object.Add<Director>();
        director.Asset = timeline;
        director.Bind(track, rim);
        director.Play();
        for (int i = 0; i < 30; i++) Loop.Step();
        Assert.Equal((Color.Parse("FF8000"), 2), (rim.color, rim.intensity));
    }

    [Fact]
    public void A_fade_ends_in_its_colour_and_says_so_once()
    {
        var curtain = new SceneObject("curtain").Add<SpriteRenderer>();
        curtain.Color = Color.Parse("FF8000");
        var fade = curtain.Object.Add<FadeEffect>();
        Assert.Equal(curtain.Color, fade.Color);
        int ends = 0;
        fade.OnFadeComplete = () => ends++;
        fade.FadeToColor(Color.Black, 0);
        Assert.Equal((0, true, 1), (ends, curtain.Enabled, fade.Alpha));
        fade.FadeToAlpha(0, .5f);
        for (int i = 0; i < 20; i++) Loop.Step();
        Assert.InRange(fade.Alpha, .2f, .5f);
        for (int i = 0; i < 20; i++) Loop.Step();
        Assert.Equal((1, false, 0), (ends, curtain.Enabled, fade.Alpha));
    }

    [Fact]
    public void A_spot_lies_under_a_figure_as_long_as_there_is_one()
    {
        var spot = new SceneObject("spot").Add<MeshRenderer>();
        var root = new SceneObject("root");
        spot.Object.Add<BlobShadow>().rootObject = root;
        Loop.Step();
        Assert.False(spot.Enabled);
        new SceneObject("Hips", new SceneObject("man", root.Transform).Transform).Transform.Position = new(2, 1, 3);
        Loop.Step();
        Assert.Equal((true, new(2, 0, 3)), (spot.Enabled, spot.Transform.Position));
        root.DestroyNow();
        Loop.Step();
        Assert.False(spot.Enabled);
    }
}
