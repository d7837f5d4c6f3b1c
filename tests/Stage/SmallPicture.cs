/*
 * Builds a stage with its cameras and effects, to be filled with flat squares whose colour in the
 * finished picture is then read. A test calls Begin first, places squares with Add, and lets
 * Middle draw a frame and return the pixel at the centre. The layer given to Add decides which
 * camera sees the square, as each camera in the markup has a culling mask of its own.
 */
using Tests.Engine.Graphics;

namespace Tests.Stage;

/// <summary>The cameras of the stage with plain things before them.</summary>
public abstract class SmallPicture : GraphicsTest
{
    /// <summary>Alpha says whether it is a performer.</summary>
    protected static readonly Shader Plain = new("Plain thing", """
        #property vector _Light 1 1 1 0
        #cull Off
        #pass Surface
        #vertex
        void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main() { result = _Light; }
        """);

    /// <summary>
    /// The squares placed by Add share this mesh, so a change to it would show in other tests too;
    /// NewSquare makes a separate one.
    /// </summary>
    protected static readonly Mesh Square = NewSquare();

    protected readonly LiveMainCameraEffect effect;

    protected SmallPicture()
    {
        // Comes before the template, whose effects are created from markup right after it.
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
    }

    protected static Mesh NewSquare()
    {
        var mesh = new Mesh { Positions = [new(-9, -9, 0), new(-9, 9, 0), new(9, 9, 0), new(9, -9, 0)], Indices = [0, 1, 2, 0, 2, 3] };
        mesh.Changed();
        return mesh;
    }

    protected void Begin(int samples = 1, float characterScale = 0)
    {
        // The effect goes first, because the application is then given its quality setting and its
        // opaque camera.
        effect.Initialize(new()
        {
            Quality = QualityType.FittingRoom, Resolution = 64, OpaqueMsaa = samples, TransparentMsaa = 1, CharacterScale = characterScale, Brightness = 1,
        });
        LiveApplication.Instance.Initialize(effect.QualitySetting, effect.OpaqueCamera);
    }

    protected static MeshRenderer Add(float distance, Vector4 light, int layer = Layers.Default)
    {
        var renderer = new SceneObject("Square") { Layer = layer }.Add<MeshRenderer>();
        (renderer.Mesh, renderer.Materials, renderer.Transform.Position) = (Square, [new(Plain)], new(0, 0, distance));
        // The light is set on the renderer and not on the material, so a test can change it later
        // through Values.
        renderer.Values.Set("_Light", light);
        return renderer;
    }

    protected Vector4 Middle()
    {
        Loop.Step();
        // Row 32 is the middle only at the 64 lines that Begin asks for; the width follows from
        // the shape of the screen.
        return effect.RenderTexture.ReadPixel(effect.Resolution.Width / 2, 32);
    }
}
