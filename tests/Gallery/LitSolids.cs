/*
 * Builds a small scene of balls, boxes, tubes and veils and lights it with shaders written here.
 * The template brings the parts that publish light, fog and projection values under global names,
 * and the Solid shader reads them by those names. Place makes the solids; Surround draws the sky
 * they mirror, Throw the two pictures cast on them. CloseSeam and HangVeils show joined normals
 * and sorting. PlayTimeline then changes lamp, sun and gloss in a loop, while a curtain over the
 * whole screen fades away.
 */
using System.Runtime.InteropServices;

namespace Gallery;

/// <summary>Plain solids under physically based lights, in mist, with two pictures thrown on them. A timeline turns lamp and gloss; a curtain opens.</summary>
public sealed class LitSolids : Exhibit
{
    public override string About => "Balls and boxes in mist under lamps that a timeline changes; two pictures sway over them.";

    /// <summary>
    /// _Color and _Gloss belong to the solid; the uniforms come from the scene, and _Exposure,
    /// _RimLightColor, _SunDir and _LampPos are spelled out again in Build. Gloss sharpens the
    /// highlight: the exponent is 2^(2 + 8 * gloss), about 7 at 0.1 and 338 at 0.8. It also picks
    /// the sky's mip level: with a detail scale of 6, gloss 0.8 reads level 1 and gloss 0.1 level
    /// 4.5. The point light reaches zero where the squared distance is 1 / _PointLightPos1.w. Low
    /// mist hides at most half, distance all, both times the fog's alpha.
    /// </summary>
    static readonly Shader Solid = new("Solid", """
        #property color _Color FFFFFF
        #property float _Gloss 0.2
        #pass Surface
        varying vec3 place, direction;
        #vertex
        void main()
        {
            place = (toWorld() * vec4(position, 1.0)).xyz;
            direction = mat3(toWorld()) * normal;
            gl_Position = _ViewProjection * vec4(place, 1.0);
        }
        #fragment
        uniform vec4 _LightDir1, _LightColor1, _PointLightPos1, _PointLightColor1, _FogColor, _FogParameters, ProjectionParameters1, ProjectionParameters2;
        uniform vec4 _RimLightColor, _SunDir, _LampPos, _AmbientSkyColor, _AmbientHorizonColor, _AmbientGroundColor;
        uniform sampler2D ProjectionMap1, ProjectionMap2, _IrradianceMap, _EnvironmentMap, _SpecularBRDFMap;
        uniform int EnableProjectionMap, _IndirectDiffuseStyle;
        uniform float _Exposure, _IrradianceIntensity, _EnvironmentIntensity, _EnvironmentDetailScale;
        vec2 towards(vec3 way) { return vec2(atan(way.x, way.z) / 6.2832 + 0.5, 0.5 + asin(clamp(way.y, -1.0, 1.0)) / 3.1416); }
        vec3 ambient(vec3 n)
        {
            if (_IndirectDiffuseStyle == 0) return texture(_IrradianceMap, towards(n)).rgb * _IrradianceIntensity;
            if (_IndirectDiffuseStyle == 2) return _AmbientSkyColor.rgb;
            return mix(_AmbientHorizonColor.rgb, n.y > 0.0 ? _AmbientSkyColor.rgb : _AmbientGroundColor.rgb, abs(n.y));
        }
        vec3 mirrored(vec3 n, vec3 toViewer)
        {
            float share = texture(_SpecularBRDFMap, vec2(max(0.0, dot(n, toViewer)), _Gloss)).r;
            return textureLod(_EnvironmentMap, towards(reflect(-toViewer, n)), (1.0 - _Gloss) * (_EnvironmentDetailScale - 1.0)).rgb * _EnvironmentIntensity * share;
        }
        vec3 lamp(vec3 way, vec3 light, vec3 n, vec3 toViewer)
        {
            float sharp = exp2(2.0 + 8.0 * _Gloss);
            return light * (_Color.rgb * max(0.0, dot(n, way)) + _Gloss * sharp * 0.02 * pow(max(0.0, dot(n, normalize(way + toViewer))), sharp));
        }
        vec3 thrown(sampler2D picture, vec4 lies)
        {
            float s = sin(radians(lies.w)), c = cos(radians(lies.w));
            return texture(picture, mat2(c, s, -s, c) * place.xz * 0.35 / lies.z + lies.xy).rgb;
        }
        void main()
        {
            vec3 n = normalize(direction), toViewer = normalize(_CameraPosition - place), way = _PointLightPos1.xyz - place;
            float near = max(0.0, 1.0 - dot(way, way) * _PointLightPos1.w);
            vec3 direct = _LightColor1.rgb;
            if (EnableProjectionMap != 0) direct *= thrown(ProjectionMap1, ProjectionParameters1) * thrown(ProjectionMap2, ProjectionParameters2);
            vec3 color = _Color.rgb * ambient(n) + mirrored(n, toViewer) + lamp(_LightDir1.xyz, direct, n, toViewer) + lamp(normalize(way), _PointLightColor1.rgb * near * near, n, toViewer);
            // The edges catch the evening sun, and mist glows about the lamp.
            color += _RimLightColor.rgb * pow(1.0 - max(0.0, dot(n, toViewer)), 4.0) * smoothstep(-0.2, 0.6, dot(n, _SunDir.xyz));
            color += _PointLightColor1.rgb * 0.004 / (0.01 + dot(cross(toViewer, _LampPos.xyz - _CameraPosition), cross(toViewer, _LampPos.xyz - _CameraPosition)));
            float low = 1.0 - smoothstep(_FogParameters.x, _FogParameters.y, place.y);
            float far = smoothstep(_FogParameters.z, _FogParameters.w, distance(place, _CameraPosition));
            result = vec4(mix(color * _Exposure, _FogColor.rgb, max(low * 0.5, far) * _FogColor.a), 1.0);
        }
        """);

    /// <summary>
    /// Writes no depth, so veils in one plane don't shut each other out, and the order in which
    /// they are drawn decides which is on top. The second pair of blend factors leaves the alpha of
    /// the picture as it was.
    /// </summary>
    static readonly Shader Veil = new("Veil", """
        #property color _Color FFFFFF
        #queue 3000
        #zwrite Off
        #blend SourceAlpha OneMinusSourceAlpha Zero One
        #pass Surface
        #vertex
        void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main() { result = vec4(_Color.rgb, 0.85); }
        """);

    /// <summary>
    /// The vertex shader leaves out object and camera: corners at 0.5 land at 1, the edge of the
    /// screen, so a box of size one covers all of it wherever it stands. The late queue and the
    /// depth test that lets everything pass lay it over the rest.
    /// </summary>
    static readonly Shader Curtain = new("Curtain", """
        #property color _Color 000000
        #queue 4000
        #cull Off
        #ztest Always
        #blend SourceAlpha OneMinusSourceAlpha Zero One
        #pass Surface
        #vertex
        void main() { gl_Position = vec4(position.xy * 2.0, 0.0, 1.0); }
        #fragment
        void main() { result = _Color; }
        """);

    public override Task Build()
    {
        // The names "Key Light" and "Lamp" are looked up further down, by the lighting preset and
        // by PlayTimeline, and have to stay the same there.
        var scene = new Template("""
            <Object>
              <GlobalShaderParameters />
              <FogController color="35408CFF" minHeight="-0.1" maxHeight="0.7" minDistance="6" maxDistance="13" />
              <PBRSceneLighting />
              <ProjectionMapSettings enableProjectionMap="true" enableProjectionMapMovement="true">
                <map1 acceleration="12, -25, 25" /> <map2 acceleration="-9, -35, 35" scale="1.7" />
              </ProjectionMapSettings>
              <Object name="Key Light"> <SceneLight /> <PBRDirectLight /> </Object>
              <Object name="Sun" LocalRotation="12, 215, 0"> <ColorMultiplyParameter colorProperty="_RimLightColor" /> <GlobalShaderDirectionParameter parameterName="_SunDir" /> </Object>
              <Object name="Lamp" LocalPosition="0, 1.3, -0.6"> <SceneLight Type="Point" Range="4" /> <PBRPointLight /> <GlobalShaderPositionParameter parameterName="_LampPos" /> </Object>
              <Object name="Camera" LocalPosition="0, 2.1, -5.5" LocalRotation="16, 0, 0"> <Camera IsOnScreen="true" FieldOfView="42" ClearColor="35408C" /> </Object>
            </Object>
            """, "solids").Instantiate();
        scene.Get<GlobalShaderParameters>()!.floatParameters = [new() { name = "_Exposure", value = 1.35f }];
        var projection = scene.Get<ProjectionMapSettings>()!;
        // Dark stripes, four to a picture, each 0.08 of its width; the second picture has a dark
        // disc of radius 0.27 in the middle.
        projection.map1.texture = Throw((x, _) => x % .25f < .08f);
        projection.map2.texture = Throw((x, y) => Vector2.Distance(new(x, y), new(.5f)) < .27f);
        Surround(scene.Get<PBRSceneLighting>()!);
        new LightingPreset("Evening", [new LightingPreset.LightInfo("Key Light", new(48, 30, 0), Color.Parse("FFD9A0"), .8f)])
            .ApplyToLights(scene.Transform.Children.Select(child => child.Object));
        var solids = new SceneObject("Solids", scene.Transform);
        // The floor is 0.1 thick and its middle lies at -0.05, so its top is at 0, where the
        // solids stand.
        Place(solids, Solids.Box(new(14, .1f, 14)), new(0, -.05f, 2), "8890A8");
        // Three columns and three rows, balls at even numbers and boxes at odd ones. Number 5 is a
        // box in column 2 of row 1, at X 1.7 and Z 1.4, in the third colour. A height of 0.45 is
        // the ball's radius and half the box, so both touch the floor.
        for (int i = 0; i < 9; i++)
            Place(solids, i % 2 == 0 ? Solids.Ball(.45f) : Solids.Box(new(.7f, .9f, .7f)),
                new(i % 3 * 1.7f - 1.7f, .45f, i / 3 * 2.2f - .8f), ((string[])["FF7060", "60C8A0", "F0E0C0"])[i % 3]);
        PlayTimeline(scene, solids);
        CloseSeam(solids);
        HangVeils(scene);

        var curtain = Place(scene, Solids.Box(Vector3.One), new(0, 1, 0), "000000");
        // Replaces the material that Place gave it. The black colour was set on the renderer, so
        // it holds for this shader too, and the fade takes its alpha to 0 in two seconds.
        curtain.Materials = [new(Curtain)];
        curtain.Object.Add<FadeEffect>().FadeToAlpha(0, 2);
        return Task.CompletedTask;
    }

    /// <summary>Polished things mirror an evening sky. Its light is taken from three colours, a picture, or one colour, two seconds each.</summary>
    static void Surround(PBRSceneLighting lighting)
    {
        const int Width = 64, Height = 32;
        // The lower half goes from brown to orange, which is full at height 0.5: 0.5 * 2.2 - 0.1 =
        // 1. From there to 0.75 it turns blue and stays so. The mip levels are needed because the
        // shader reads blurred ones for dull things.
        var evening = Draw(Width, Height, static (_, height) =>
        {
            var low = Color.Lerp(Color.Parse("302018"), Color.Parse("FF9A50"), Math.Clamp(height * 2.2f - .1f, 0, 1));
            return Color.Lerp(low, Color.Parse("2A3C9C"), Math.Clamp(height * 4 - 2, 0, 1));
        }, mipmaps: true);
        // Things mirror most along their edges.
        var shares = Draw(Width, Height, static (facing, gloss) =>
            Color.Lerp(Color.Black, Color.White, gloss * (.25f + .75f * MathF.Pow(1 - facing, 3))), mipmaps: false);
        // The shader reads this table with the facing across and the gloss upward, as it was
        // drawn. At gloss 0.8 the share is 0.2 for a surface seen head-on and 0.8 at the edge.
        AuthoredMember.Find(typeof(PBRSceneLighting), "brdfSpecularLookupTexture")!.Set(lighting, shares);
        PBRSceneLighting.EnvironmentLighting environment = new()
        {
            skyColor = Color.Parse("5060A0"), horizonColor = Color.Parse("403060"), groundColor = Color.Parse("302018"),
            irradianceMap = evening, irradianceIntensity = .5f, environmentMap = evening, environmentIntensity = .8f, environmentMipMapCount = 6,
        };
        lighting.SetEnvironment(environment);
        // Starts with 1 at second 0, goes to 2 at second 2 and to 0 at second 4, and is back at 1
        // after six seconds.
        EachFrame(() => environment.ambientType = (PBRSceneLighting.EnvironmentLighting.AmbientType)((int)(Time.Now / 2 + 1) % 3));
    }

    /// <summary>
    /// Paints a picture by asking for the colour at the middle of each pixel, with both coordinates
    /// between 0 and 1. Rows are turned over: the first one gets the greatest height, for 32 rows 1
    /// - 0.5 / 32, about 0.98.
    /// </summary>
    static Texture Draw(int width, int height, Func<float, float, Color> paint, bool mipmaps) => new(width, height, mipmaps: mipmaps, pixels:
        MemoryMarshal.AsBytes<uint>(
            [.. Enumerable.Range(0, width * height).Select(i => paint((i % width + .5f) / width, 1 - (i / width + .5f) / height).Packed)]));

    /// <summary>A picture of light and shade.</summary>
    static Texture Throw(Func<float, float, bool> isDark)
    {
        // Shade is grey 150 and not black, so it lets about 0.59 of the light through. The shader
        // multiplies both pictures, and where two shades meet about 0.35 is left.
        const int Size = 256;
        return new(Size, Size, pixels: [.. Enumerable.Range(0, Size * Size).SelectMany(i =>
        {
            byte light = isDark(i % Size / (float)Size, i / Size / (float)Size) ? (byte)150 : (byte)255;
            // The picture has to repeat, as the shader turns and shifts its coordinates and
            // doesn't keep them between 0 and 1.
            return (byte[])[light, light, light, 255];
        })]) { Wrap = TextureWrap.Repeat };
    }

    /// <summary>
    /// Makes a solid below the parent, with a material of its own. The colour goes into the values
    /// of the renderer, not into the material, so a caller can exchange the material afterwards and
    /// keep the colour, as the veils and the curtain do.
    /// </summary>
    static MeshRenderer Place(SceneObject parent, Mesh mesh, Vector3 place, string color)
    {
        var solid = new SceneObject("Solid", parent.Transform).Add<MeshRenderer>();
        (solid.Transform.LocalPosition, solid.Mesh, solid.Materials) = (place, mesh, [new(Solid)]);
        solid.Values.Set("_Color", Color.Parse(color));
        return solid;
    }

    /// <summary>Two tubes on the left, each of two halves. The halves of the rear one meet without a seam.</summary>
    static void CloseSeam(SceneObject solids)
    {
        // Number 0 is the near tube at Z 0.4, number 1 the rear one at Z 2.1.
        for (int i = 0; i < 2; i++)
        {
            var tube = new SceneObject("Tube", solids.Transform);
            tube.Transform.LocalPosition = new(-3.1f + i * .1f, .6f, i * 1.7f + .4f);
            foreach (int half in (int[])[-1, 1])
            {
                var drawn = Place(tube, Half(half), default, "E8E4F4");
                // Place calls it "Solid"; AverageEdgeNormals is told to look for "Half".
                drawn.Object.Name = "Half";
            }
            // Added when both halves are there, so that it has two edges to bring together.
            if (i == 1) tube.Add<AverageEdgeNormals>().objectsToAverage = ["Half"];
        }
    }

    /// <summary>A bent sheet whose normals know nothing of the other one.</summary>
    static Mesh Half(int side)
    {
        var mesh = new Mesh { Name = "Half" };
        // The first and the last corner have X 0 whichever side is asked for, so the edges of the
        // two halves lie on the same points.
        Vector3[] corners = [new(0, -.6f, -.35f), new(.35f * side, -.6f, 0), new(0, -.6f, .35f)];
        // At a shared edge one half has a normal leaning to +X and the other to -X, which shows as
        // a seam. The sideways parts cancel in their average, and what is left points straight
        // along Z.
        Vector3[] normals = [new Vector3(side, 0, -.25f).Normal(), new(side, 0, 0), new Vector3(side, 0, .25f).Normal()];
        // Corners 0 to 2 are the lower row and 3 to 5 the upper one, in the same order, so a
        // corner and the one above it are 3 apart.
        mesh.Positions = [.. corners, .. corners.Select(corner => corner with { Y = .6f })];
        mesh.Normals = [.. normals, .. normals];
        // The left half is a mirror image, which turns triangles over; its corners are therefore
        // listed the other way round to keep the outside in front.
        mesh.Indices = side > 0 ? [0, 3, 1, 1, 3, 4, 1, 4, 2, 2, 4, 5] : [0, 1, 3, 1, 4, 3, 1, 2, 4, 2, 5, 4];
        mesh.Changed();
        return mesh;
    }

    /// <summary>Three veils in one plane: a text says which lies on top.</summary>
    static void HangVeils(SceneObject scene)
    {
        var veils = new SceneObject("Veils", scene.Transform);
        foreach (var (i, color) in new[] { "FF6070", "60E0B0", "FFD060" }.Index())
        {
            // The veils overlap, being 0.8 wide and only 0.3 and 0.22 apart, and share one Z, so
            // depth can't tell them apart.
            var veil = Place(veils, Solids.Box(new(.8f, .8f, .001f)), new(2.6f + i * .3f, 1.2f + i * .22f, .4f), color);
            veil.Object.Name = $"Veil{i}";
            veil.Materials = [new(Veil)];
        }
        // The text finds the veils by the names given in the loop. Veil1 has the highest number
        // and Veil2 the lowest, which is neither the order of making nor its reverse.
        SetRenderOrder.SetSortingOrder(veils, "Veil0 2\nVeil1 3\nVeil2 1");
    }

    /// <summary>The lamp goes round the colours, and every other second all solids are polished.</summary>
    static void PlayTimeline(SceneObject scene, SceneObject solids)
    {
        var gloss = solids.Add<MaterialFloatPropertyController>();
        // Has to be spelled as in the Solid shader, or the timeline moves a value that nothing
        // reads.
        gloss.SetPropertyName("_Gloss");
        var timeline = new TimelineAsset();
        var lamp = timeline.Add<LightControlTrack>("Lamp");
        var polish = timeline.Add<MaterialFloatPropertyTrack>("Polish");
        var sun = timeline.Add<RimLightControlTrack>("Sun");
        // Three sections of two seconds make a loop of six. Gloss is 0.8, 0.1 and 0.8, so across
        // the turn of the loop the solids stay polished for four seconds. The sun's strength is 0,
        // 0.8 and 1.6, so there is no evening rim in the first section.
        foreach (var (i, color) in new[] { "FF4090", "40E0FF", "FFE050" }.Index())
        {
            lamp.AddClip(new LightControlAsset { color = Color.Parse(color), intensity = 1.1f }, i * 2, 2);
            sun.AddClip(new RimLightControlAsset { color = Color.Parse("FF9A50"), intensity = i * .8f }, i * 2, 2);
            polish.AddClip(new MaterialFloatPropertyAsset { value = i % 2 == 0 ? .8f : .1f }, i * 2, 2);
        }
        var director = scene.Add<Director>();
        (director.Asset, director.Wrap) = (timeline, DirectorWrap.Loop);
        // The scene has two lights, the key light and the lamp, so the name has to decide.
        director.Bind(lamp, scene.FindAll<SceneLight>().First(light => light.Object.Name == "Lamp"));
        director.Bind(polish, gloss);
        // Single allows for exactly one such part; a second one in the template would make this
        // throw.
        director.Bind(sun, scene.FindAll<ColorMultiplyParameter>().Single());
        director.Play();
    }
}
