namespace Gallery;

/// <summary>One thing that the engine can do, in a scene as small as it can be.</summary>
public abstract class EngineExhibit : Exhibit
{
    public static readonly Color Blue = Color.Parse("0255F2"), Coral = Color.Parse("F0384C"), Yellow = Color.Parse("FFE11F"), Mint = Color.Parse("0FC796");

    /// <summary>Light from the upper left, with a soft edge.</summary>
    public static readonly Shader Clay = new("Clay", """
        #property color _Color FFFFFF
        #keywords STRIPES
        #pass Surface
        varying vec3 direction;
        varying vec3 place;
        #vertex
        void main() { place = position; direction = mat3(toWorld()) * normal; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main()
        {
            float lit = smoothstep(-0.4, 0.9, dot(normalize(direction), vec3(-0.5, 0.7, -0.5)));
            result = vec4(_Color.rgb * mix(0.3, 1.0, lit), 1.0);
        #ifdef STRIPES
            result.rgb *= 0.4 + 0.6 * step(0.5, fract(place.y * 6.0));
        #endif
        }
        """);

    /// <summary>Builds the scene and hangs its label below it.</summary>
    public override async Task Open()
    {
        await Build();
        new Template($"""
            <Box fill="0">
              <InterfaceLayer depth="9" />
              <Image at="M-600,684 1200x48" sprite="pill" takesPointer="false"> <Text name="Label" fill="24,0,24,0" align="0.5,0.5" fontSize="22" weight="700" /> </Image>
            </Box>
            """, "label").Instantiate().Find<Text>()!.Value = About;
    }

    /// <summary>A camera that fills the window; it looks from a place towards the middle.</summary>
    protected static Camera AddCamera(Vector3 from, float fieldOfView = 40)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.SetPlace(from, Turn.Look(-from));
        (camera.FieldOfView, camera.ClearColor, camera.IsOnScreen) = (fieldOfView, Color.Parse("141A5C"), true);
        camera.Target = new(Screen.Area.Width, Screen.Area.Height, depth: true, samples: 4);
        return camera;
    }

    protected static MeshRenderer AddSolid(string name, Mesh mesh, Color color, Vector3 place = default, Transform? parent = null)
    {
        var solid = new SceneObject(name, parent).Add<MeshRenderer>();
        solid.Transform.LocalPosition = place;
        (solid.Mesh, solid.Materials) = (mesh, [new(Clay)]);
        solid.Values.Set("_Color", color);
        return solid;
    }
}
