using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>Things worn on top of clothes and skin: thin layers over what lies below, so they always fit.</summary>
static class Accessories
{
    public static Piece Wristband(BodyShape body, bool onLeft)
    {
        static float Across(Vector3 p) => BodyShape.AlongArm(p) - BodyShape.Wrist + 5.2f;
        var piece = SurfaceNets.Around(BodyShape.OnArm(BodyShape.Wrist - 5.2f), 6,
            p => Cut(body.Arm(p) - .42f, MathF.Abs(Across(p)) - 2.6f, .35f), .6f, Paint.Accent);
        piece.Band(Across, .55f, Paint.Trim);
        piece.Remove(p => body.Arm(p) < -.2f);
        Simplifier.Reduce(piece, 280);
        return onLeft ? piece : piece.OnHisRight();
    }

    /// <summary>Lies around the neck, both ends on the chest.</summary>
    public static Piece Towel(BodyShape body, TopShape top)
    {
        float Ground(Vector3 p) => Join(top.Distance(p), body.UpperBody(p), 2.5f);
        static float Path(Vector3 p)
        {
            var q = LeftSide(p);
            float front = Cone(q, new(7.2f, 109, 8), new(7.6f, 134, 6), 3.1f, 3.1f);
            float shoulder = Cone(q, new(7.6f, 134, 6), new(7.4f, 144.5f, -4), 3.1f, 3.2f);
            float back = Cone(q, new(7.4f, 144.5f, -4), new(0, 144.6f, -11.5f), 3.2f, 3.3f);
            return MathF.Min(front, MathF.Min(shoulder, back));
        }
        var piece = SurfaceNets.Build(p => Cut(MathF.Abs(Ground(p) - .75f) - .8f, MathF.Max(Path(p), 109 - p.Y), .6f),
            new(-15, 104, -20), new(15, 151, 17), .7f, Paint.Towel);
        piece.Remove(p => Ground(p) < .1f);
        foreach (float y in (float[])[112.5f, 114.2f]) piece.Band(p => p.Z > 0 ? p.Y - y : 9, .42f, Paint.Accent);
        return Simplifier.Reduce(piece, 1300);
    }
}
