using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>Things worn on top of clothes and skin: thin layers over what lies below, so they always fit.</summary>
static class Accessories
{
    public static Piece Wristband(BodyShape body, bool onLeft)
    {
        const float middle = BodyShape.Wrist - 5.2f;
        var piece = new Piece().AddRing(body.Arm, BodyShape.OnArm(middle), BodyShape.ArmDirection, 2.7f, .75f, Paint.Accent, 12);
        piece.Band(p => BodyShape.AlongArm(p) - middle, .55f, Paint.Trim);
        return onLeft ? piece : piece.OnHisRight();
    }

    /// <summary>Lies around the neck, both ends on the chest.</summary>
    public static Piece Towel(BodyShape body, TopShape top)
    {
        const int steps = 60;
        const float thickness = .55f;
        float Ground(Vector3 p) => Join(top.Distance(p), body.UpperBody(p), 4);
        Vector3[] path =
        [
            new(8.0f, 106, 9), new(7.8f, 116, 10), new(7.6f, 126, 10), new(7.6f, 135, 7.5f), new(8.4f, 142.5f, 1), new(7.8f, 146, -6),
            new(4.4f, 147, -11.5f), new(0, 147, -13),
        ];
        var line = new Vector3[steps * 2 + 1];
        for (int i = 0; i <= steps; i++)
        {
            var p = Spline.At(path, i / (float)steps);
            // Down onto what he wears.
            for (int k = 0; k < 5; k++) p -= Unit(Gradient(Ground, p, .6f)) * ((Ground(p) - thickness - .15f) * .8f);
            line[i] = p;
            line[steps * 2 - i] = p with { X = -p.X };
        }
        var piece = new Piece().AddTube(line, 3.3f, thickness, p => Vector3.Cross(Unit(Gradient(Ground, p, .6f)), Along(p)), Paint.Towel,
            corners: 12);
        foreach (float y in (float[])[108.6f, 110.4f]) piece.Band(p => p.Z > 0 ? p.Y - y : 9, .42f, Paint.Accent);
        return piece;

        Vector3 Along(Vector3 p)
        {
            int nearest = 0;
            for (int i = 1; i < line.Length; i++)
                if ((line[i] - p).LengthSquared() < (line[nearest] - p).LengthSquared()) nearest = i;
            return line[Math.Min(nearest + 1, steps * 2)] - line[Math.Max(nearest - 1, 0)];
        }
    }
}
