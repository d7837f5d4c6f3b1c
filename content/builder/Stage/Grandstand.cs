/*
 * Builds the meshes of the stands from angles round the centre of the bend. At turns angle, radius
 * and height into a point, Arc cuts the whole curve into sections, and RowRadius and RowFloor give
 * the steps from row to row. AddSeats adds to a mesh of the caller's, while Board, MastFrames and
 * FlagRow each return a new one. Seat and MastLamp give out single places by the same measures, so
 * that things put there stay on the stands when the measures change.
 */
using static Content.Stage.Measures;

namespace Content.Stage;

/// <summary>Low rows of seats around the bend, with a running board of light at their foot, people, flags and floodlights.</summary>
static class Grandstand
{
    const int Sections = 36, Flags = 26;
    const float MastHeight = 9.2f;

    /// <summary>Left and right of the arch.</summary>
    public static readonly float[] Masts = [-.92f, -.50f, .50f, .92f];

    /// <summary>
    /// Angle 0 points to -z, away from the bend's centre, and positive angles go towards +x.
    /// </summary>
    static Vector3 At(float angle, float radius, float height)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return new(sin * radius, height, BendCentre - cos * radius);
    }

    static IEnumerable<(float From, float To, int Index)> Arc()
    {
        for (int i = 0; i < Sections; i++) yield return (Angle(i), Angle(i + 1), i);
        // Runs from -StandHalfAngle at 0 through 0 at 18 to +StandHalfAngle at 36. Neighbours
        // compute their common edge from the same number, so no crack opens between them.
        static float Angle(int i) => StandHalfAngle * (2f * i / Sections - 1);
    }

    /// <summary>
    /// Rows count from 0. StandRows itself is allowed too, here and in RowFloor, and means the
    /// upper edge behind the last row.
    /// </summary>
    static float RowRadius(int row) => StandRadius + .4f + row * RowDepth;

    static float RowFloor(int row) => BoardHeight + .1f + row * RowHeight;

    static Color Paint(string hex) => Color.Parse(hex).WithAlpha(0);

    public static void AddSeats(StageMesh mesh)
    {
        Color white = Paint("F3F7FF"), blue = Paint("4C97F5"), aisle = Paint("B9C9E4"), rail = Paint("9DB3DA"), step = Paint("C3D2EA"), wall = Paint("F2F7FF");
        foreach (var (from, to, index) in Arc())
        {
            // Each row is three faces: the seats up to 62 % of its height, the rail above them,
            // and the flat step back to the next row.
            for (int row = 0; row < StandRows; row++)
            {
                float radius = RowRadius(row), floor = RowFloor(row), back = floor + RowHeight * .62f, next = floor + RowHeight;
                // A slanted band of colour runs through white seats, like a lane.
                var seat = index % 6 == 3 ? aisle : (index + row) % 12 < 5 ? blue : white;
                mesh.Quad(At(from, radius, floor), At(to, radius, floor), At(to, radius, back), At(from, radius, back), seat);
                mesh.Quad(At(from, radius, back), At(to, radius, back), At(to, radius, next), At(from, radius, next), rail);
                mesh.Quad(At(from, radius, next), At(to, radius, next), At(to, radius + RowDepth, next), At(from, radius + RowDepth, next), step);
            }
            // The last step ends at just this radius and height, so the wall stands on it without
            // a gap.
            float top = RowFloor(StandRows), edge = RowRadius(StandRows);
            mesh.Quad(At(from, edge, top), At(to, edge, top), At(to, edge, top + .55f), At(from, edge, top + .55f), wall);
        }
    }

    /// <summary>A screen like the arch.</summary>
    public static StageMesh Board()
    {
        // u is the length along the curve in metres, 0 in the middle and negative to the left; v
        // goes from 0 at the foot to 1 at the top.
        var mesh = new StageMesh("Board");
        foreach (var (from, to, _) in Arc())
            mesh.Quad(At(from, StandRadius, .1f), At(to, StandRadius, .1f), At(to, StandRadius, BoardHeight), At(from, StandRadius, BoardHeight),
                Color.White, new(from * StandRadius, 0), new(to * StandRadius, 1));
        return mesh;
    }

    /// <summary>Places for things held up by the people, or for flags on the upper edge.</summary>
    public static Vector3 Seat(float angle, int row, float above) => At(angle, RowRadius(row) - .1f, RowFloor(row) + above);

    public static Vector3 MastLamp(float angle) => At(angle, RowRadius(StandRows) + 1.2f, MastHeight + 1);

    public static StageMesh MastFrames()
    {
        var mesh = new StageMesh("Masts");
        foreach (float angle in Masts)
        {
            // Taken from the lamp's place, so that mast and light cannot drift apart.
            var foot = MastLamp(angle) with { Y = 0 };
            mesh.Box(foot, new(.34f, MastHeight, .34f), Paint("B4C8EA"));
            mesh.Box(foot + new Vector3(0, MastHeight, 0), new(4.4f, 2.2f, .3f), Paint("9DB4DC"));
            // Two rows of five; i / 5 is a whole-number division. Lamp 7 is in the middle of the
            // upper row: 7 % 5 - 2 = 0 and 7 / 5 = 1, so 1.60 above MastHeight.
            for (int i = 0; i < 10; i++)
                mesh.Disc(foot + new Vector3((i % 5 - 2) * .82f, MastHeight + .58f + i / 5 * 1.02f, .25f), .34f, Color.White);
        }
        return mesh;
    }

    /// <summary>Cut in strips, so that their shader can make them wave; u is the distance from the pole.</summary>
    public static StageMesh FlagRow()
    {
        const int strips = 6;
        var mesh = new StageMesh("Flags");
        Color[] colors = [Paint("F0384C"), Paint("FFE11F"), Paint("FFFFFF"), Paint("0FC796")];
        for (int i = 0; i < Flags; i++)
        {
            // The half puts each flag in the middle of its share of the curve, so none stands at
            // the very ends.
            float angle = StandHalfAngle * (2 * (i + .5f) / Flags - 1), radius = RowRadius(StandRows) + .1f, foot = RowFloor(StandRows);
            // The instructor's head is there.
            if (MathF.Abs(angle) < .1f) continue;
            mesh.Box(At(angle, radius, foot), new(.07f, 2.9f, .07f), Paint("EEF3FC"));
            // Flags stretch along x whatever their angle, and do not follow the curve.
            var along = new Vector3(1.25f, 0, 0);
            Vector3 high = At(angle, radius, foot + 2.85f), low = At(angle, radius, foot + 2.1f);
            for (int k = 0; k < strips; k++)
            {
                float left = k / (float)strips, right = (k + 1f) / strips;
                // The colour goes by i, so flags left out in the middle do not shift the colours
                // of the others.
                mesh.Quad(low + along * left, low + along * right, high + along * right,
                    high + along * left, colors[i % colors.Length], new(left, 0), new(right, 1));
            }
        }
        return mesh;
    }
}
