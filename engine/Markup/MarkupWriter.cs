using System.Collections;
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// Writes data so that <see cref="MarkupReader"/> makes the same of it.
/// </summary>
/// <param name="nameOf">What the text calls an object that the data refers to.</param>
sealed class MarkupWriter(Func<SceneObject, string> nameOf)
{
    /// <summary>Leaves out what new data has as well. Otherwise every authored member stands there: a new default changes no old file.</summary>
    public bool IsBrief { get; init; }

    /// <summary>What would stand there for new data of each type, by members.</summary>
    readonly Dictionary<Type, string[]> usual = [];

    public XElement Write(object data) => Fill(new(TypeNames.NameOf(data.GetType())), data);

    XElement Fill(XElement element, object data)
    {
        if (data is Curve curve)
        {
            element.Add(curve.Keys.ToArray().Select(WriteKey));
            return element;
        }
        string[]? same = IsBrief ? UsualOf(data.GetType()) : null;
        foreach (var (i, member) in AuthoredMember.Of(data.GetType()).Index())
        {
            var written = Write(member, data);
            if (written.ToString() == same?[i]) continue;
            // What a part leaves out stays as its owner makes it. Where new owners make it other than usual, it says everything.
            bool isSpecial = same != null && same[i].StartsWith('<') && same[i].Contains('=');
            element.Add(isSpecial ? new MarkupWriter(nameOf).Write(member, data) : written);
        }
        return element;
    }

    string[] UsualOf(Type type)
    {
        if (usual.TryGetValue(type, out string[]? known)) return known;
        object data = Activator.CreateInstance(type, nonPublic: true)!;
        return usual[type] = [.. AuthoredMember.Of(type).Select(member => Write(member, data).ToString()!)];
    }

    /// <returns>An attribute, or an element for what doesn't fit one.</returns>
    XObject Write(AuthoredMember member, object owner)
    {
        object? value = member.Get(owner);
        if (WriteText(value, member.Type) is { } text) return new XAttribute(member.Name, text);
        if (value is IList list) return new XElement(member.Name, list.Cast<object?>().Select(item => WriteItem(item, MarkupValue.ItemType(member.Type)!)));
        return value!.GetType() == member.Type ? Fill(new(member.Name), value) : new XElement(member.Name, Write(value));
    }

    XElement WriteItem(object? item, Type type) => WriteText(item, type) is { } text
        ? new(TypeNames.NameOf(type), new XAttribute(MarkupReader.IsReference(type) ? "ref" : "value", text)) : Write(item!);

    /// <summary>Null for what needs an element of its own.</summary>
    string? WriteText(object? value, Type type)
    {
        if (MarkupReader.IsReference(type)) return $"#{(Owner(value) is { } target ? nameOf(target) : "")}";
        if (value is not IList list) return MarkupValue.Write(value);
        string?[] parts = [.. list.Cast<object?>().Select(item => WriteText(item, MarkupValue.ItemType(type)!))];
        // Parts stand between blanks.
        return parts.Any(part => part is null or "" || part.Contains(' ')) ? null : string.Join(' ', parts);
    }

    static SceneObject? Owner(object? value) => (value as IMortal).Alive() switch
    {
        SceneObject made => made,
        Transform place => place.Object,
        Component component => component.Object,
        _ => null,
    };

    static XElement WriteKey(CurveKey key)
    {
        var element = new XElement("Key");
        foreach (var (name, number, isWritten) in (ReadOnlySpan<(string, float, bool)>)
        [
            ("time", key.Time, true), ("value", key.Value, true), ("in", key.InTangent, true), ("out", key.OutTangent, true),
            ("inWeight", key.InWeight, key.WeightedMode.HasFlag(WeightedMode.In)), ("outWeight", key.OutWeight, key.WeightedMode.HasFlag(WeightedMode.Out)),
        ])
            if (isWritten) element.SetAttributeValue(name, MarkupValue.Write(number));
        return element;
    }
}
