namespace Tests.Engine.Graphics;

/// <summary>A camera at the origin that looks at flat squares, three metres wide, which fill its picture.</summary>
public abstract class PictureTest : GraphicsTest
{
    protected static readonly Shader Plain = new("Plain", """
        #tag RenderType Opaque
        #property color _Color FFFFFF
        #pass Surface
        #vertex
        void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main() { result = _Color; }
        """);

    protected static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1), Black = new(0, 0, 0);

    protected readonly RenderTexture Target;
    protected readonly Camera Camera;

    protected PictureTest()
    {
        Target = new(16, 16, TextureFormat.Color, depth: true);
        Camera = new SceneObject("Camera").Add<Camera>();
        Camera.Target = Target;
    }

    /// <summary>A square that faces the camera; its corners run clockwise as seen from there.</summary>
    protected static Mesh Square(float size = 3)
    {
        float half = size / 2;
        var mesh = new Mesh
        {
            Name = "Square",
            Positions = [new(-half, -half, 0), new(-half, half, 0), new(half, half, 0), new(half, -half, 0)],
            Indices = [0, 1, 2, 0, 2, 3],
        };
        mesh.Changed();
        return mesh;
    }

    protected static MeshRenderer AddSquare(float distance, Color color, Shader? shader = null, int queue = 2000)
    {
        var renderer = new SceneObject("Square").Add<MeshRenderer>();
        renderer.Transform.Position = new(0, 0, distance);
        renderer.Mesh = Square();
        var material = new Material(shader ?? Plain) { Queue = queue };
        material.Set("_Color", color);
        renderer.Materials = [material];
        return renderer;
    }

    /// <summary>Draws and compares the middle of the picture.</summary>
    protected void AssertShows(Color expected, int x = 8, int y = 8)
    {
        Camera.Render();
        AssertColor(expected, Target.ReadPixel(x, y));
    }
}
