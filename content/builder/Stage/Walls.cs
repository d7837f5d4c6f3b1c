using Engine;
using static Content.Stage.Measures;

namespace Content.Stage;

/// <summary>Surfaces for pictures: u and v run from 0 to 1 as the viewer reads.</summary>
static class Walls
{
    /// <summary>The interface covers their outer parts: what is to be read lies nearer to the arch.</summary>
    const float Aside = .12f;

    /// <summary>Beside the arch.</summary>
    /// <param name="side">-1 is the viewer's left, 1 his right.</param>
    public static StageMesh BesideArch(string name, int side)
    {
        Vector3 inner = new(side * WallInner, 0, -WallInnerDistance), outer = new(side * WallOuter, 0, -WallOuterDistance);
        var (left, right) = side < 0 ? (outer, inner) : (inner, outer);
        return new StageMesh(name).Quad(left with { Y = WallBottom }, right with { Y = WallBottom }, right with { Y = WallTop }, left with { Y = WallTop },
            Color.White, Vector2.Zero, Vector2.One, side * Aside);
    }
}
