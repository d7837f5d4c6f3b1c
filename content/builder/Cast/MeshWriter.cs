namespace Content.Cast;

/// <summary>Joins pieces into a mesh of the game.</summary>
/// <remarks>
/// What a shader needs to know about the meshes of instructors and props:
/// <code>
/// Normals   for light; faces and hair are bent so that the two tones look drawn
/// Uv0.xy    place in the slot's picture: costume = emblem (mostly far outside of it: clamp to transparent), face = blush, eyes = iris
/// Uv0.z     metres by which the vertex is drawn nearer to the viewer: ink must not sink into what it lies on
/// Uv1.x     paint = column of the palette, the same for all three corners of a triangle
/// Uv1.yzw   hair: metres to the edge of its lock; ring of light (0 crown, about 1 widest part of the head); 0 root to 1 tip
///           eyes: metres below the edge of the upper lid, which throws a shadow
///           lines without width, which only tears draw: nothing; -1 or 1 for their two borders; 1 a lower lid, 2 a cheek. Uv0.x leads along them
/// Uv2.xyz   normal for the outline, averaged over all vertices at one place
/// Uv2.w     width of the outline, 1 = usual, 0 = none
///
/// The palette is a picture as wide as there are paints; row 0 is its top row. Read it without filtering. All rows are colours:
/// 0 in the light    1 in the shade    2 outline    3 tips of hair in the light    4 what a highlight adds (black: none)
/// A paint whose rows 0 and 1 are equal is ink, which light does not change. Another kit of an instructor is just another palette
/// (and another emblem, which covers the paint by its alpha).
///
/// Each sub-mesh is a material slot; the text "figure" names them. Hair is to be drawn from both sides, all else from outside only.
/// Eyes: the white is the paint, the iris lies on it by its alpha and is moved and scaled about its middle, the lights are a picture of
/// their own on top. Eyes and brows are meant to show faintly through the fringe.
/// </code>
/// </remarks>
sealed class MeshWriter
{
    /// <summary>Of the triangles. Small things stay as they are.</summary>
    const float CoarseShare = .42f;
    const int SmallPiece = 1300;

    readonly List<(Piece Piece, Func<int, VertexWeights>? Weights)> parts = [];

    /// <param name="weights">For each vertex of the piece; without, no bones move it.</param>
    public MeshWriter Add(Piece piece, Func<int, VertexWeights>? weights = null)
    {
        parts.Add((piece, weights));
        return this;
    }

    public static Vector3 ToGame(Vector3 p) => new Vector3(0 - p.X, p.Y, p.Z) / 100;

    /// <param name="eyes">The slot of eyes, which have no paint of their own side.</param>
    public Limb Write(string name, Slot eyes = Slot.EyeLeft)
    {
        List<Vector3> positions = [], normals = [];
        List<Vector4> picture = [], detail = [], outline = [], shares = [];
        List<uint> indices = [];
        SortedDictionary<Slot, List<int>> triangles = [], coarse = [];
        var shapes = new Dictionary<string, (List<int> Vertices, List<Vector3> Offsets)>();
        var bones = new List<int>();
        foreach (var (piece, weights) in parts)
        {
            var places = new Dictionary<(int, Paint), int>(piece.Vertices.Count);
            Sort(piece.Triangles, triangles);
            // Locks sway, but nothing folds them like an elbow.
            var joints = name == Figure.Hair ? null : weights;
            int fewer = (int)(piece.Triangles.Count * CoarseShare);
            Sort(piece.Triangles.Count < SmallPiece ? piece.Triangles : Simplifier.Coarser(piece, fewer, joints), coarse);
            foreach (var (shape, offsets) in piece.Shapes)
            {
                if (!shapes.TryGetValue(shape, out var moved)) shapes[shape] = moved = ([], []);
                foreach (var ((vertex, _), place) in places)
                    if (offsets[vertex].LengthSquared() > 1e-8f)
                    {
                        moved.Vertices.Add(place);
                        moved.Offsets.Add(ToGame(offsets[vertex]));
                    }
            }

            void Sort(List<Triangle> from, SortedDictionary<Slot, List<int>> to)
            {
                foreach (var t in from)
                {
                    var slot = t.Paint == Paint.EyeWhite ? eyes : Paints.SlotOf(t.Paint);
                    if (!to.TryGetValue(slot, out var list)) to[slot] = list = [];
                    // The game looks at the other side of the mirror.
                    list.AddRange([Place(t.A, t.Paint), Place(t.C, t.Paint), Place(t.B, t.Paint)]);
                }
            }

            int Place(int vertex, Paint paint)
            {
                if (places.TryGetValue((vertex, paint), out int known)) return known;
                var v = piece.Vertices[vertex];
                positions.Add(ToGame(v.Position));
                normals.Add(v.Normal * new Vector3(-1, 1, 1));
                picture.Add(new(v.Picture, piece.Lift / 100, 0));
                detail.Add(new((int)paint, v.Detail.X / 100, v.Detail.Y, v.Detail.Z));
                outline.Add(new(0, 0, 0, piece.Outline));
                if (weights?.Invoke(vertex) is { } w)
                {
                    indices.Add((uint)(Bone(w.A) | Bone(w.B) << 8 | Bone(w.C) << 16 | Bone(w.D) << 24));
                    shares.Add(new(w.A.Share, w.B.Share, w.C.Share, w.D.Share));
                }
                return places[(vertex, paint)] = positions.Count - 1;
            }
        }
        AverageOutlines(positions, normals, outline);
        var order = new List<int>();
        SubMesh[] subMeshes = [.. triangles.Keys.Select(slot => Append(triangles[slot]))];
        SubMesh[] coarseSubMeshes = [.. triangles.Keys.Select(slot => Append(coarse.GetValueOrDefault(slot) ?? []))];
        var mesh = new Mesh
        {
            Name = name, Positions = [.. positions], Normals = [.. normals], Uv0 = [.. picture], Uv1 = [.. detail], Uv2 = [.. outline],
            BoneIndices = [.. indices], BoneWeights = [.. shares], Indices = [.. order], SubMeshes = subMeshes,
            CoarseSubMeshes = coarseSubMeshes,
            BlendShapes = [.. shapes.Select(s => new BlendShape(s.Key, [.. s.Value.Vertices], [.. s.Value.Offsets]))],
            Bones = [.. bones.Select(BoneName)],
            BindPoses = [.. bones.Select(b => Matrix4x4.CreateTranslation(-BonePosition(b)))],
        };
        mesh.Changed();
        return new(mesh, [.. triangles.Keys]);

        SubMesh Append(List<int> list)
        {
            order.AddRange(list);
            return new(order.Count - list.Count, list.Count);
        }

        int Bone((int Bone, float Share) weight)
        {
            if (weight.Share <= 0) return 0;
            int place = bones.IndexOf(weight.Bone);
            if (place >= 0) return place;
            bones.Add(weight.Bone);
            return bones.Count - 1;
        }
    }

    static string BoneName(int bone) => bone < HairBones.First ? Skeleton.Bones[bone].Name : HairBones.All[bone - HairBones.First].Name;

    static Vector3 BonePosition(int bone) =>
        bone < HairBones.First ? Skeleton.Bones[bone].Position : ToGame(HairBones.All[bone - HairBones.First].Position);

    static void AverageOutlines(List<Vector3> positions, List<Vector3> normals, List<Vector4> outline)
    {
        var sums = new Dictionary<Vector3, Vector3>(positions.Count);
        for (int i = 0; i < positions.Count; i++) sums[positions[i]] = sums.GetValueOrDefault(positions[i]) + normals[i];
        for (int i = 0; i < positions.Count; i++) outline[i] = new(Sdf.Unit(sums[positions[i]]), outline[i].W);
    }
}
