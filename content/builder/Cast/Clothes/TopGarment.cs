using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>Meshes the upper garment and paints its panels, seams and hems.</summary>
sealed class TopGarment(TopShape shape, BodyShape body, OutfitDesign outfit)
{
    public Piece Build()
    {
        float reach = outfit.Top switch { TopCut.Jacket => 56, TopCut.Tank => 23, _ => 37 + MathF.Max(0, outfit.Sleeve - 16) };
        var piece = SurfaceNets.Build(shape.Distance, new(-reach, shape.Hem - 5, -21), new(reach, 150, 14), .78f, Paint.Top);
        // What lies deep under the skin was only needed to close the solid.
        piece.Remove(p => body.UpperBody(p) < -.45f);
        int budget;
        switch (outfit.Top)
        {
            case TopCut.TShirt: PaintTShirt(piece); budget = 6800; break;
            case TopCut.Tank: PaintTank(piece); budget = 5600; break;
            case TopCut.Jacket: PaintJacket(piece); budget = 8800; break;
            default: PaintCompression(piece); budget = 7400; break;
        }
        Simplifier.Reduce(piece, budget);
        CalmTrunk(piece);
        if (outfit.Top == TopCut.Jacket) CalmSleeves(piece);
        if (outfit.Top != TopCut.Tank) LightSleeveEnds(piece);
        foreach (ref var v in piece.Span) v.Picture = Emblems.OnChest(v.Position);
        var borders = new Piece();
        if (outfit.Top == TopCut.Tank)
        {
            Piping.AddNeck(borders, shape.Closed, shape.ScoopNeck, .6f, 6, Paint.Accent);
            Piping.AddArmHoles(borders, shape.Closed, shape.ArmHole, body.ShoulderWidth, .6f, Paint.Accent);
        }
        else if (outfit.Top == TopCut.Compression) AddTightHems(borders);
        else
            Piping.AddNeck(borders, shape.Closed, shape.CrewNeck, .85f, 1, outfit.Top == TopCut.TShirt ? Paint.Accent : Paint.Under);
        if (outfit.Top == TopCut.Jacket)
            foreach (int side in (int[])[1, -1]) AddCord(borders, side);
        return piece.Append(borders);
    }

    /// <summary>Where tight cloth ends on skin, a thin band makes a clean edge.</summary>
    void AddTightHems(Piece piece)
    {
        var sleeve = new Piece().AddRing(body.Arm, BodyShape.OnArm(shape.SleeveEnd - .3f), BodyShape.ArmDirection, .7f, .5f, Paint.Accent, 6);
        piece.Append(sleeve.WithMirrorImage());
        piece.AddRing(body.UpperBody, new(0, 145, -3.8f), Unit(new(0, 1, .2f)), .8f, .5f, Paint.Second, 6);
    }

    /// <summary>Centimetres along the arm; 0 on the trunk.</summary>
    static float OnSleeve(Vector3 p, float from) => MathF.Abs(p.X) > from ? BodyShape.AlongArm(p) : 0;

    /// <summary>Every small wave of the cloth would fray the border of the shade while the trunk bends: it is lit like a smooth barrel.</summary>
    static void CalmTrunk(Piece piece)
    {
        foreach (ref var v in piece.Span)
        {
            var p = v.Position;
            float share = .9f * Ramp(128, 116, p.Y) * Ramp(20, 16, MathF.Abs(p.X));
            v.Normal = Unit(Vector3.Lerp(v.Normal, Unit(new(p.X * .42f, 0, p.Z + 1.5f)), share));
        }
    }

    /// <summary>The border of the shade runs along the stripe on the upper arm, where it would be seen to fray.</summary>
    static void CalmSleeves(Piece piece)
    {
        foreach (ref var v in piece.Span)
        {
            float along = OnSleeve(v.Position, 20);
            var outwards = Unit(LeftSide(v.Position) - BodyShape.OnArm(along));
            outwards.X = MathF.CopySign(1, v.Position.X) * outwards.X;
            v.Normal = Unit(Vector3.Lerp(v.Normal, outwards, .9f * Ramp(5, 11, along) * Ramp(28, 22, along)));
        }
    }

    /// <summary>The narrow rim would flicker between light and shade, so all of it faces outwards and a little along the arm.</summary>
    void LightSleeveEnds(Piece piece)
    {
        foreach (ref var v in piece.Span)
        {
            if (OnSleeve(v.Position, 17) < shape.SleeveEnd - 1) continue;
            var along = BodyShape.ArmDirection with { X = MathF.CopySign(BodyShape.ArmDirection.X, v.Position.X) };
            v.Normal = Unit(Unit(v.Normal - along * Vector3.Dot(v.Normal, along)) + along * .35f);
        }
    }

    /// <summary>The colours meet on a line from the neck to the armpit, so no stripe has to cross the moving joint.</summary>
    float Raglan(Vector3 p)
    {
        const float top = 144, pit = 124;
        float x = MathF.Abs(p.X), side = body.ShoulderWidth + 1.8f;
        if (p.Y < pit) return side - x + (pit - p.Y) * .6f;
        return Mix(side, 5.2f, Ramp(pit, top, p.Y) * .35f + .65f * Math.Clamp((p.Y - pit) / (top - pit), 0, 1)) - x;
    }

    /// <summary>Height over the middle of the arm, which goes on as a line to the neck.</summary>
    static float AboveSleeve(Vector3 p) =>
        Vector3.Dot(LeftSide(p) - BodyShape.Shoulder, new(-BodyShape.ArmDirection.Y, BodyShape.ArmDirection.X, 0));

    void PaintTShirt(Piece piece)
    {
        piece.Fill(Raglan, Paint.Second);
        piece.Fill(p => shape.SleeveEnd - 2.1f - OnSleeve(p, 17), Paint.Accent, Paint.Second);
        piece.Band(p => shape.AboveHem(p) - 1.9f, .16f, Paint.TopFold, Paint.Top);
    }

    void PaintTank(Piece piece)
    {
        // Side panels that end below the arm.
        piece.Fill(p => MathF.Max(MathF.Abs(p.Z + 1.4f) - .17f * (122 - p.Y), 8 - MathF.Abs(p.X)), Paint.Second, Paint.Top);
        piece.Band(p => shape.AboveHem(p) - 1.6f, .16f, Paint.TopFold, Paint.Top);
    }

    void PaintJacket(Piece piece)
    {
        // A stripe along the upper side of the sleeves; what the cut finds below them gets its colour back.
        piece.Band(p => p.Z + 2.2f, 1.1f, Paint.Accent);
        piece.Fill(AboveSleeve, Paint.Top);
        piece.Band(p => p.Z > 0 ? p.X : 9, .34f, Paint.Trim);
        piece.Fill(shape.FromHoodSeam, Paint.Top);
        // Open at the top: a wedge of the shirt below, drawn on the same surface; higher up the hood is its border.
        piece.Fill(p => MathF.Max(MathF.Max(MathF.Abs(p.X) - .42f * (p.Y - 124.2f), -p.Z), -shape.FromHoodSeam(p)), Paint.Under);
        piece.Fill(p => MathF.Max(TopShape.HoodOpening(p) - .25f, shape.FromHoodSeam(p)), Paint.Second);
        piece.Band(shape.FromHoodSeam, .13f, Paint.TopFold, Paint.Top);
        piece.Fill(p => MathF.Min(43.6f - OnSleeve(p, 20), shape.AboveHem(p) - 3.6f), Paint.Second);
        // Slanted pockets.
        piece.Band(p => p.Z > 0 && p.Y is > 93 and < 104 ? MathF.Abs(p.X) - 13.4f + (p.Y - 93) * .32f : 9, .17f, Paint.TopFold, Paint.Top);
    }

    void PaintCompression(Piece piece)
    {
        // Panels follow the muscles: a yoke over the shoulders, a wedge along the flank.
        float Yoke(Vector3 p)
        {
            // Steeper at the shoulders, so that its border crosses them instead of running along them.
            float x = MathF.Abs(p.X), outside = MathF.Max(0, x - 11);
            return 130 + .56f * x + .09f * outside * outside - p.Y - 2 * Ramp(2, -4, p.Z);
        }
        piece.Fill(Yoke, Paint.Second);
        piece.Band(Yoke, .34f, Paint.Accent);
        piece.Fill(p => MathF.Max(MathF.Abs(p.Z + 1.5f) - .15f * (122 - p.Y), MathF.Max(8 - MathF.Abs(p.X), MathF.Abs(p.X) - 18.5f)),
            Paint.Second, Paint.Top);
        piece.Fill(p => shape.SleeveEnd - 1.2f - OnSleeve(p, 17), Paint.Accent);
    }

    /// <summary>Cords hang from the hood, one a little longer.</summary>
    void AddCord(Piece piece, int side)
    {
        Vector3 On(float x, float y) => new(x * side, y, DepthAt(shape.Distance, x * side, y) + .2f);
        float end = side > 0 ? 119 : 121.5f;
        Vector3[] line = [.. Spline.Smooth(10, On(4.2f, 135), On(4.8f, 129), On(4.5f, end)).Select(p => On(p.X * side, p.Y))];
        piece.AddTube(line, .26f, .26f, Vector3.UnitX, Paint.Trim, corners: 5);
        piece.AddTube([On(4.5f, end + .4f), On(4.5f, end - 1.1f)], .42f, .42f, Vector3.UnitX, Paint.Accent, corners: 6);
    }
}
