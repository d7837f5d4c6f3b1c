using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>A pair of training shoes.</summary>
sealed class Shoes(bool high)
{
    const float TurnOut = .10f;

    /// <summary>From the figure to one shoe: out, up, towards the toes.</summary>
    static Vector3 OnShoe(Vector3 p)
    {
        p.X -= BodyShape.Ankle.X;
        var (sin, cos) = MathF.SinCos(TurnOut);
        return new(p.X * cos - p.Z * sin, p.Y, p.X * sin + p.Z * cos);
    }

    float Distance(Vector3 onFigure)
    {
        var p = OnShoe(onFigure);
        float upper = Cone(p, new(0, 4.3f, -3.6f), new(.2f, 3.6f, 8.5f), 3.9f, 4.2f);
        upper = Join(upper, Cone(p, new(.2f, 3.4f, 8.5f), new(-.2f, 2.6f, 14), 4.2f, 3.2f), 1.5f);
        upper = Join(upper, Cone(p, new(0, 5, -2), new(0, high ? 15 : 11.3f, -1.9f), 4.2f, 4.0f), 2.5f);
        upper = Join(upper, Cone(p, new(0, 8.4f, 0), new(0, 5.2f, 7.5f), 2.9f, 3), 2);
        upper = Cut(Cut(upper, p.Y - (high ? 14.5f : 9.6f + .14f * p.Z), .4f), .8f - p.Y, .3f);
        float bottom = .05f + ToeSpring(p), middle = (SoleTop(p) + bottom) / 2;
        float sole = Cut(Footprint(p) - .3f, MathF.Abs(p.Y - middle) - middle + bottom, .5f);
        return MathF.Min(upper, sole);
    }

    static float ToeSpring(Vector3 p) => MathF.Max(0, p.Z - 11) * .10f;

    /// <summary>Highest at the heel.</summary>
    static float SoleTop(Vector3 p) => 3.05f + ToeSpring(p) + .45f * Ramp(2, -5, p.Z);

    static float Footprint(Vector3 p)
    {
        p.Y = 0;
        float shape = Cone(p, new(0, 0, -3.8f), new(.3f, 0, 9), 3.5f, 4.7f);
        return Join(shape, Cone(p, new(.3f, 0, 9), new(-.3f, 0, 14.2f), 4.7f, 3.6f), 1.5f);
    }

    public Piece Build()
    {
        var piece = SurfaceNets.Build(Distance, new(1, -1, -11), new(20, 17, 21), .62f, Paint.Shoe);
        // A slanted bar, a cap at the toe, a counter at the heel, the tongue and its laces.
        Fill(q => MathF.Max(MathF.Abs(q.Z - .8f - (q.Y - 3) * .55f) - 1.1f, 3 - q.Y), Paint.Accent);
        Fill(q => q.Z > 3 ? 13.6f - q.Z + (q.Y - 3) * .5f : 9, Paint.Second);
        Fill(q => MathF.Max(q.Z + 4.2f + .12f * q.Y, 3 - q.Y), Paint.Second);
        Fill(q => MathF.Max(MathF.Max(MathF.Abs(q.X) - 1.8f, 4.6f - q.Y), MathF.Max(1.2f - q.Z, q.Z - 10.2f)), Paint.Second);
        for (int i = 0; i < 4; i++)
        {
            float z = 2.6f + i * 1.9f;
            Fill(q => MathF.Max(MathF.Max(MathF.Abs(q.Z - z) - .36f, 4.3f - q.Y), MathF.Abs(q.X) - 2), Paint.Lace);
        }
        // A little up the shoe: exactly on the edge of the sole the colours would fray.
        Fill(q => q.Y - SoleTop(q) - .3f, Paint.Sole);
        piece.Band(p => OnShoe(p).Y - 1.35f - ToeSpring(OnShoe(p)), .22f, Paint.Accent);
        return Simplifier.Reduce(piece, 950).WithMirrorImage();

        void Fill(Func<Vector3, float> region, Paint paint) => piece.Fill(p => region(OnShoe(p)), paint);
    }
}
