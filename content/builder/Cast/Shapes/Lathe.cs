namespace Content.Cast;

/// <summary>Turned things: a line swept around an upright axis.</summary>
static class Lathe
{
    /// <param name="profile">From below upwards; each paint reaches up to the next point. A height given twice makes an edge.</param>
    public static Piece AddTurned(this Piece piece, int corners, params (float Height, float Radius, Paint Paint)[] profile)
    {
        for (int i = 0; i + 1 < profile.Length; i++)
        {
            var (low, high) = (profile[i], profile[i + 1]);
            var slope = new Vector2(high.Height - low.Height, low.Radius - high.Radius);
            if (slope.LengthSquared() < 1e-6f) continue;
            slope = Vector2.Normalize(slope);
            int start = piece.Vertices.Count;
            for (int k = 0; k <= corners; k++)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / corners);
                var normal = new Vector3(cos * slope.X, slope.Y, sin * slope.X);
                piece.Add(new(cos * low.Radius, low.Height, sin * low.Radius), normal);
                piece.Add(new(cos * high.Radius, high.Height, sin * high.Radius), normal);
            }
            for (int k = start; k < start + corners * 2; k += 2) piece.AddQuad(k, k + 1, k + 3, k + 2, low.Paint);
        }
        return piece;
    }
}
