/*
 * Puts the game's shaders through the driver and reads pixels back to see what they draw. Variants
 * lists the shader texts on disk with their keywords; one test has the driver build these
 * variants, another hands their full texts to a separate compiler. The remaining tests set up a
 * camera with a tiny target, a hand-made mesh and a material, run one step of the loop and look at
 * single pixels. Positions, texture coordinates and texels are chosen so that a wrong transform or
 * lookup changes those pixels.
 */
using System.Diagnostics;
using DALU2.Live.LightObject;
using Tests.Engine.Graphics;

namespace Tests.Stage;

public sealed class GameShaderTests : GraphicsTest
{
    public GameShaderTests() => Content.ShipViews();

    /// <summary>Every shader of the game with none of its keywords, with each alone and with all.</summary>
    static IEnumerable<(string Name, string[] Keywords)> Variants()
    {
        // Names are made relative to their own root, without the five characters of ".glsl" and
        // with forward slashes, so that they read like "Stage/LightBeam" and can be handed to
        // Shader.Find.
        string[] folders = [.. new[] { "content/shaders", "engine/Graphics/Shaders", "engine/Interface/Shaders" }.Select(global::Content.Repository.PathOf)];
        var texts = folders.SelectMany(folder => Directory.EnumerateFiles(folder, "*.glsl", SearchOption.AllDirectories)
            .Select(file => (Name: Path.GetRelativePath(folder, file)[..^5].Replace('\\', '/'), Text: File.ReadAllText(file)))).ToArray();
        // Keeps a text that has a pass of its own and that no text includes; in the test below, &&
        // binds before ||.
        foreach (var (name, text) in texts)
        {
            // The others are included by these.
            if (!text.Contains("#pass") && !text.Contains("#fullscreen") || texts.Any(other => other.Text.Contains($"#include \"{name}\""))) continue;
            // The first word of a #keywords line is the directive itself and is dropped. Two
            // keywords A and B give four variants: none, A, B and both. A single one gives two,
            // since alone and all would be the same.
            string[] keywords = [.. text.Split('\n').Where(line => line.StartsWith("#keywords")).SelectMany(line => line.Trim().Split(' ')[1..])];
            yield return (name, []);
            foreach (string keyword in keywords) yield return (name, [keyword]);
            if (keywords.Length > 1) yield return (name, keywords);
        }
    }

    [Fact]
    public void The_driver_makes_programs_of_all()
    {
        using var target = new RenderTexture(8, 8, depth: true);
        foreach (var (name, keywords) in Variants())
        {
            var material = new Material(Shader.Find(name));
            material.Keywords.Replace(keywords);
            WarmUp.Run(material, target);
            Assert.False(material.Shader.IsBroken, $"{name} {string.Join(' ', keywords)}");
        }
    }

    /// <summary>Their mesh lies far aside; its object brings it before the camera.</summary>
    [Theory]
    [InlineData("Spectator")]
    [InlineData("GlowStick")]
    [InlineData("Glimmer")]
    [InlineData("Spark")]
    public void People_and_their_lights_go_with_their_object(string shader)
    {
        var camera = new SceneObject("Eye").Add<Camera>();
        (camera.Target, camera.ClearColor) = (new(8, 8, TextureFormat.Rgba16F), Color.Clear);
        // The four corners share one position and differ in Uv0, so the shader has to spread them
        // itself. With the object at -90 the point 90 comes to x = 0, two metres before the
        // camera; without the object it would lie far outside the picture, and the pixel would
        // keep the cleared zero.
        var mesh = new Mesh
        {
            Positions = [.. Enumerable.Repeat(new Vector3(90, 0, 0), 4)], Uv1 = [.. Enumerable.Repeat(Vector4.One, 4)],
            Uv0 = [new(-1, -1, 1, 1), new(-1, 1, 1, 1), new(1, 1, 1, 1), new(1, -1, 1, 1)], Indices = [0, 1, 2, 0, 2, 3],
        };
        mesh.Changed();
        var thing = new SceneObject("People").Add<MeshRenderer>();
        (thing.Mesh, thing.Materials, thing.Transform.Position) = (mesh, [new(Shader.Find($"Stage/{shader}"))], new(-90, 0, 2));
        thing.Values.Set("_MainTex", Texture.White);
        thing.Values.Set("_AuraColor", Color.White);
        thing.Values.SetArray("_Colors", Enumerable.Repeat(Vector4.One, 10).ToArray());
        thing.Values.SetArray("_BrightnessAnimation", Enumerable.Repeat(1f, 30).ToArray());
        thing.Values.SetArray("_RotationAnimation", Enumerable.Repeat(Matrix4x4.Identity, 60).ToArray());
        thing.Values.Set("_Size", Vector4.One);
        thing.Values.Set("_StickScale", Vector4.One);
        Loop.Step();
        Assert.NotEqual(0, camera.Target.ReadPixel(4, 4).Z);
    }

    /// <summary>From left to right along a lamp's face.</summary>
    [Theory]
    [InlineData(LightObjectAnimationAdjustType.Clip, false)]
    [InlineData(LightObjectAnimationAdjustType.Beat, false)]
    [InlineData(LightObjectAnimationAdjustType.Beat, true)]
    public void Colours_that_do_not_blend_lie_side_by_side(LightObjectAnimationAdjustType adjust, bool resetLoopEnd)
    {
        Color[] row = [new(1, 0, 0), new(0, 1, 0), new(0, 0, 1)];
        var camera = new SceneObject("Eye").Add<Camera>();
        camera.Target = new(3, 3, TextureFormat.Rgba16F);
        var face = new Template("""
            <Object>
              <LiveSharedMaterialManager _lightObjectGradationSourceShader="Stage/LightSource" />
              <Object id="face" LocalPosition="0, 0, 1"> <MeshRenderer /> <ColorObject /> <LightObjectSourceView _colorObject="#face" /> </Object>
            </Object>
            """, "lamp").Instantiate().Find<LightObjectSourceView>()!;
        // FieldOfView is in degrees, and π / 360 turns half of it into radians. At a distance of 1
        // the face then just fills the square picture, so the centres of the three pixels fall at
        // 1/6, 1/2 and 5/6 of its width, in the middle of each colour's third.
        float half = MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        var mesh = new Mesh
        {
            Positions = [new(-half, -half, 0), new(-half, half, 0), new(half, half, 0), new(half, -half, 0)],
            Uv0 = [default, new(0, 1, 0, 0), new(1, 1, 0, 0), new(1, 0, 0, 0)], Indices = [0, 1, 2, 0, 2, 3],
        };
        mesh.Changed();
        face.Object.Get<MeshRenderer>()!.Mesh = mesh;
        face.ColorGradation.Show([.. row], new()
        {
            AdjustType = adjust, BlendType = LightObjectAnimationBlendType.None, ResetLoopEnd = resetLoopEnd,
        }, 0, static color => color);
        face.UpdateView();
        Loop.Step();
        for (int i = 0; i < row.Length; i++) AssertColor(row[i], camera.Target.ReadPixel(i, 1));
    }

    /// <summary>So a clip can let it run along them for as long as it likes.</summary>
    [Fact]
    public void Beams_repeat_their_sprite()
    {
        var camera = new SceneObject("Eye").Add<Camera>();
        camera.Target = new(3, 3, TextureFormat.Rgba16F);
        var strip = new QuadMesh("Beam", isInWorld: true);
        strip.Begin();
        // The sprite's coordinates begin at -5, far outside 0 to 1. Of the texture's three rows
        // just the middle one is white, so a sprite held at its edge would leave the middle of the
        // picture black.
        strip.Add(new(-1, 1, 1), new(1, 1, 1), new(-1, -1, 1), new(1, -1, 1), new(0, -5, 1, 1), Vector4.One);
        strip.End();
        var beam = new SceneObject("Beam").Add<MeshRenderer>();
        (beam.Mesh, beam.Materials) = (strip.Mesh, [new(Shader.Find("Stage/LightBeam"))]);
        beam.Values.Set("_MainTex", new Texture(1, 3, TextureFormat.Rgba8, [0, 0, 0, 255, 255, 255, 255, 255, 0, 0, 0, 255]));
        Loop.Step();
        Assert.True(camera.Target.ReadPixel(1, 1).X > .5f);
    }

    [Theory]
    [InlineData(1, 0, 1)]
    [InlineData(2, 0, 0)]
    [InlineData(1, 90, 0)]
    public void Iris_and_lights_do_what_their_node_does(float size, float angle, float brightness)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Target = new(8, 8, TextureFormat.Rgba16F);
        var face = new SceneObject("Face");
        // EyeLookNew is handed neither this node nor the eye below, so keep their names, the
        // material's name and their places in the tree.
        var node = new SceneObject("C_3_L_FaceLook", face.Transform).Transform;
        (node.LocalScale, node.LocalAngles) = (new(size), new(0, 0, angle));
        // All of it shows one place in the white, on the right of the iris for whoever faces him. The dark light is above.
        var eye = new SceneObject("Eye", face.Transform).Add<MeshRenderer>();
        eye.Mesh = new()
        {
            Positions = [new(-9, -9, 2), new(-9, 9, 2), new(9, 9, 2), new(9, -9, 2)], Indices = [0, 1, 2, 0, 2, 3],
            Uv0 = [.. Enumerable.Repeat(new Vector4(.8f, .5f, 0, 0), 4)], Uv1 = [.. Enumerable.Repeat(Vector4.UnitY, 4)],
        };
        eye.Mesh.Changed();
        eye.Materials = [new(Shader.Find("Character/Eye"), "eye_l")];
        // The first and last texels let the white through, the two between are black. A lookup at
        // .8 meets the last one and the pixel stays 1. With the node at size 2 the distance from
        // the centre halves, .5 + .3 / 2 = .65, which is the third texel, black. Nearest keeps
        // neighbours from mixing, which the tolerance of .01 wouldn't allow.
        eye.Values.Set("_Iris", new Texture(4, 1, pixels: [0, 0, 0, 0, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0, 0]) { Filter = TextureFilter.Nearest });
        eye.Values.Set("_Lights", new Texture(1, 4, pixels: [0, 0, 0, 255, .. new byte[12]]) { Filter = TextureFilter.Nearest });
        face.Add<EyeLookNew>();
        Loop.Step();
        Assert.Equal(brightness, camera.Target.ReadPixel(4, 4).X, .01f);
    }

    /// <summary>This machine's driver may forgive what others refuse; the language's own compiler doesn't.</summary>
    [Fact]
    public void All_keep_to_the_language()
    {
        // One text may belong to several variants.
        var files = new Dictionary<string, string>();
        foreach (var (name, keywords) in Variants())
        {
            var on = new KeywordSet();
            on.Replace(keywords);
            foreach (var (vertex, fragment) in Shader.Find(name).TextsFor(on))
            {
                Add(vertex, "vert");
                Add(fragment, "frag");
            }

            void Add(string text, string stage)
            {
                // Old cards and new ones.
                foreach (int version in (int[])[330, 410])
                    files.TryAdd($"#version {version} core{text[text.IndexOf('\n')..]}", $"{files.Count}.{name.Replace('/', '.')}.{stage}");
            }
        }
        var folder = Directory.CreateTempSubdirectory("shaders");
        foreach (var (text, file) in files) File.WriteAllText(Path.Combine(folder.FullName, file), text);
        var start = new ProcessStartInfo("glslangValidator", ["-t", .. files.Values]) { WorkingDirectory = folder.FullName, RedirectStandardOutput = true };
        using var compiler = Process.Start(start)!;
        // Read to the end before waiting: a report that fills the pipe would block the compiler,
        // and WaitForExit would then wait for ever.
        string report = compiler.StandardOutput.ReadToEnd();
        compiler.WaitForExit();
        // The folder goes before the assertion, so a failed check doesn't leave it behind; the
        // report is already in memory.
        folder.Delete(recursive: true);
        Assert.True(compiler.ExitCode == 0, report);
    }
}
