using System.Collections;
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// Writes data so that <see cref="MarkupReader"/> makes the same of it. Every authored member stands there: a new default changes no old file.
/// </summary>
/// <param name="nameOf">What the text calls an object that the data refers to.</param>
sealed class MarkupWriter(Func<SceneObject, string> nameOf)
{
    public XElement Write(object data) => Fill(new(TypeNames.NameOf(data.GetType())), data);

    XElement Fill(XElement element, object data)
    {
        if (data is Curve curve) element.Add(curve.Keys.ToArray().Select(WriteKey));
        else foreach (var member in AuthoredMember.Of(data.GetType())) Add(element, member.Name, member.Type, member.Get(data));
        return element;
    }

    void Add(XElement element, string name, Type type, object? value)
    {
        if (WriteText(value, type) is { } text) element.SetAttributeValue(name, text);
        else if (value is IList list) element.Add(new XElement(name, list.Cast<object?>().Select(item => WriteItem(item, MarkupValue.ItemType(type)!))));
        else element.Add(value!.GetType() == type ? Fill(new(name), value) : new XElement(name, Write(value)));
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
