using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// An element of our own for markup. The recipe's attributes are its parameters with their defaults; "{name}" in what it holds is replaced by
/// them, an element whose "if" comes out empty is left out, and one with "as" takes that name. All other attributes and the children of the
/// element that uses the recipe go to the recipe's outermost element. "{self}" is different in each use, for ids.
/// </summary>
sealed partial class Recipe
{
    static int uses;
    readonly XElement body;
    readonly Dictionary<string, string> defaults;

    public Recipe(XElement recipe, string file)
    {
        body = recipe.Elements().Count() == 1 ? recipe.Elements().Single()
            : throw new MarkupException(file, recipe, "A recipe holds one element, with everything else inside.");
        defaults = recipe.Attributes().Where(a => a.Name != "name").ToDictionary(a => a.Name.LocalName, a => a.Value);
    }

    public XElement Write(XElement use)
    {
        // The stroke keeps the fifth "off1" and the fifteenth "off" apart.
        var values = new Dictionary<string, string>(defaults) { ["self"] = $"_{++uses}" };
        foreach (var attribute in use.Attributes())
            if (defaults.ContainsKey(attribute.Name.LocalName)) values[attribute.Name.LocalName] = attribute.Value;
        var written = new XElement(body);
        foreach (var element in written.DescendantsAndSelf().ToArray())
        {
            foreach (var attribute in element.Attributes())
                attribute.Value = Placeholder().Replace(attribute.Value, match => values.GetValueOrDefault(match.Groups[1].Value, match.Value));
            if (element.Attribute("if") is { } condition)
            {
                condition.Remove();
                if (condition.Value == "") element.Remove();
            }
            if (element.Attribute("as") is { } name)
            {
                name.Remove();
                if (name.Value != "") element.Name = name.Value;
            }
        }
        foreach (var attribute in use.Attributes())
            if (!defaults.ContainsKey(attribute.Name.LocalName)) written.SetAttributeValue(attribute.Name, attribute.Value);
        written.Add(use.Elements());
        return written;
    }

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Placeholder();
}
