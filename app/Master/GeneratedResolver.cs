/*
 * Gives MessagePack the formatters for master rows and two enumerations, choosing them by
 * reflection and keeping one per type in a generic static class. Other types get null, which
 * leaves them to another resolver.
 */
using System.Reflection;
using MessagePack;
using MessagePack.Formatters;

namespace Vemlo.Resolvers;

/// <summary>Knows how single master rows and their enumerations are stored, and nothing else.</summary>
public sealed class GeneratedResolver : IFormatterResolver
{
    public static readonly GeneratedResolver Instance = new();

    GeneratedResolver() { }

    public IMessagePackFormatter<T>? GetFormatter<T>() => Cache<T>.Formatter;

    static class Cache<T>
    {
        public static readonly IMessagePackFormatter<T>? Formatter = (IMessagePackFormatter<T>?)Create();

        /// <summary>
        /// Runs once for each T, at the first request. For Award, RowFormatter&lt;&gt; is closed to
        /// RowFormatter&lt;Award&gt;.
        /// </summary>
        static object? Create()
        {
            var formatter =
                typeof(T) == typeof(TrainingRecordType) || typeof(T) == typeof(TrainingCountType) ? typeof(GenericEnumFormatter<>)
                : typeof(T).IsDefined(typeof(MasterTableAttribute)) ? typeof(RowFormatter<>)
                : null;
            return formatter == null ? null : Activator.CreateInstance(formatter.MakeGenericType(typeof(T)));
        }
    }
}
