/*
 * Draws two kinds of frame on the graphics card, a skinned figure and 300 flat quads, and reads
 * back a pixel of each. Open claims the shared window for the benchmark's thread, then prepares
 * the camera, the render targets, the interface material and the figure. BuildFigure makes the
 * bones and asks Column for the mesh of each part. Close gives the window up again, so that the
 * next benchmark can claim it from its own thread.
 */
namespace Bench.Engine;

/// <summary>What whole frames cost, from the bones to the finished picture. They need a screen, if only a virtual one.</summary>
[InProcess, MemoryDiagnoser, WarmupCount(3), IterationCount(10)]
public class PictureBench
{
    /// <summary>
    /// A part has 60 * 4 / 16 = 15 bands of 62 sides with two triangles each, which makes 29,760
    /// triangles for 16 parts. Parts should divide Bones * RingsPerBone, or the integer division in
    /// Column drops rings.
    /// </summary>
    const int Parts = 16, Bones = 60, RingsPerBone = 4, Sides = 62;

    /// <summary>
    /// The Interface shader reads these three as position, uv0 and color.
    /// </summary>
    record struct Corner(Vector2 Position, Vector2 Uv0, uint Color);

    readonly QuadBatch<Corner> quads = new();
    /// <summary>
    /// One window serves all benchmarks of the process and is created at first use. It starts out
    /// unclaimed, as the creating thread need not be the only one to draw.
    /// </summary>
    static readonly Lazy<Window> Window = new(() => new("Bench", 960, 540) { IsDrawnHere = false });
    Camera camera = null!;
    Material interfaceMaterial = null!;
    Transform[] bones = [];
    RenderTexture screen = null!;
    int frame;

    [GlobalSetup]
    public void Open()
    {
        // Each benchmark has a thread of its own.
        Window.Value.IsDrawnHere = true;
        Game.Open(Window.Value);
        Loop.Begin();
        camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = new(0, 1, -3);
        camera.Target = new(960, 540, depth: true);
        screen = new(960, 540, TextureFormat.Rgba8);
        interfaceMaterial = new(new Shader("Interface", """
            #property picture _MainTex White
            #cull Off
            #ztest Always
            #zwrite Off
            #blend SourceAlpha OneMinusSourceAlpha
            #pass Quad
            varying vec2 uv;
            varying vec4 tint;
            #vertex
            void main() { uv = uv0.xy; tint = color; gl_Position = vec4(position.xy * _TargetSize.zw * 2.0 - 1.0, 0.0, 1.0); }
            #fragment
            void main() { result = tint * texture(_MainTex, uv); }
            """));
        BuildFigure();
    }

    /// <summary>A swaying column of 30,000 triangles in 16 parts, each with its own material, drawn with an outline.</summary>
    void BuildFigure()
    {
        // The second pass draws only back faces, pushed out by 0.003 along their normals, so a
        // dark rim shows around the surface.
        var toon = new Shader("Toon", """
            #property color _Color FFFFFF
            #property color _Shade 8080C0
            #pass Surface
            varying vec3 direction;
            #vertex
            void main() { direction = mat3(toWorld()) * normal; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
            #fragment
            void main() { result = mix(_Shade, _Color, smoothstep(0.06, 0.1, dot(normalize(direction), vec3(-0.4, 0.6, -0.7)))); }

            #pass Outline
            #cull Front
            #vertex
            void main() { gl_Position = _ViewProjection * toWorld() * vec4(position + normal * 0.003, 1.0); }
            #fragment
            void main() { result = vec4(0.1, 0.05, 0.1, 1.0); }
            """);
        var root = new SceneObject("Figure").Transform;
        // The bones are siblings and not a chain: turning one leaves the places of the others
        // alone. Bone i sits at height i / 30.
        bones = [.. Enumerable.Range(0, Bones).Select(i => new SceneObject($"Bone {i}", root).Transform)];
        for (int i = 0; i < Bones; i++) bones[i].LocalPosition = new(0, i * 2f / Bones, 0);
        for (int part = 0; part < Parts; part++)
        {
            var renderer = new SceneObject($"Part {part}", root).Add<SkinnedRenderer>();
            renderer.Mesh = Column(part * 2f / Parts, 2f / Parts);
            renderer.Materials = [new(toon)];
            renderer.SlotValues(0).Set("_Color", new Color(part / 16f, .7f, .5f));
        }
    }

    /// <summary>
    /// Makes an open tube of radius .3 from bottom upwards. Each mesh lists all 60 bones by the
    /// names BuildFigure gave them, so a bone index means the same in every part.
    /// </summary>
    static Mesh Column(float bottom, float height)
    {
        int rings = Bones * RingsPerBone / Parts;
        var mesh = new Mesh { Bones = [.. Enumerable.Range(0, Bones).Select(i => $"Bone {i}")] };
        // Undoes the bone's resting place: bone 30 rests at height 1 and gets a shift of -1. It
        // must follow the heights set in BuildFigure.
        mesh.BindPoses = [.. Enumerable.Range(0, Bones).Select(i => Matrix4x4.CreateTranslation(0, -i * 2f / Bones, 0))];
        List<Vector3> positions = [], normals = [];
        List<uint> boneIndices = [];
        List<int> indices = [];
        for (int ring = 0; ring <= rings; ring++)
        {
            float y = bottom + height * ring / rings;
            // Height 1 gives bone 30. The limit is 58 and not 59 because the next bone is used as
            // well; the top ring at height 2 would otherwise give 60.
            uint bone = (uint)Math.Clamp(y * Bones / 2, 0, Bones - 2);
            for (int side = 0; side < Sides; side++)
            {
                var (sin, cos) = MathF.SinCos(side * MathF.Tau / Sides);
                positions.Add(new(cos * .3f, y, sin * .3f));
                normals.Add(new(cos, 0, sin));
                // The addition binds first, then the shift: the lowest byte holds this bone and
                // the second the next one. The other two bytes are 0 and have no weight.
                boneIndices.Add(bone | bone + 1 << 8);
                // The last ring only closes the band below it; there is no ring above to connect
                // to.
                if (ring == rings) continue;
                // The remainder joins side 61 to side 0, which closes the tube.
                int here = ring * Sides + side, next = ring * Sides + (side + 1) % Sides;
                indices.AddRange([here, next, here + Sides, next, next + Sides, here + Sides]);
            }
        }
        (mesh.Positions, mesh.Normals, mesh.BoneIndices, mesh.Indices) = ([.. positions], [.. normals], [.. boneIndices], [.. indices]);
        mesh.BoneWeights = [.. Enumerable.Repeat(new Vector4(.5f, .5f, 0, 0), positions.Count)];
        mesh.Changed();
        return mesh;
    }

    [Benchmark]
    public Vector4 SkinnedFigure()
    {
        // Swings between -1 and 1, once in about 63 frames, so the bones have moved in each frame.
        float angle = MathF.Sin(frame++ * .1f);
        foreach (var bone in bones) bone.LocalAngles = new(0, 0, angle);
        Loop.Step();
        // Reading waits until the card has finished.
        return camera.Target!.ReadPixel(0, 0);
    }

    [Benchmark]
    public Vector4 InterfaceOf300Quads()
    {
        quads.Clear();
        for (int i = 0; i < 300; i++)
        {
            var corners = quads.Add();
            // Twenty in a row, fifteen rows. The quads are 44 high but the rows only 36 apart, so
            // neighbouring rows overlap by 8 and are blended.
            var place = new Vector2(i % 20 * 48, i / 20 * 36);
            for (int k = 0; k < 4; k++)
            {
                // Goes round the quad: (0,0), (1,0), (1,1), (0,1). The same numbers serve as
                // texture coordinates.
                var corner = new Vector2(k is 1 or 2 ? 1 : 0, k >= 2 ? 1 : 0);
                corners[k] = new(place + corner * 44, corner, 0xC0FFFFFF);
            }
        }
        Drawing.Clear(screen, Color.Black);
        quads.Draw(interfaceMaterial, 0, quads.Count);
        return screen.ReadPixel(0, 0);
    }

    [GlobalCleanup]
    public void Close()
    {
        Console.WriteLine($"The figure took {camera.Counts}.");
        camera.Object.Scene.Unload();
        Game.Open(null);
        Window.Value.IsDrawnHere = false;
    }
}
