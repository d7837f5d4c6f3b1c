namespace Content.Cast;

/// <summary>How far ahead the skin lies at each place of the face: measured once, so that thousands of drawn points find it quickly.</summary>
sealed class FaceRelief
{
    const float Step = .125f, Left = -9, Low = -1;
    const int Columns = 145, Rows = 145;
    readonly float[] depth = new float[Columns * Rows];

    public FaceRelief(HeadShape head) => Parallel.For(0, Rows, row =>
    {
        for (int column = 0; column < Columns; column++)
            depth[row * Columns + column] = MathF.Max(0, Sdf.DepthAt(head.Skin, Left + column * Step, Low + row * Step));
    });

    public float At(float x, float y)
    {
        float column = Math.Clamp((x - Left) / Step, 0, Columns - 1.01f), row = Math.Clamp((y - Low) / Step, 0, Rows - 1.01f);
        int c = (int)column, r = (int)row, i = r * Columns + c;
        float lower = Sdf.Mix(depth[i], depth[i + 1], column - c), upper = Sdf.Mix(depth[i + Columns], depth[i + Columns + 1], column - c);
        return Sdf.Mix(lower, upper, row - r);
    }
}
