using MessagePack;
using MessagePack.Resolvers;
using Vemlo.Resolvers;

namespace Vemlo;

/// <summary>How the database file is packed. Reader and writer share it.</summary>
static class MasterFormat
{
    static readonly IFormatterResolver Own =
        CompositeResolver.Create(GeneratedResolver.Instance, MasterTablesResolver.Instance, BuiltinResolver.Instance);

    /// <param name="resolver">Replaces the game's own.</param>
    public static MessagePackSerializerOptions Options(IFormatterResolver? resolver, bool internString = false)
    {
        resolver ??= Own;
        return new MessagePackSerializerOptions(internString ? new InterningResolver(resolver) : resolver)
            .WithCompression(MessagePackCompression.Lz4Block);
    }
}
