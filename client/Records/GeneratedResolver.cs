using MessagePack;

namespace DALU2.Resolvers;

/// <summary>Knows how every record of this library is stored, and nothing else. The serializer's generator fills it from their keys.</summary>
[GeneratedMessagePackResolver]
public sealed partial class GeneratedResolver;
