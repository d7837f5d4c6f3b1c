using System.Xml.Linq;

namespace Content.Costumes;

/// <summary>The materials of an instructor: their shaders and the pictures that these want.</summary>
static class Surfaces
{
    /// <summary>Lids and brows are ink that shows through the fringe, unlike the rest of the face.</summary>
    const string Lines = "face_lines";

    static readonly Dictionary<string, (string Shader, (string Property, string Picture)[] Pictures)> All = new()
    {
        ["skin"] = ("Character/Skin", []),
        ["face"] = ("Hollenmark/Corvane/Face", [("_BlushMap", "blush")]),
        [Lines] = ("Character/Lines", []),
        ["eye_l"] = ("Hollenmark/Corvane/Eye", [("_Iris", "iris"), ("_Lights", "lights")]),
        ["eye_r"] = ("Hollenmark/Corvane/Eye", [("_Iris", "iris"), ("_Lights", "lights")]),
        ["hair"] = ("Character/Hair", []),
        ["costume"] = ("Character/Costume", [("_Emblem", "emblem")]),
    };

    public static IEnumerable<string> Names => All.Keys;

    /// <summary>The material for a part of a mesh, by the name that the cast gives it.</summary>
    public static string NameOf(string mesh, string slot) => mesh is "M_Eye_B_Def" or "M_Brw_B_Def" && slot == "face" ? Lines : slot;

    /// <param name="picture">Where a picture lies.</param>
    public static XElement Write(string name, Func<string, string> picture) => new("Material", new XAttribute("shader", All[name].Shader),
        Pictures(name).Select(p => new XAttribute(p.Property, picture(p.Picture))));

    /// <summary>What a material wears in another kit.</summary>
    public static IEnumerable<(string Property, string Picture)> Pictures(string name) => [("_Palette", "palette"), .. All[name].Pictures];
}
