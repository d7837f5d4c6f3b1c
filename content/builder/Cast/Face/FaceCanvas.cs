namespace Content.Cast;

/// <summary>
/// Draws with ink on the skin of a face: thin grids, laid out in the plane as seen from the front, then put on the skin. The same
/// strokes give the same vertices in the same order, whatever the face does: so expressions differ in places only.
/// </summary>
sealed class FaceCanvas(FaceRelief relief)
{
    const float InkLift = .1f;

    public Expression Now = Expression.Neutral;
    public Piece Target = new();

    /// <summary>Begins a new piece of ink.</summary>
    public Piece Layer() => Target = new() { Outline = 0, Lift = InkLift };

    /// <summary>A grid of columns and rows; <paramref name="place"/> gets both as 0 to 1.</summary>
    /// <param name="side">1 draws on his left, -1 mirrors it to his right.</param>
    public void Patch(Paint paint, int columns, int rows, float lift, int side, Func<float, float, Vector2> place)
    {
        int start = Target.Vertices.Count;
        for (int row = 0; row <= rows; row++)
            for (int column = 0; column <= columns; column++)
            {
                var p = place(column / (float)columns, row / (float)rows);
                Target.Add(OnSkin(p.X * side, p.Y, lift), Vector3.UnitZ);
            }
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
            {
                int a = start + row * (columns + 1) + column, b = a + 1, c = a + columns + 2, d = a + columns + 1;
                if (side > 0) Target.AddQuad(a, b, c, d, paint);
                else Target.AddQuad(b, a, d, c, paint);
            }
    }

    /// <summary>A line with its own thickness above and below.</summary>
    public void Stroke(Paint paint, int steps, float lift, int side, Func<float, Vector2> line, Func<float, float> above,
        Func<float, float> below) =>
        Patch(paint, steps, 1, lift, side, (t, v) =>
        {
            var along = line(MathF.Min(1, t + .01f)) - line(MathF.Max(0, t - .01f));
            var across = along.LengthSquared() < 1e-8f ? Vector2.UnitY : Vector2.Normalize(new(-along.Y, along.X));
            return line(t) + across * (v < .5f ? -below(t) : above(t));
        });

    /// <summary>A line without width, along which tears gather or run: they alone draw it.</summary>
    /// <param name="kind">1 is a lower lid, 2 a cheek.</param>
    public void Thread(int kind, int steps, int side, Func<float, Vector2> line)
    {
        int start = Target.Vertices.Count;
        Patch(Paint.FaceLine, steps, 1, .05f, side, (t, _) => line(t));
        var span = Target.Span[start..];
        for (int i = 0; i < span.Length; i++)
            (span[i].Picture, span[i].Detail) = (new(i % (steps + 1) / (float)steps, 0), new(0, i <= steps ? -1 : 1, kind));
    }

    public void Dot(Paint paint, Vector2 centre, float radius, int side) => Patch(paint, 4, 1, .04f, side, (u, v) =>
    {
        var (sin, cos) = MathF.SinCos(u * MathF.PI);
        return centre + new Vector2(cos, v < .5f ? -sin : sin) * radius;
    });

    /// <summary>The skin moves under the ink (a dropping chin), so the place that arrives at (x, y) is searched first.</summary>
    Vector3 OnSkin(float x, float y, float lift)
    {
        float restY = y;
        Vector3 offset = default;
        for (int i = 0; i < 3; i++)
        {
            offset = FaceMuscles.Offset(new(x, restY, relief.At(x, restY)), Now);
            restY = y - offset.Y;
        }
        return new(x, y, relief.At(x, restY) + offset.Z + lift);
    }
}
