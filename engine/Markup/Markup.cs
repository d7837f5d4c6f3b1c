using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// Reads authored XML. An element is an object, a component or data; its attributes set authored members by their exact names.
/// <code>
/// &lt;Object name="Title"&gt;
///   &lt;TitleView _version="#version" /&gt;
///   &lt;Object id="version"&gt; &lt;Text text="ver. 1" size="18" /&gt; &lt;/Object&gt;
///   &lt;Template src="UI/Button" name="Start" at="10,20" /&gt;
/// &lt;/Object&gt;
/// </code>
/// </summary>
/// <remarks>
/// "#name" refers to the object with that id, or to the component of the wanted type on it. What doesn't fit an attribute stands in a
/// child element named after the member: a list's items, nested data, a curve's keys.
/// </remarks>
public static class Markup
{
    /// <summary>Checks that the text is well-formed and keeps the lines for later messages.</summary>
    public static XElement Parse(string text, string file)
    {
        try
        {
            return XDocument.Parse(text, LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException e)
        {
            throw new MarkupException(file, e);
        }
    }

    /// <summary>Data without objects: a data asset, a timeline, a setting.</summary>
    /// <param name="find">For data that refers to objects which are there already.</param>
    public static T Read<T>(string text, string file, Func<string, SceneObject?>? find = null) where T : class
    {
        var root = Parse(text, file);
        var reader = new MarkupReader(file, Resources.Source, find);
        object value = reader.ReadData(root, typeof(T));
        reader.Connect();
        return value as T ?? throw new MarkupException(file, root, $"This is a {value.GetType().Name}, not a {typeof(T).Name}.");
    }

    /// <summary>What <see cref="Read"/> makes the same data of.</summary>
    /// <param name="nameOf">What <c>find</c> will find the object by.</param>
    public static string Write(object data, Func<SceneObject, string> nameOf) => new MarkupWriter(nameOf).Write(data).ToString();

    /// <summary>
    /// Only what differs from new data: for markup that is made anew whenever the program changes. What it names needn't be made yet:
    /// an asset's name is enough.
    /// </summary>
    public static string WriteBriefly(object data) => new MarkupWriter(static _ => "") { IsBrief = true }.Write(data).ToString();
}
