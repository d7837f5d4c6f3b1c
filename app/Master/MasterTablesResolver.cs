/*
 * Supplies MessagePack with an array formatter for one-dimensional arrays whose element type
 * carries MasterTableAttribute. Other types get null, which lets a CompositeResolver go on to its
 * next resolver.
 */
using System.Reflection;
using MessagePack;
using MessagePack.Formatters;

namespace Vemlo;

/// <summary>Knows how the rows of a whole master table are stored: as an array.</summary>
public sealed class MasterTablesResolver : IFormatterResolver
{
    public static readonly MasterTablesResolver Instance = new();

    MasterTablesResolver() { }

    public IMessagePackFormatter<T>? GetFormatter<T>() => Cache<T>.Formatter;

    static class Cache<T>
    {
        /// <summary>
        /// Evaluated once per T, so the reflection isn't repeated: Music[] gets an
        /// ArrayFormatter&lt;Music&gt;, Music itself null.
        /// </summary>
        public static readonly IMessagePackFormatter<T>? Formatter =
            typeof(T).IsSZArray && typeof(T).GetElementType()!.IsDefined(typeof(MasterTableAttribute))
                ? (IMessagePackFormatter<T>)Activator.CreateInstance(typeof(ArrayFormatter<>).MakeGenericType(typeof(T).GetElementType()!))!
                : null;
    }
}
