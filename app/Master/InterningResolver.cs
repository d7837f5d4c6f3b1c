/*
 * Stands in front of another MessagePack resolver and reads strings itself, so that a text
 * repeated in many rows takes memory once.
 */
using MessagePack;
using MessagePack.Formatters;

namespace Vemlo;

/// <summary>Lets equal texts share one object; everything else is left to another resolver.</summary>
sealed class InterningResolver(IFormatterResolver inner) : IFormatterResolver
{
    /// <summary>
    /// The cast succeeds only when T is string; otherwise it gives null and the inner resolver
    /// answers.
    /// </summary>
    public IMessagePackFormatter<T>? GetFormatter<T>() => TextFormatter.Instance as IMessagePackFormatter<T> ?? inner.GetFormatter<T>();

    internal sealed class TextFormatter : IMessagePackFormatter<string?>
    {
        public static readonly TextFormatter Instance = new();

        /// <summary>
        /// Null is passed through, since string.Intern would throw on it.
        /// </summary>
        public string? Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options) =>
            reader.ReadString() is { } text ? string.Intern(text) : null;

        public void Serialize(ref MessagePackWriter writer, string? value, MessagePackSerializerOptions options) => writer.Write(value);
    }
}
