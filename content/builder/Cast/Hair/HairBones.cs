using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>
/// Bones that let hair swing: a chain of two in each of eight directions around the head and one of three for a tail, all below
/// "Head". They follow the skeleton's bones in the numbering of <see cref="VertexWeights"/>.
/// </summary>
static class HairBones
{
    const int Sectors = 8;

    public static readonly int First = Skeleton.Bones.Count, Head = Skeleton.IndexOf("Head");

    /// <param name="End">Where the chain ends, for the last bone of one.</param>
    public sealed record Bone(string Name, string Parent, Vector3 Position, Vector3? End = null);

    /// <summary>Positions in the space of the pieces.</summary>
    public static readonly IReadOnlyList<Bone> All = [.. Around(), .. Tail()];

    static IEnumerable<Bone> Around()
    {
        for (int i = 0; i < Sectors; i++)
        {
            var (x, z) = MathF.SinCos(i * MathF.Tau / Sectors);
            Vector3 At(float wide, float height, float deep) => HeadShape.Place(new(wide * x, height, deep * z - .9f));
            yield return new($"Hair{i}_1", "Head", At(8.5f, 16.5f, 9.5f));
            yield return new($"Hair{i}_2", $"Hair{i}_1", At(9.4f, 11.5f, 10.4f), At(9.8f, 6.5f, 10.8f));
        }
    }

    static IEnumerable<Bone> Tail()
    {
        yield return new("Tail1", "Head", HeadShape.Place(new(1.2f, 15.5f, -14)));
        yield return new("Tail2", "Tail1", HeadShape.Place(new(4.6f, 7, -14)));
        yield return new("Tail3", "Tail2", HeadShape.Place(new(7.8f, -3.5f, -13)), HeadShape.Place(new(9.4f, -15, -11.4f)));
    }

    /// <summary>The chains that a mesh uses, each with the node at its end: names, parents and places.</summary>
    public static IEnumerable<(string Name, string Parent, Vector3 Place)> For(IReadOnlyCollection<string> used)
    {
        for (int i = 0; i < All.Count; i++)
        {
            var bone = All[i];
            if (!used.Contains(bone.Name)) continue;
            yield return (bone.Name, bone.Parent, bone.Position);
            bool goesOn = i + 1 < All.Count && All[i + 1].Parent == bone.Name;
            if (!goesOn || !used.Contains(All[i + 1].Name))
                yield return (bone.Name + "_End", bone.Name, goesOn ? All[i + 1].Position : bone.End!.Value);
        }
    }

    /// <summary>Hair at an azimuth, <paramref name="along"/> from its root (0) to its tip (1). Roots stay with the head.</summary>
    public static VertexWeights At(float azimuth, float along)
    {
        if (along <= .3f) return VertexWeights.Only(Head);
        int sector = ((int)MathF.Round(azimuth / 45) % Sectors + Sectors) % Sectors, bone = First + sector * 2;
        float middle = Ramp(.30f, .65f, along), tip = Ramp(.62f, .95f, along);
        return VertexWeights.Of([(Head, 1 - middle), (bone, middle * (1 - tip)), (bone + 1, middle * tip)]);
    }

    public static VertexWeights OnTail(float along)
    {
        int bone = First + Sectors * 2;
        float first = Ramp(.05f, .3f, along), second = Ramp(.3f, .6f, along), third = Ramp(.6f, .9f, along);
        return VertexWeights.Of(
            [(Head, 1 - first), (bone, first * (1 - second)), (bone + 1, first * second * (1 - third)), (bone + 2, first * second * third)]);
    }
}
