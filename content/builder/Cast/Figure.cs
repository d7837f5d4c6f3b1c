using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>One mesh of an instructor and the materials of its sub-meshes.</summary>
sealed record Limb(Mesh Mesh, Slot[] Slots);

/// <summary>An instructor's meshes: body and clothes, hair, headwear, and the renderers of the face under the names that the rig looks for.</summary>
sealed class Figure
{
    public const string Body = "Body", Hair = "Hair", Headwear = "Headwear", Headset = "Headset", Mouth = "M_Mth_B_Def", Lids = "M_Eye_B_Def",
        Brows = "M_Brw_B_Def", Fang = "Fang", LeftEye = "M_PupALL_L_A_Def", RightEye = "M_PupALL_R_A_Def";

    readonly Instructor man;
    readonly BodyShape body;
    readonly BodyWeights weights;

    public IReadOnlyList<Limb> Limbs { get; }

    public Limb this[string name] => Limbs.First(l => l.Mesh.Name == name);

    public Figure(Instructor man)
    {
        this.man = man;
        body = new(man.Build);
        weights = new(body);
        Func<IEnumerable<Limb>>[] jobs = [() => [BuildBody()], BuildHead];
        var built = new IEnumerable<Limb>[jobs.Length];
        Parallel.For(0, jobs.Length, i => built[i] = [.. jobs[i]()]);
        Limbs = [.. built.SelectMany(limbs => limbs)];
    }

    Figure(Figure other, Instructor man)
    {
        (this.man, body, weights) = (man, other.body, other.weights);
        Limbs = [other[Body], .. BuildHead()];
    }

    /// <summary>The same man with another face.</summary>
    public Figure With(FaceDesign face) => new(this, man with { Face = face });

    /// <summary>His body in other clothes.</summary>
    public Limb Dress(OutfitDesign outfit) => new Figure(man with { Outfit = outfit }, body, weights).BuildBody();

    Figure(Instructor man, BodyShape body, BodyWeights weights) => (this.man, this.body, this.weights, Limbs) = (man, body, weights, []);

    Limb BuildBody()
    {
        var outfit = man.Outfit;
        var top = new TopShape(body, outfit);
        var bottom = new BottomGarment(body, outfit);
        var garment = new TopGarment(top, body, outfit);
        List<Func<Piece>> makers =
        [
            () => BuildUpperSkin(top), BuildHands, () => BuildLegs(bottom), garment.Build, bottom.Build, new Shoes(outfit.HighShoes).Build,
            () => DrawCreases(top, bottom),
        ];
        if (outfit.WristbandLeft) makers.Add(() => Accessories.Wristband(body, true));
        if (outfit.WristbandRight) makers.Add(() => Accessories.Wristband(body, false));
        if (outfit.Towel) makers.Add(() => Accessories.Towel(body, top));
        var writer = new MeshWriter();
        foreach (var piece in Make(makers)) AddTo(writer, piece);
        return writer.Write(Body);
    }

    static Piece[] Make(List<Func<Piece>> makers)
    {
        var pieces = new Piece[makers.Count];
        Parallel.For(0, pieces.Length, i => pieces[i] = makers[i]());
        return pieces;
    }

    /// <summary>Gives a piece its bones, then the length of his face.</summary>
    void AddTo(MeshWriter writer, Piece piece)
    {
        var bones = new VertexWeights[piece.Vertices.Count];
        Parallel.For(0, bones.Length, i => bones[i] = weights.At(piece.Vertices[i].Position));
        writer.Add(piece.Deform(Lengthen), i => bones[i]);
    }

    /// <summary>A longer face: everything below the eyes moves down, less and less along the neck.</summary>
    Vector3 Lengthen(Vector3 p)
    {
        const float eyes = 9;
        float height = (p.Y - HeadShape.Chin.Y) / HeadShape.Scale;
        float drop = height > 0 ? MathF.Max(0, eyes - height) : eyes * Ramp(-8, 0, height);
        return p with { Y = p.Y - man.Face.Length * HeadShape.Scale * drop };
    }

    IEnumerable<Limb> BuildHead()
    {
        var head = new HeadShape(man.Face, body);
        var relief = new FaceRelief(head);
        HairBuilder? hair = null;
        FaceDrawing.Pieces? drawing = null;
        Piece? skin = null, ears = null;
        Parallel.Invoke(() => hair = Haircuts.Build(man.Hair, head), () => drawing = new FaceDrawing(relief, man.Face).Build(),
            () => skin = head.BuildFace(Haircuts.Shaved(man.Hair.Cut)), () => ears = HeadShape.BuildEars());

        yield return new MeshWriter().Add(hair!.Piece.Deform(HeadShape.Place).Deform(Lengthen), i => hair.Weights[i]).Write(Hair);
        var mouth = new MeshWriter();
        foreach (var piece in (Piece[])[skin!, ears!, drawing!.Skin]) AddTo(mouth, piece.Deform(HeadShape.Place));
        yield return mouth.Write(Mouth);
        yield return Part(Lids, drawing.Lids);
        yield return Part(Brows, drawing.Brows);
        yield return Part(LeftEye, drawing.LeftEye);
        yield return Part(RightEye, drawing.RightEye, Slot.EyeRight);
        if (man.Face.Fang) yield return new MeshWriter().Add(FaceDrawing.Fang().Deform(p => p - 100 * Skeleton.Get("Head").Position), _ => VertexWeights.Only(HairBones.Head)).Write(Fang);
        var worn = new Piece();
        if (man.Outfit.Headband) worn.Append(Cast.Headwear.Headband(head));
        if (man.Face.Glasses)
        {
            worn.Append(Cast.Headwear.Glasses(man.Face, relief));
            worn.Outline = .3f;
        }
        if (worn.Triangles.Count > 0) yield return Part(Headwear, worn);
        // Not every dance wants it.
        if (man.Outfit.Headset) yield return Part(Headset, Cast.Headwear.Headset(2.7f));

        Limb Part(string name, Piece piece, Slot eyes = Slot.EyeLeft) => new MeshWriter()
            .Add(piece.Deform(HeadShape.Place).Deform(Lengthen), _ => VertexWeights.Only(HairBones.Head)).Write(name, eyes);
    }

    Piece BuildUpperSkin(TopShape top)
    {
        var piece = SurfaceNets.Build(body.UpperBody, new(-58, 97, -17), new(58, 151, 13), .95f, Paint.Skin);
        piece.Remove(p => p.Y > 149 || BodyShape.AlongArm(p) > BodyShape.Wrist - 1.2f || top.Distance(p) < -.2f);
        // Bare shoulders are outline in every pose.
        return Simplifier.Reduce(piece, man.Outfit.Top == TopCut.Tank ? 4600 : 2600);
    }

    static Piece BuildHands()
    {
        var piece = SurfaceNets.Build(BodyShape.Hand, new(44, 78, -8), new(74, 108, 8), .48f, Paint.Skin);
        piece.Remove(p => BodyShape.AlongArm(p) < BodyShape.Wrist - 2.4f);
        return Simplifier.Reduce(piece, 1000).WithMirrorImage();
    }

    Piece BuildLegs(BottomGarment bottom)
    {
        var piece = SurfaceNets.Build(p => Cut(body.Leg(p), 6.5f - p.Y, .4f), new(0, 5, -12), new(20, 84, 11), .85f, Paint.Skin);
        piece.Remove(p => bottom.Distance(p) < -.3f);
        if (man.Outfit.Bottom == BottomCut.ShortsOverTights) piece.Fill(p => 20 - p.Y, Paint.Under);
        piece.Fill(p => p.Y - 17, Paint.Sock);
        piece.Band(p => p.Y - 15, .5f, Paint.Accent, Paint.Sock);
        return Simplifier.Reduce(piece, man.Outfit.IsShort ? 1300 : 260).WithMirrorImage();
    }

    Piece DrawCreases(TopShape top, BottomGarment bottom)
    {
        var creases = new Creases(man.Id);
        creases.AddTop(top, man.Outfit.Top);
        creases.AddBottom(bottom, man.Outfit.IsShort);
        creases.AddSkin(body, man.Outfit.Top == TopCut.Tank, top.SleeveEnd, man.Outfit.Bottom == BottomCut.Shorts);
        return creases.Piece;
    }
}
