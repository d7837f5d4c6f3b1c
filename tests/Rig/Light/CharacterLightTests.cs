using Tests.Engine.Graphics;

namespace Tests.Rig.Light;

public sealed class CharacterLightTests : GraphicsTest
{
    static readonly Color Lit = new(1, 1, 1), Shade = new(.5f, 0, 0);

    public CharacterLightTests() => Content.ShipViews();

    /// <summary>A flat piece of a character that faces the camera, lit from there.</summary>
    static Renderer Add(SceneObject man, string shader, float distance, float bottom)
    {
        var renderer = new SceneObject(shader, man.Transform).Add<MeshRenderer>();
        renderer.Mesh = new()
        {
            Positions = [new(-1, bottom, distance), new(-1, 1, distance), new(1, 1, distance), new(1, bottom, distance)],
            Normals = [.. Enumerable.Repeat(-Vector3.UnitZ, 4)], Uv0 = new Vector4[4],
            // Far from the edge and the crown of hair, where nothing is painted on it.
            Uv1 = [.. Enumerable.Repeat(new Vector4(0, 1, 0, 0), 4)], Uv2 = new Vector4[4], Indices = [0, 1, 2, 0, 2, 3],
        };
        renderer.Mesh.Changed();
        var material = new Material(Shader.Find("Character/" + shader));
        byte[] palette = [.. new[] { Lit, Shade, Color.Black, Lit, Color.Black }.SelectMany(c => BitConverter.GetBytes(c.Packed))];
        material.Set("_Palette", new Texture(1, 5, TextureFormat.Color, palette) { Filter = TextureFilter.Nearest });
        material.Set("_DirectionalLightDir1", new Vector4(0, 0, -1, 0));
        material.Set("_HeightGradation", 0f);
        renderer.Materials = [material];
        return renderer;
    }

    [Theory]
    [InlineData("Hair", "Face", .05f, true)]
    [InlineData("Costume", "Face", .05f, false)]
    [InlineData("Costume", "Costume", .05f, true)]
    // Cloth that lies on cloth throws no shadow.
    [InlineData("Costume", "Costume", .01f, false)]
    public void A_shadow_falls_below_what_throws_it(string thrower, string receiver, float gap, bool isShaded)
    {
        var man = new SceneObject("man");
        Add(man, thrower, 1, 0);
        Add(man, receiver, 1 + gap, -1);
        var camera = NewCamera();
        camera.Object.Add<OffsetShadowCamera>();
        camera.Object.Add<RenderEffectCameras>();
        OffsetShadowCasters.Instance.RegisterCharacter(man);
        Loop.Step();
        AssertColor(isShaded ? Shade : Lit, camera.Target!.ReadPixel(32, 36));
        AssertColor(Lit, camera.Target.ReadPixel(32, 56));
    }

    [Fact]
    public void Only_who_is_in_sight_throws_shadows()
    {
        var man = new SceneObject("man");
        var head = new SceneObject("Head", man.Transform);
        head.Add<MeshRenderer>();
        Add(man, "Hair", 1, 0);
        var camera = NewCamera();
        var shadows = camera.Object.Add<OffsetShadowCamera>();
        camera.Object.Add<RenderEffectCameras>();
        var registry = OffsetShadowCasters.Instance;
        registry.RegisterCharacter(man, .1f);
        registry.RegisterCharacter(man, .1f);
        Assert.Single(registry.CharacterRecords);
        head.Transform.LocalScale = new(1, -3, 2);
        // The view is half a metre wide there, and the sphere around his head has a radius of 0.3 m.
        foreach (var (x, z, isSeen) in new (float, float, bool)[] { (0, 6, true), (.5f, 6, true), (.7f, 6, false), (0, -.5f, false) })
        {
            man.Transform.Position = new(x, 0, z);
            Assert.Equal(isSeen, HasShadows());
        }
        man.Transform.Position = new(0, 0, 6);
        (shadows.enableDistanceCulling, shadows.cameraCullDistance) = (true, 5.9f);
        Assert.False(HasShadows());
        shadows.cameraCullDistance = 6.1f;
        Assert.True(HasShadows());
        shadows.Enabled = false;
        Assert.False(HasShadows());

        static bool HasShadows()
        {
            Loop.Step();
            return Shader.Globals.GetTexture("_OffsetShadowMap") is RenderTexture;
        }
    }

    static Camera NewCamera(float fieldOfView = 5)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.FieldOfView, camera.Target) = (fieldOfView, new(64, 64, TextureFormat.Color, depth: true));
        return camera;
    }

    [Theory]
    [InlineData(ShaderOverrides.ShaderType.Original, .5f, 0, 0)]
    [InlineData(ShaderOverrides.ShaderType.Constant, 1, 1, 1)]
    [InlineData(ShaderOverrides.ShaderType.SolidColorNoOutline, 0, 1, 0)]
    [InlineData(ShaderOverrides.ShaderType.RenderOutlineOnly, 0, 0, 0)]
    [InlineData(ShaderOverrides.ShaderType.CastShadowColorOnly, 1, 1, 1)]
    [InlineData(ShaderOverrides.ShaderType.CastShadowMaskOnly, 0, 0, 0)]
    public void All_characters_can_be_drawn_otherwise(ShaderOverrides.ShaderType type, float red, float green, float blue)
    {
        // The light comes from behind.
        Add(new("man"), "Costume", 1, -1).Materials[0]!.Set("_DirectionalLightDir1", Vector4.UnitZ);
        var camera = NewCamera();
        ShaderOverrides.OverrideShaders(type, new(0, 1, 0));
        // It is only another colour for the same type.
        ShaderOverrides.OverrideShaders(ShaderOverrides.ShaderType.Facet, new(0, 1, 0));
        Loop.Step();
        ShaderOverrides.ResetShaders();
        AssertColor(new(red, green, blue), camera.Target!.ReadPixel(32, 32));
        Loop.Step();
        AssertColor(Shade, camera.Target.ReadPixel(32, 32));
    }

    [Theory]
    [InlineData(30, 2, true)]
    [InlineData(30, 6, false)]
    // A long lens brings him near again.
    [InlineData(10, 6, true)]
    public void Hard_tones_melt_where_heads_are_small(float fieldOfView, float distance, bool isHard)
    {
        Add(new("man"), "Costume", distance, -1).Materials[0]!.Set("_DirectionalLightDir1", new Vector4(1, 0, -.2f, 0));
        var camera = NewCamera(fieldOfView);
        camera.Object.Add<ToonDistanceFade>();
        Loop.Step();
        Loop.Step();
        Assert.Equal(isHard, camera.Target!.ReadPixel(32, 32).Z > .99f);
        Shader.Globals.Remove("_ToonDistanceScale");
        Shader.Globals.Remove("_ToonDistanceStart");
        Shader.Globals.Remove("_ToonDistanceEnd");
    }

    [Fact]
    public void Skin_can_keep_its_colour_in_coloured_light()
    {
        var man = new SceneObject("man");
        Renderer face = Add(man, "Face", 1, 0), shirt = Add(man, "Costume", 1, -1);
        foreach (var part in (Renderer[])[face, shirt]) part.Materials[0]!.Set("_DirectionalLightColor1", new Color(1, 0, 0));
        shirt.Transform.Position = new(0, -1, 0);
        man.Add<SkinKeyLightInfluence>().keyLightInfluence = 0;
        var camera = NewCamera();
        Loop.Step();
        AssertColor(Lit, camera.Target!.ReadPixel(32, 20));
        AssertColor(new(1, 0, 0), camera.Target.ReadPixel(32, 60));
    }

    [Fact]
    public void A_cover_knows_where_somebody_stands_behind_it()
    {
        var cover = Add(new("cover"), "Costume", 2, -1);
        var man = Add(new("man"), "Costume", 3, 0);
        var eye = new Template("""
            <Object id="eye"> <Camera FieldOfView="30" /> <SceneSilhouetteRenderers /> <SilhouetteCamera /> </Object>
            """, "eye").Instantiate();
        eye.Get<Camera>()!.Target = new(64, 64, TextureFormat.Color, depth: true);
        var renderers = eye.Get<SceneSilhouetteRenderers>()!;
        renderers.AddMaskRenderer(cover);
        // It lies behind both.
        renderers.AddMaskRenderer(Add(new("wall"), "Costume", 4, -1));
        renderers.AddSilhouetteRenderer(man);
        Assert.Equal((1, 0), Look());
        man.Transform.Position = new(0, 0, -2);
        Assert.Equal((0, 0), Look());
        man.Transform.Position = default;
        eye.Get<SilhouetteCamera>()!.Enabled = false;
        Assert.Equal(0, Shader.Globals.GetFloat("_CharaShaderSilhouetteBlend"));

        // He fills the upper half of the picture.
        static (float Upper, float Lower) Look()
        {
            Loop.Step();
            var map = (RenderTexture)Shader.Globals.GetTexture("_CharaShaderSilhouetteMap")!;
            return (map.ReadPixel(480, 100).X, map.ReadPixel(480, 440).X);
        }
    }

    [Theory]
    [InlineData("", 0, 0)]
    [InlineData("_Culling", 1, 1)]
    [InlineData("_Culling", 2, 2)]
    [InlineData("_Culling", 3, 0)]
    [InlineData("_EnableAlphaClip", 1, 3)]
    [InlineData("_SrcBlend", 1, 0)]
    [InlineData("_SrcBlend", 5, 3)]
    public void Silhouettes_leave_out_what_their_materials_leave_out(string property, int value, int list)
    {
        var registry = new SceneObject("silhouettes").Add<SceneSilhouetteRenderers>();
        var renderer = new SceneObject("man").Add<MeshRenderer>();
        renderer.Materials = [null, new(Shader.Find("Plain", "#pass Surface"))];
        renderer.Materials[1]!.Set(property, value);
        registry.AddSilhouetteRenderer(renderer);
        registry.AddSilhouetteRenderer(renderer);
        Assert.Equal(1, registry.GetTotalSilhouetteRendererCount());
        var found = new[] { registry.OpaqueSilhouetteRenderersDoubleSided, registry.OpaqueSilhouetteRenderersBackCulled,
            registry.OpaqueSilhouetteRenderersFrontCulled, registry.TransparentSilhouetteRenderers }[list];
        Assert.Equal(1, Assert.Single(found).MaterialIndex);
    }

    [Fact]
    public void Skin_hair_and_clothes_have_a_light_each_and_keep_their_other_values()
    {
        var man = new SceneObject("man");
        string[] names = ["Body_SKIN", "long Hair", "hairy face", "shorts"];
        Renderer[] parts = [.. names.Select(name =>
        {
            var part = new SceneObject(name, man.Transform).Add<MeshRenderer>();
            part.Materials = [new(Shader.Find("Character/Costume"), name)];
            part.SlotValues(0).Set("_Foreign", 7f);
            return part;
        })];
        var lighting = man.Add<CharaLighting>();
        Color skin = new(1, .5f, 0), hair = new(1, 1, 1), costume = new(1, .75f, .5f);
        lighting.Light = FigureLight.Usual with
        {
            KeyLightColor = skin, KeyLightHairSaturationFactor = 0, KeyLightBodySaturationFactor = .5f, KeyLightForward = new(0, -1, 0),
        };
        lighting.Initialize(parts, []);
        Loop.Step();
        Assert.Equal([skin, hair, skin, costume], parts.Select(p => p.SlotValues(0).GetColor("_DirectionalLightColor1")));
        Assert.All(parts, p => Assert.Equal(new Vector4(0, 1, 0, 0), p.SlotValues(0).GetVector("_DirectionalLightDir1")));
        Assert.All(parts, p => Assert.Equal(7, p.SlotValues(0).GetFloat("_Foreign")));
    }
}
