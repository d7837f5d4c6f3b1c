using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>A mistake in authored markup. The message begins with the file and line.</summary>
public sealed class MarkupException : Exception
{
    public MarkupException(string file, XObject? place, string message, Exception? inner = null)
        : base(place is IXmlLineInfo info && info.HasLineInfo() ? $"{file}:{info.LineNumber}: {message}" : $"{file}: {message}", inner) { }

    public MarkupException(string file, XmlException inner) : base($"{file}:{inner.LineNumber}: {inner.Message}", inner) { }
}
