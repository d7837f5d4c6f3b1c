using System.Diagnostics.CodeAnalysis;
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// Names for colours, looks and icons, read from text:
/// <code>
/// &lt;Style&gt;
///   &lt;Colors ink="0D1A5C" blue="0255F2" /&gt;
///   &lt;Icons back="M30 10L16 24L30 38" /&gt;
///   &lt;Look name="button" face="white"&gt; &lt;Box bottom="8" radius="28" paint="face" /&gt; &lt;/Look&gt;
///   &lt;Kinds of="button"&gt; &lt;yellow face="FFE11F" text="blue" /&gt; &lt;/Kinds&gt;
///   &lt;Recipe name="Button" kind="yellow" text=""&gt; ... &lt;/Recipe&gt;
/// &lt;/Style&gt;
/// </code>
/// That gives the colour "ink", the looks "icon.back" and "button.yellow", the colour "button.yellow.text", and an element for markup that
/// stands for what the <see cref="Engine.Recipe"/> holds.
/// </summary>
public sealed class StyleSheet
{
    static readonly Dictionary<string, Type> Parts = new()
    {
        ["Box"] = typeof(BoxPart), ["Lanes"] = typeof(LanesPart), ["Rings"] = typeof(RingsPart), ["Arc"] = typeof(ArcPart), ["Path"] = typeof(PathPart),
    };

    /// <summary>Until one is shipped.</summary>
    static readonly StyleSheet Empty = new();

    static StyleSheet? current;
    readonly Dictionary<string, Color> colors = new() { ["white"] = Color.White, ["black"] = Color.Black, ["clear"] = Color.Clear };
    readonly Dictionary<string, Look> looks = [];
    readonly Dictionary<string, Recipe> recipes = [];
    readonly HashSet<string> missing = [];

    /// <summary>The one that the game ships as "Interface/Style", unless another one was set.</summary>
    [AllowNull]
    public static StyleSheet Current
    {
        get => (current ??= Resources.Load<StyleSheet>("Interface/Style")) ?? Empty;
        set
        {
            current = value;
            Interface.Restyle();
        }
    }

    /// <exception cref="MarkupException">Something in the text doesn't fit.</exception>
    public static StyleSheet Read(string text, string file, IAssetSource? assets = null)
    {
        var sheet = new StyleSheet();
        sheet.Add(text, file, new(file, assets ?? Resources.Source));
        return sheet;
    }

    void Add(string text, string file, MarkupReader reader)
    {
        foreach (var element in Markup.Parse(text, file).Elements())
        {
            switch (element.Name.LocalName)
            {
                case "Colors":
                    foreach (var color in element.Attributes()) colors[color.Name.LocalName] = ReadColor(color, file);
                    break;
                case "Icons":
                    foreach (var icon in element.Attributes())
                        AddLook($"icon.{icon.Name.LocalName}", [new PathPart(icon.Value)], new Dictionary<string, string>());
                    break;
                case "Look":
                    AddLook(Name(element, "name"), [.. element.Elements().Select(part => ReadPart(part))], Paints(element, new Dictionary<string, string>()));
                    break;
                case "Kinds":
                    string name = Name(element, "of");
                    if (!looks.TryGetValue(name, out var look)) throw new MarkupException(file, element, $"There is no look \"{name}\" above.");
                    foreach (var kind in element.Elements())
                        AddLook($"{name}.{kind.Name.LocalName}", look.Parts, Paints(kind, look.Paints));
                    break;
                case "Recipe":
                    recipes[Name(element, "name")] = new(element, file);
                    break;
                default:
                    throw new MarkupException(file, element, $"A style sheet has no <{element.Name.LocalName}>.");
            }
        }

        LookPart ReadPart(XElement element) => Parts.TryGetValue(element.Name.LocalName, out var type) ? (LookPart)reader.ReadData(element, type)
            : throw new MarkupException(file, element, $"A look has no <{element.Name.LocalName}>.");

        static Dictionary<string, string> Paints(XElement element, IReadOnlyDictionary<string, string> inherited)
        {
            var paints = new Dictionary<string, string>(inherited);
            foreach (var attribute in element.Attributes())
                if (attribute.Name != "name") paints[attribute.Name.LocalName] = attribute.Value;
            return paints;
        }

        string Name(XElement element, string attribute) =>
            (string?)element.Attribute(attribute) ?? throw new MarkupException(file, element, $"\"{attribute}\" is missing.");
    }

    internal Recipe? Recipe(string name) => recipes.GetValueOrDefault(name);

    public Sprite? Look(string name) => looks.GetValueOrDefault(name);

    /// <summary>A colour by its name, or as "RRGGBB". An unknown one is pink and stands in the log.</summary>
    /// <param name="where">Names may have a meaning of their own below a <see cref="Palette"/>.</param>
    public Color ColorOf(string paint, SceneObject? where = null)
    {
        for (var place = where; place != null; place = place.Transform.Parent?.Object)
            if (place.Get<Palette>() is { } palette && palette.TryGet(paint, out var own)) return own;
        if (colors.TryGetValue(paint, out var color)) return color;
        int dot = paint.LastIndexOf('.');
        if (dot > 0 && looks.TryGetValue(paint[..dot], out var look) && look.Paints.TryGetValue(paint[(dot + 1)..], out string? named))
            return ColorOf(named, where);
        try
        {
            return colors[paint] = Color.Parse(paint);
        }
        catch (FormatException)
        {
            if (missing.Add(paint)) Log.Error($"The style sheet has no colour \"{paint}\" ({where}).");
            return new(1, 0, 1);
        }
    }

    void AddLook(string name, IReadOnlyList<LookPart> parts, IReadOnlyDictionary<string, string> paints) =>
        looks[name] = new(parts, paints) { Name = name };

    Color ReadColor(XAttribute color, string file)
    {
        if (colors.TryGetValue(color.Value, out var other)) return other;
        try
        {
            return Color.Parse(color.Value);
        }
        catch (FormatException e)
        {
            throw new MarkupException(file, color, e.Message, e);
        }
    }
}
