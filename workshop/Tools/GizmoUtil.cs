/*
 * Draws lines as one stretched rod mesh and builds arrows, axes and circles from them. Each shape
 * ends in DrawLine, which scales, turns and moves the rod and submits it with the shared material.
 * The colour travels in a shared property block that is set anew before each draw. Callers must
 * draw again in each frame in which a shape should be seen.
 */
namespace Tavit;

/// <summary>Lines and arrows for tools, seen through everything. They stand in the picture for one frame.</summary>
public static class GizmoUtil
{
    /// <summary>
    /// The rod is one unit wide, so this scale is also the width of the finished line.
    /// </summary>
    const float Thickness = .006f;
    const int CircleSides = 32;

    static readonly Material Ink = new(new Shader("Gizmo", """
        #property color _Color FFFFFF
        #queue 4000
        #cull Off
        #ztest Always
        #pass Surface
        #vertex
        void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main() { result = _Color; }
        """));

    /// <summary>A metre along z.</summary>
    static readonly Mesh Rod = NewRod();
    /// <summary>
    /// Carries the colour of the line being drawn, so that one material serves all colours.
    /// </summary>
    static readonly PropertyBlock Values = new();

    static Mesh NewRod()
    {
        Vector3[] corners = [new(-.5f, -.5f, 0), new(.5f, -.5f, 0), new(.5f, .5f, 0), new(-.5f, .5f, 0)];
        // Four side faces of two triangles each, without end caps. Corner i + 4 lies opposite
        // corner i, and the remainder closes the ring: for i = 3 the neighbour is 0.
        var mesh = new Mesh
        {
            Name = "Rod", Positions = [.. corners, .. corners.Select(corner => corner + Vector3.UnitZ)],
            Indices = [.. Enumerable.Range(0, 4).SelectMany(i => (int[])[i, (i + 1) % 4, i + 4, (i + 1) % 4, (i + 1) % 4 + 4, i + 4])],
        };
        mesh.Changed();
        return mesh;
    }

    static void DrawLine(Vector3 from, Vector3 to, Color color)
    {
        Values.Set("_Color", color);
        // The order matters: the rod is stretched along its own z before it is turned towards the
        // target. The start point is set last and so is neither scaled nor turned.
        var place = Matrix4x4.CreateScale(Thickness, Thickness, Vector3.Distance(from, to)) * Matrix4x4.CreateFromQuaternion(Turn.Look(to - from));
        place.Translation = from;
        Drawing.DrawMesh(Rod, place, Ink, Layers.Character, values: Values);
    }

    /// <param name="headRatio">The head's length as a share of the whole.</param>
    public static void DrawArrow(Vector3 origin, Vector3 destination, Color color, float headRatio)
    {
        // For a way of (1, 0, 0) and a ratio of .05 the neck lies at .95 and side is (0, 0, .025),
        // so the strokes of the head end at (.95, 0, ±.025) from the origin. Swapping the
        // components gives a direction across each of the coordinate axes.
        Vector3 way = destination - origin, neck = destination - way * headRatio, side = new Vector3(way.Y, -way.Z, way.X) * (headRatio / 2);
        DrawLine(origin, destination, color);
        DrawLine(destination, neck + side, color);
        DrawLine(destination, neck - side, color);
    }

    public static void DrawTransform(Transform? transform, float drawScale, float headRatio)
    {
        // Draws nothing when Alive gives null, so callers needn't check first.
        if (transform.Alive() != null) DrawTransform(transform!.Position, transform.Rotation, drawScale, headRatio);
    }

    /// <summary>x is red, y is green, z is blue.</summary>
    public static void DrawTransform(Vector3 origin, Quaternion orientation, float drawScale, float headRatio)
    {
        Draw(Vector3.UnitX, new(1, 0, 0));
        Draw(Vector3.UnitY, new(0, 1, 0));
        Draw(Vector3.UnitZ, new(0, .9f, 1));

        void Draw(Vector3 axis, Color color) => DrawArrow(origin, origin + Vector3.Transform(axis, orientation) * drawScale, color, headRatio);
    }

    /// <summary>Upright, seen from the front.</summary>
    public static void DrawCircle(Vector3 position, float radius)
    {
        // The last line runs to corner 32, a full turn and thus the place of corner 0, which
        // closes the circle.
        for (int i = 0; i < CircleSides; i++) DrawLine(At(i), At(i + 1), Color.White);

        Vector3 At(int corner)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * corner / CircleSides);
            return new(position.X + cos * radius, position.Y + sin * radius, 0);
        }
    }
}
