namespace Content.Cast;

/// <summary>For each sample of a picture the nearest triangle. Bands of rows are independent, so each core can fill some.</summary>
sealed class Raster(int width, int height)
{
    public const int Nothing = -1;

    public readonly int Width = width, Height = height;
    public readonly float[] Depth = new float[width * height];
    public readonly int[] Triangle = Empty(width * height);

    static int[] Empty(int size)
    {
        var all = new int[size];
        Array.Fill(all, Nothing);
        return all;
    }

    public static float SignedArea(Vector3 a, Vector3 b, Vector3 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);

    /// <summary>Calls <paramref name="draw"/> for each band with its first row and the row after its last.</summary>
    public void InBands(Action<int, int> draw)
    {
        const int rows = 48;
        Parallel.For(0, (Height + rows - 1) / rows, band => draw(band * rows, Math.Min(Height, (band + 1) * rows)));
    }

    public void Fill(Vector3 a, Vector3 b, Vector3 c, int triangle, int firstRow, int endRow)
    {
        float lowest = MathF.Min(a.Y, MathF.Min(b.Y, c.Y)), highest = MathF.Max(a.Y, MathF.Max(b.Y, c.Y));
        if (highest < firstRow || lowest >= endRow) return;
        float area = SignedArea(a, b, c);
        if (MathF.Abs(area) < 1e-7f) return;
        int left = Math.Max(0, (int)(MathF.Min(a.X, MathF.Min(b.X, c.X)) - .5f));
        int right = Math.Min(Width - 1, (int)(MathF.Max(a.X, MathF.Max(b.X, c.X)) + .5f));
        int top = Math.Max(firstRow, (int)(lowest - .5f)), bottom = Math.Min(endRow - 1, (int)(highest + .5f));
        // Shares of b and c grow evenly along a row.
        float stepB = (c.Y - a.Y) / area, stepC = (a.Y - b.Y) / area;
        for (int y = top; y <= bottom; y++)
        {
            float dx = left + .5f - a.X, dy = y + .5f - a.Y;
            float shareB = (dx * (c.Y - a.Y) - dy * (c.X - a.X)) / area, shareC = (dy * (b.X - a.X) - dx * (b.Y - a.Y)) / area;
            int at = y * Width + left;
            for (int x = left; x <= right; x++, at++, shareB += stepB, shareC += stepC)
            {
                if (shareB < 0 || shareC < 0 || shareB + shareC > 1) continue;
                float depth = a.Z + (b.Z - a.Z) * shareB + (c.Z - a.Z) * shareC;
                if (depth <= Depth[at]) continue;
                (Depth[at], Triangle[at]) = (depth, triangle);
            }
        }
    }
}
