using static Content.Stage.Measures;

namespace Content.Stage;

/// <summary>The floor is one plane, on which its shader draws track and grass. The backdrop is a cylinder round everything, with a lid.</summary>
static class Ground
{
    public static StageMesh Floor() =>
        new StageMesh("Floor").Quad(new(-95, 0, 95), new(95, 0, 95), new(95, 0, -95), new(-95, 0, -95), Color.White);

    /// <summary>The part of the floor on which light plays.</summary>
    public static StageMesh Play() =>
        new StageMesh("FloorPlay").Quad(new(-9, 0, 6), new(9, 0, 6), new(9, 0, -12), new(-9, 0, -12), Color.White);

    /// <summary>The sky is painted for the usual side. To the left and right of it it goes on mirrored, above it with its highest row.</summary>
    public static StageMesh Backdrop()
    {
        const int steps = 24, sides = 30;
        const float highest = 88;
        var mesh = new StageMesh("Backdrop");
        for (int i = 0; i < steps; i++) Wall(Angle(i, steps), Angle(i + 1, steps), i / (float)steps, (i + 1f) / steps);
        for (int i = 0; i < sides; i++)
        {
            float from = i * 1.5f / sides, to = (i + 1) * 1.5f / sides, way = (MathF.PI - BackdropHalfAngle) / 1.5f;
            Wall(BackdropHalfAngle + from * way, BackdropHalfAngle + to * way, MathF.Abs(1 - from), MathF.Abs(1 - to));
            Wall(-BackdropHalfAngle - to * way, -BackdropHalfAngle - from * way, 1 - MathF.Abs(1 - to), 1 - MathF.Abs(1 - from));
        }
        return mesh;

        static float Angle(int i, int steps) => BackdropHalfAngle * (2f * i / steps - 1);

        void Wall(float from, float to, float left, float right)
        {
            mesh.Quad(At(from, BackdropBottom), At(to, BackdropBottom), At(to, BackdropTop), At(from, BackdropTop), Color.White, new(left, 0), new(right, 1));
            mesh.Quad(At(from, BackdropTop), At(to, BackdropTop), At(to, highest, .4f), At(from, highest, .4f), Color.White, new(left, 1), new(right, 1));
            mesh.Quad(At(from, highest, .4f), At(to, highest, .4f), new(0, highest, 0), new(0, highest, 0), Color.White, new(left, 1), new(right, 1));
        }
    }

    static Vector3 At(float angle, float height, float radius = 1)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return new Vector3(sin, 0, -cos) * (BackdropRadius * radius) + Vector3.UnitY * height;
    }
}
