/*
 * Fills two packs from the "props" pack. Fill copies its entries, writes a material into each
 * template and adds the three materials and a map from the game's resource paths to the templates.
 * FillHeld runs Fill into a scratch pack first and picks the props of shows from the result, so
 * both packs get the same materials and palette name. InHand then places those templates at the
 * grip of a right hand.
 */
using System.Text;
using System.Xml.Linq;
using Content.Costumes;
using Content.Motions;
using static System.FormattableString;

namespace Content.Stage;

/// <summary>
/// Makes the bundle of all props: the cast's meshes and templates with the material in which the stage shows them. Those of songs that several perform ship
/// with the game, as they lie in a right hand.
/// </summary>
public static class PropRoom
{
    const string Source = "props", Palette = "props/palette", Material = "props/material", Smooth = "props/smooth", OnFloor = "props/on-floor";

    static readonly string[] OfShows = ["sparkler"], OfChinaOrSteel = ["cup", "bottle"];

    public static IEnumerable<Job> Jobs() =>
    [
        new("vemloprops", ["content/builder/Stage/PropRoom.cs"], [Source], (pack, made) => Fill(pack, made[Source]), .01f)
        {
            Destination = Destination.Bundle, Path = "3dlive/vemloprops/all",
        },
        new("dances/props",
            ["content/builder/Stage/PropRoom.cs", "content/builder/Motions/Clips/Props.cs"],
            [Source], (pack, made) => FillHeld(pack, made[Source]), .01f)
        {
            Destination = Destination.Game,
        },
    ];

    static void Fill(AssetPack pack, AssetPack cast)
    {
        foreach (var (name, type) in cast.Entries)
        {
            cast.TryGet(name, type, out var data);
            // The slice cuts off "props/": "props/cup" becomes "cup" and gets the smooth material,
            // "mat" the one for the floor, an unlisted name the plain one.
            if (type == AssetType.Markup) data = WithMaterial(Encoding.UTF8.GetString(data.Span), MaterialOf(name[(Source.Length + 1)..]));
            // The palette is read pixel by pixel.
            pack.Add(name == Palette ? Palette + ".sharp" : name, type, data);
        }
        // The map of thrown shadows knows only performers: without the last value a cup would show what falls on the chin behind it.
        pack.AddMarkup(Material, $"""<Material shader="Character/Costume" _Palette="{Palette}.sharp" _DisableDropShadow="1" />""");
        pack.AddMarkup(Smooth, $"""<Material shader="Character/Costume" _Palette="{Palette}.sharp" _Polish="0.7" _DisableDropShadow="1" />""");
        pack.AddMarkup(OnFloor, $"""<Material shader="Character/OnFloor" _Palette="{Palette}.sharp" />""");
        // Several things may share a mesh; Distinct keeps their record from being written twice.
        var assets = new XElement("GameAssetMap", new XElement("records", Props.Things.Select(thing => thing.Mesh).Distinct().Select(mesh =>
            new XElement(
                "AssetRecord",
                new XAttribute("key", CostumeTables.ToProp(mesh, "", "").GetResourcePath()),
                new XAttribute("Template", $"{Source}/{mesh}")))));
        pack.AddMarkup($"{Source}/assets", assets.ToString());
    }

    static string MaterialOf(string prop) => prop == "mat" ? OnFloor : OfChinaOrSteel.Contains(prop) ? Smooth : Material;

    static void FillHeld(AssetPack pack, AssetPack cast)
    {
        var all = new AssetPack();
        Fill(all, cast);
        foreach (var (name, type) in all.Entries)
        {
            all.TryGet(name, type, out var data);
            // The whole name must match, so "props/sparkler" is taken but a longer name that
            // merely begins so is not.
            string? held = OfShows.FirstOrDefault(prop => name == $"{Source}/{prop}");
            // The template moves to "Template/Prop/sparkler", while its other entries keep their
            // names. The prefix also catches "props/palette.sharp", the name under which Fill
            // stores the palette. Of the materials just the plain one comes along: a prop that
            // MaterialOf gives another one would need that added here.
            if (held != null && type == AssetType.Markup) pack.AddMarkup($"Template/Prop/{held}", InHand(Encoding.UTF8.GetString(data.Span)));
            else if (held != null || name == Material || name.StartsWith(Palette, StringComparison.Ordinal)) pack.Add(name, type, data);
        }
    }

    static string InHand(string template)
    {
        var (place, turn) = Props.Grip(side: 1);
        var angles = Turn.ToAngles(turn);
        var root = XElement.Parse(template);
        // The last Object in document order is the one moved. It must not carry either attribute
        // yet, as XElement refuses a second of the same name.
        var held = root.Descendants("Object").Last();
        held.Add(new XAttribute("LocalPosition", Invariant($"{place.X:0.####}, {place.Y:0.####}, {place.Z:0.####}")));
        held.Add(new XAttribute("LocalRotation", Invariant($"{angles.X:0.##}, {angles.Y:0.##}, {angles.Z:0.##}")));
        return root.ToString();
    }

    static byte[] WithMaterial(string template, string material)
    {
        var root = XElement.Parse(template);
        // Single throws unless the template has exactly one MeshRenderer.
        root.Descendants("MeshRenderer").Single().Add(new XElement("materials", new XElement("Material", new XAttribute("value", material))));
        return Encoding.UTF8.GetBytes(root.ToString());
    }
}
