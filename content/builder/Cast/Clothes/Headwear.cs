using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>What is worn on the head, in the head's space.</summary>
static class Headwear
{
    public static Piece Headband(HeadShape head)
    {
        static float Across(Vector3 p) => p.Y - 14.6f - .16f * p.Z;
        var piece = SurfaceNets.Build(p => Cut(head.Skull(p) - 1.0f, MathF.Abs(Across(p)) - 1.15f, .35f),
            new(-11, 9, -13), new(11, 19, 12), .6f, Paint.Accent);
        piece.Remove(p => head.Skull(p) < .2f);
        return Simplifier.Reduce(piece.Band(Across, .28f, Paint.Trim), 640);
    }

    /// <summary>A band over the hair, two ear pads, and a microphone in front of his left cheek.</summary>
    public static Piece Headset(float hairHeight)
    {
        var piece = new Piece();
        var band = new Vector3[25];
        for (int i = 0; i < band.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * i / (band.Length - 1));
            band[i] = new((9.6f + .45f * hairHeight) * cos, 10 + (13.2f + hairHeight) * sin, -1.4f - .8f * sin);
        }
        piece.AddTube(band, .85f, .42f, Vector3.UnitZ, Paint.Gadget);
        foreach (int side in (int[])[1, -1])
        {
            var at = new Vector3(10.0f * side, 9.2f, -1.3f);
            float Disc(Vector3 p, float flat) => MathF.Sqrt((p.Y - at.Y) * (p.Y - at.Y) * flat + (p.Z - at.Z) * (p.Z - at.Z));
            var pad = SurfaceNets.Around(at, 4, p => Cut(Disc(p, .8f) - 2.6f, MathF.Abs(p.X - at.X) - 1.25f, .9f), .5f, Paint.Gadget);
            pad.Fill(p => MathF.Max(Disc(p, 1) - 1.35f, 10.3f - MathF.Abs(p.X)), Paint.GadgetLight);
            piece.Append(Simplifier.Reduce(pad, 360));
        }
        var boom = Spline.Smooth(12, new(10.4f, 7.4f, -.2f), new(10.1f, 4.6f, 3.0f), new(8.3f, 3.1f, 7.0f), new(5.6f, 3.0f, 9.6f));
        piece.AddTube(boom, .22f, .22f, Vector3.UnitY, Paint.Gadget, corners: 6);
        var foam = SurfaceNets.Around(boom[^1], 2, p => Ellipsoid(p, boom[^1], new(1.15f, .78f, .78f)), .35f, Paint.Gadget);
        return piece.Append(Simplifier.Reduce(foam.Band(p => p.X - boom[^1].X - .45f, .16f, Paint.GadgetLight), 200));
    }

    /// <summary>Thin rounded frames in front of the eyes, with a glint on each glass.</summary>
    public static Piece Glasses(FaceDesign face, FaceRelief relief)
    {
        var piece = new Piece { Outline = .3f };
        float middle = 3.6f + face.EyeGap, height = 9.3f, width = 2.95f, half = 2.15f;
        static float Front(float x) => 10.15f - .035f * x * x;
        Vector3 On(float x, float y, int side, float ahead = 0) => new(x * side, y, Front(x) + ahead);
        foreach (int side in (int[])[1, -1])
        {
            var rim = new Vector3[33];
            for (int i = 0; i < rim.Length; i++)
            {
                // A rectangle with soft corners.
                var (sin, cos) = MathF.SinCos(i % 32 * MathF.Tau / 32);
                rim[i] = On(middle + width * MathF.Sign(cos) * MathF.Pow(MathF.Abs(cos), .62f),
                    height + half * MathF.Sign(sin) * MathF.Pow(MathF.Abs(sin), .62f), side);
            }
            piece.AddTube(rim, .12f, .12f, Vector3.UnitZ, Paint.Frame, closed: true, corners: 5);
            var hinge = On(middle + width, height + .9f, side);
            piece.AddTube([hinge, new(8.3f * side, height + .9f, 5.2f), new(8.75f * side, height + .7f, -.6f)], .16f, .12f, Vector3.UnitY,
                Paint.Frame, corners: 5);
            // Two slanted strokes of light, on the same side of both glasses.
            foreach (var (x, thick) in ((float, float)[])[(.95f, .17f), (1.45f, .07f)])
            {
                Vector3 Stroke(float dx, float dy) => On(middle + side * (x + dx), height + dy, side, -.03f);
                int a = piece.Add(Stroke(-thick, 1.45f), Vector3.UnitZ), b = piece.Add(Stroke(-thick - .7f, .35f), Vector3.UnitZ);
                int c = piece.Add(Stroke(thick - .7f, .35f), Vector3.UnitZ), d = piece.Add(Stroke(thick, 1.45f), Vector3.UnitZ);
                piece.AddQuad(a, b, c, d, Paint.Glint);
            }
        }
        float bridge = middle - width;
        piece.AddTube([On(bridge, height + .5f, 1), new(0, height + .85f, MathF.Max(Front(0), relief.At(0, height + .85f) + .2f)),
            On(bridge, height + .5f, -1)], .14f, .14f, Vector3.UnitZ, Paint.Frame, corners: 5);
        return piece;
    }
}
