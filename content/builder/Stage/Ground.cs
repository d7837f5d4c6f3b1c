using Engine;
using static Content.Stage.Measures;

namespace Content.Stage;

/// <summary>The floor is one plane, on which its shader draws track and grass. The backdrop is a piece of a cylinder behind everything.</summary>
static class Ground
{
    public static StageMesh Floor() =>
        new StageMesh("Floor").Quad(new(-60, 0, 12), new(60, 0, 12), new(60, 0, -95), new(-60, 0, -95), Color.White);

    /// <summary>The part of the floor on which light plays.</summary>
    public static StageMesh Play() =>
        new StageMesh("FloorPlay").Quad(new(-9, 0, 6), new(9, 0, 6), new(9, 0, -12), new(-9, 0, -12), Color.White);

    public static StageMesh Backdrop()
    {
        const int steps = 24;
        var mesh = new StageMesh("Backdrop");
        for (int i = 0; i < steps; i++)
        {
            float from = i / (float)steps, to = (i + 1f) / steps;
            mesh.Quad(At(from, BackdropBottom), At(to, BackdropBottom), At(to, BackdropTop), At(from, BackdropTop), Color.White, new(from, 0), new(to, 1));
        }
        return mesh;
    }

    static Vector3 At(float share, float height)
    {
        var (sin, cos) = MathF.SinCos(BackdropHalfAngle * (2 * share - 1));
        return new(sin * BackdropRadius, height, -cos * BackdropRadius);
    }
}
