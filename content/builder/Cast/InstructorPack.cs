using System.Globalization;
using System.Text;

namespace Content.Cast;

/// <summary>What the game gets of an instructor, all below "cast/" and his number.</summary>
/// <remarks>
/// Meshes under the names of <see cref="Figure"/>; pictures "iris", "lights", "blush", and "palette" and "emblem" in a folder for each kit, with another "Body" if
/// its cut differs;
/// and the text "figure", from which his template is put together:
/// <code>
/// reference 1.1163                        size of the node "Reference"
/// head 0.9531                             size of the node "Head"
/// colour 1583D0                           marks what is his on the screens
/// kit home                                a folder with the colours of his outfit; the first is his usual one
/// renderer Body skin costume              a mesh and the materials of its sub-meshes
/// bone Hair0_1 Head 0 1.6599 0.0937       a bone that only he has, its parent, and its place in the figure's space, metres, no turn
/// </code>
/// A bone that ends in "_End" moves nothing: it says where the chain above it ends.
/// </remarks>
static class InstructorPack
{
    public static void Fill(AssetPack pack, Instructor man)
    {
        var figure = new Figure(man);
        string folder = $"cast/{man.Id}/";
        foreach (var limb in figure.Limbs) pack.Add(folder + limb.Mesh.Name, AssetType.Mesh, limb.Mesh.ToBytes());
        foreach (var kit in man.Kits)
        {
            if (kit.Cut is { } cut) pack.Add($"{folder}{kit.Name}/{Figure.Body}", AssetType.Mesh, figure.Dress(man.Outfit with { Top = cut, Towel = false }).Mesh.ToBytes());
            pack.Add($"{folder}{kit.Name}/palette", AssetType.Picture, CastPalette.Of(man, kit).ToPng());
            pack.Add($"{folder}{kit.Name}/emblem", AssetType.Picture, Emblems.Draw(kit.Sequins > 0 ? Emblem.None : man.Outfit.Emblem, kit).Png);
        }
        pack.Add(folder + "iris", AssetType.Picture, FacePictures.Iris(man.Face).Png);
        pack.Add(folder + "lights", AssetType.Picture, FacePictures.Lights().Png);
        pack.Add(folder + "blush", AssetType.Picture, FacePictures.Blush().Png);
        pack.AddText(folder + "figure", Describe(man, figure));
        var studio = new Studio(man, figure);
        Portraits.AddTo(pack, studio);
        RunnerFilm.AddTo(pack, studio);
    }

    static string Describe(Instructor man, Figure figure)
    {
        var text = new StringBuilder();
        Line($"reference {man.BodySize:0.####}");
        Line($"head {man.HeadSize:0.####}");
        Line($"colour {man.Interface:X6}");
        foreach (var kit in man.Kits) Line($"kit {kit.Name}");
        foreach (var limb in figure.Limbs) Line($"renderer {limb.Mesh.Name} {string.Join(' ', limb.Slots.Select(Paints.NameOf))}");
        foreach (var (name, parent, place) in HairBones.For(figure[Figure.Hair].Mesh.Bones))
        {
            var p = MeshWriter.ToGame(place);
            Line($"bone {name} {parent} {p.X:0.####} {p.Y:0.####} {p.Z:0.####}");
        }
        return text.ToString();

        void Line(FormattableString line) => text.Append(line.ToString(CultureInfo.InvariantCulture)).Append('\n');
    }
}
