namespace Content.Cast;

/// <summary>A solid made of horizontal slices whose half width, middle, front and back change with the height.</summary>
/// <param name="Squareness">2 gives ellipses, more gives boxes with soft corners.</param>
sealed record Loft(CastCurve HalfWidth, CastCurve Middle, CastCurve Front, CastCurve Back, float Squareness)
{
    public float Distance(Vector3 p)
    {
        float middle = Middle[p.Y], width = MathF.Max(HalfWidth[p.Y], .05f);
        float depth = MathF.Max(p.Z > middle ? Front[p.Y] - middle : middle - Back[p.Y], .05f);
        float dx = MathF.Abs(p.X), dz = MathF.Abs(p.Z - middle);
        float relative = MathF.Pow(MathF.Pow(dx / width, Squareness) + MathF.Pow(dz / depth, Squareness), 1 / Squareness);
        float length = MathF.Sqrt(dx * dx + dz * dz);
        return relative < 1e-3f ? -MathF.Min(width, depth) : length - length / relative;
    }

    /// <summary>The same solid with more room all around: cloth over a body.</summary>
    public Loft Wider(Func<float, float> ease) => this with
    {
        HalfWidth = HalfWidth.Plus(ease), Front = Front.Plus(ease), Back = Back.Plus(y => -ease(y)),
    };
}
