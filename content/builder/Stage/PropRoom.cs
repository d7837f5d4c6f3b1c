using System.Text;
using System.Xml.Linq;
using Engine;

namespace Content.Stage;

/// <summary>Makes the bundle of all props: the cast's meshes and templates with the material in which the stage shows them.</summary>
public static class PropRoom
{
    const string Source = "props", Palette = "props/palette", Material = "props/material";

    public static IEnumerable<Job> Jobs() =>
    [
        new("vemloprops", ["content/builder/Stage/PropRoom.cs"], [Source], (pack, made) => Fill(pack, made[Source]), .01f)
        {
            Destination = Destination.Bundle, Path = "3dlive/vemloprops/all",
        },
    ];

    static void Fill(AssetPack pack, AssetPack cast)
    {
        foreach (var (name, type) in cast.Entries)
        {
            cast.TryGet(name, type, out var data);
            if (type == AssetType.Markup) data = WithMaterial(Encoding.UTF8.GetString(data.Span));
            // The palette is read pixel by pixel.
            pack.Add(name == Palette ? Palette + ".sharp" : name, type, data);
        }
        pack.Add(Material, AssetType.Markup, Encoding.UTF8.GetBytes($"""<Material shader="Character/Costume" _Palette="{Palette}.sharp" />"""));
    }

    static byte[] WithMaterial(string template)
    {
        var root = XElement.Parse(template);
        root.Descendants("MeshRenderer").Single().Add(new XElement("materials", new XElement("Material", new XAttribute("value", Material))));
        return Encoding.UTF8.GetBytes(root.ToString());
    }
}
