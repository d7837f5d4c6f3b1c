/*
 * Twelve beads circle over a floor while two cameras draw them. Build makes the beads and the
 * floor, then AddCameras sets up the rest. The mirror camera draws the scene upside down into a
 * half-size picture, which the floor's shader reads through the global _Reflection. The screen
 * camera carries a command list that picks out what is brighter than 1, shrinks and blurs it step
 * by step and adds it to the picture again. Carousel turns the parent of the beads, so each bead
 * only needs a fixed local place.
 */
namespace Gallery;

/// <summary>
/// What cameras can do, in one small scene: beads circle over a mirror, every third one of glass, and the bright ones glow.
/// </summary>
public sealed class MirrorAndGlow : Exhibit
{
    public override string About => "Cameras draw into pictures that others use: a mirror, glass, and light that glows.";

    const int Beads = 12;

    static readonly Shader Bead = new("Bead", """
        #property color _Color FFFFFF
        #property float _Light 1
        #blend SourceAlpha OneMinusSourceAlpha
        #pass Surface
        varying vec3 direction;
        #vertex
        void main() { direction = mat3(toWorld()) * normal; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main()
        {
            float lit = smoothstep(0.05, 0.1, dot(normalize(direction), vec3(-0.5, 0.7, -0.5)));
            result = vec4(_Color.rgb * mix(0.35, 1.0, lit) * _Light, _Color.a);
        }
        """);

    /// <summary>
    /// The lookup goes by the pixel's place on the target, not by a uv of the mesh. That fits
    /// because the mirror camera shares the view and projection of the screen camera, apart from
    /// the flip.
    /// </summary>
    static readonly Shader Floor = new("Mirror floor", """
        #pass Surface
        #vertex
        void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        uniform sampler2D _Reflection;
        void main() { result = vec4(mix(vec3(0.02, 0.05, 0.2), texture(_Reflection, gl_FragCoord.xy * _TargetSize.zw).rgb, 0.5), 1.0); }
        """);

    /// <summary>
    /// AddCameras picks these passes by their order: 0 is Bright, 1 is Blur, 2 is Add. Bright turns
    /// everything up to 1 into black, so only stronger light goes on.
    /// </summary>
    static readonly Shader Glow = new("Glow", """
        #property texture _MainTex Black
        #fullscreen Bright
        void main() { result = max(texture(_MainTex, uv) - 1.0, 0.0); }
        #fullscreen Blur
        uniform vec4 _MainTex_Size;
        void main()
        {
            vec2 a = _MainTex_Size.zw, b = a * vec2(1.0, -1.0);
            result = (texture(_MainTex, uv + a) + texture(_MainTex, uv - a) + texture(_MainTex, uv + b) + texture(_MainTex, uv - b)) / 4.0;
        }
        #fullscreen Add
        #blend One One
        void main() { result = texture(_MainTex, uv); }
        """);

    public override Task Build()
    {
        var ring = new SceneObject("Beads").Add<Carousel>().Transform;
        ring.Position = new(0, .5f, 0);
        var ball = Solids.Ball(.25f);
        for (int i = 0; i < Beads; i++)
        {
            var bead = new SceneObject($"Bead {i}", ring).Add<MeshRenderer>();
            // Bead 3 of 12 stands a quarter of the way round: sin is 1 and cos is 0, which puts it
            // at x = 1.5, z = 0.
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / Beads);
            bead.Transform.LocalPosition = new(sin * 1.5f, MathF.Sin(i * 2.4f) * .25f, cos * 1.5f);
            bead.Mesh = ball;
            // The remainder sorts the beads: 0 is plain, 1 is glass, 2 shines. Glass gets the
            // later queue because it blends with what is already drawn behind it.
            bool isGlass = i % 3 == 1;
            bead.Materials = [new(Bead) { Queue = isGlass ? 3000 : 2000 }];
            bead.Values.Set("_Color", new Color(.5f + sin / 2, .6f, .5f + cos / 2, isGlass ? .4f : 1));
            // With a light of 1 no colour channel exceeds 1 and the Bright pass leaves nothing of
            // it; 4 lifts the lit side above that.
            bead.Values.Set("_Light", i % 3 == 2 ? 4f : 1f);
        }
        // The mirror camera's mask leaves this layer out. Otherwise the floor would be drawn into
        // the very picture it reads.
        var floor = new SceneObject("Floor") { Layer = Layers.Background }.Add<MeshRenderer>();
        floor.Mesh = Solids.Sheet(Vector3.UnitX * 4, Vector3.UnitZ * 4);
        floor.Materials = [new(Floor)];
        AddCameras();
        return Task.CompletedTask;
    }

    static void AddCameras()
    {
        var screen = Screen.Area;
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.SetPlace(new(0, 1.6f, -4.5f), Turn.FromAngles(14, 0, 0));
        (camera.FieldOfView, camera.ClearColor, camera.IsOnScreen) = (40, Color.Parse("141A5C"), true);
        camera.Target = new(screen.Width, screen.Height, depth: true, samples: 4);

        var mirror = new SceneObject("Mirror").Add<Camera>();
        (mirror.Depth, mirror.CullingMask, mirror.ClearColor) = (-1, ~Layers.Mask(Layers.Background), camera.ClearColor);
        // The scale comes before the view, so the world is flipped at y = 0, the height of the
        // floor: a bead at 0.5 appears at -0.5. Both matrices are read once, so the screen camera
        // must have its place, field of view and target by now and stay where it is.
        mirror.Target = new(screen.Width / 2, screen.Height / 2, depth: true);
        (mirror.View, mirror.Projection) = (Matrix4x4.CreateScale(1, -1, 1) * camera.View, camera.Projection);
        Shader.Globals.Set("_Reflection", mirror.Target);

        var commands = new CommandList("Glow");
        var glow = new Material(Glow);
        commands.RentTexture("_Glow1", screen.Width / 4, screen.Height / 4);
        commands.FullScreen(CommandTexture.CameraTarget, "_Glow1", glow, 0);
        for (int i = 2; i <= 5; i++)
        {
            // The division comes before the shift: a screen 1280 wide gives 320 for _Glow1, then
            // 160, 80, 40 and 20.
            commands.RentTexture($"_Glow{i}", screen.Width / 4 >> i - 1, screen.Height / 4 >> i - 1);
            commands.FullScreen($"_Glow{i - 1}", $"_Glow{i}", glow, 1);
        }
        // _Glow2 is only a step on the way down; the three smallest, softest pictures are added.
        for (int i = 3; i <= 5; i++) commands.FullScreen($"_Glow{i}", CommandTexture.CameraTarget, glow, 2);
        camera.Attach(HookPoint.BeforeImageEffects, commands);
    }

    sealed class Carousel : Component
    {
        /// <summary>
        /// 20 degrees a second make a round in 18 seconds. The remainder is taken before the cast,
        /// so the float stays small and exact however long this runs.
        /// </summary>
        protected override void OnUpdate() => Transform.LocalAngles = new(0, (float)(Time.Now * 20 % 360), 0);
    }
}
