namespace Content.Cast;

/// <summary>
/// A mesh of the game, posed for a picture: back in the space of the pieces, with expression and bones applied as a graphics card
/// would do it.
/// </summary>
sealed class PosedMesh
{
    public readonly Mesh Source;
    public readonly Vector3[] Positions, Normals, Outlines;
    /// <summary>For each triangle.</summary>
    public readonly Slot[] Slots;

    /// <param name="resize">Changes the size of bones before they turn: see <see cref="SmallFigure"/>.</param>
    public PosedMesh(Limb limb, Matrix4x4[] bones, string expression, SmallFigure? resize = null)
    {
        Source = limb.Mesh;
        int count = Source.Positions.Length;
        (Positions, Normals, Outlines) = (new Vector3[count], new Vector3[count], new Vector3[count]);
        // Coarse ones come after these.
        Slots = new Slot[Source.SubMeshes.Sum(part => part.Count) / 3];
        for (int s = 0; s < limb.Slots.Length; s++)
            Slots.AsSpan(Source.SubMeshes[s].Start / 3, Source.SubMeshes[s].Count / 3).Fill(limb.Slots[s]);

        Vector3[] rest = [.. Source.Positions];
        if (Source.BlendShapes.FirstOrDefault(s => s.Name == expression) is { } shape)
            for (int i = 0; i < shape.Vertices.Length; i++) rest[shape.Vertices[i]] += shape.Offsets[i];
        int[] numbers = [.. Source.Bones.Select(NumberOf)];
        Parallel.For(0, count, i =>
        {
            var mirror = new Vector3(-1, 1, 1);
            Vector3 place = rest[i] * mirror * 100, normal = Source.Normals[i] * mirror;
            var outline = new Vector3(Source.Uv2[i].X, Source.Uv2[i].Y, Source.Uv2[i].Z) * mirror;
            for (int k = 0; k < 4 && Source.IsSkinned; k++)
            {
                float share = Source.BoneWeights[i][k];
                if (share <= 0) continue;
                int bone = numbers[Source.BoneIndices[i] >> 8 * k & 255];
                var transform = bones[bone];
                Positions[i] += Vector3.Transform(resize?.Place(place, bone) ?? place, transform) * share;
                Normals[i] += Vector3.TransformNormal(resize?.Normal(normal, bone) ?? normal, transform) * share;
                Outlines[i] += Vector3.TransformNormal(resize?.Normal(outline, bone) ?? outline, transform) * share;
            }
            (Normals[i], Outlines[i]) = (Sdf.Unit(Normals[i]), Sdf.Unit(Outlines[i]));
        });
    }

    /// <summary>A thing without bones.</summary>
    public PosedMesh(Limb limb) : this(limb, [], "")
    {
        var mirror = new Vector3(-1, 1, 1);
        for (int i = 0; i < Positions.Length; i++)
        {
            (Positions[i], Normals[i]) = (Source.Positions[i] * mirror * 100, Source.Normals[i] * mirror);
            Outlines[i] = new Vector3(Source.Uv2[i].X, Source.Uv2[i].Y, Source.Uv2[i].Z) * mirror;
        }
    }

    static int NumberOf(string bone)
    {
        for (int i = 0; i < HairBones.All.Count; i++)
            if (HairBones.All[i].Name == bone) return HairBones.First + i;
        return Skeleton.IndexOf(bone);
    }
}

/// <summary>A man in a kit, ready to be drawn.</summary>
sealed record Model(IReadOnlyList<PosedMesh> Meshes, CastPalette Palette, CastDrawing Iris, CastDrawing Lights, CastDrawing Blush, CastDrawing Emblem)
{
    public float Lowest => Meshes.Min(m => m.Positions.Min(p => p.Y));
    public float Highest => Meshes.Max(m => m.Positions.Max(p => p.Y));

    /// <summary>Puts the lowest point on the floor.</summary>
    public Model OnFloor() => Move(new(0, -Lowest, 0));

    /// <summary>For lying figures, whose middle is not between their feet.</summary>
    public Model Centred() => Move(new(0, 0, -(Meshes.Min(m => m.Positions.Min(p => p.Z)) + Meshes.Max(m => m.Positions.Max(p => p.Z))) / 2));

    Model Move(Vector3 shift)
    {
        foreach (var mesh in Meshes)
            for (int i = 0; i < mesh.Positions.Length; i++) mesh.Positions[i] += shift;
        return this;
    }
}
