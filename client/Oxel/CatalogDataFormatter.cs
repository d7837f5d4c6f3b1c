/*
 * Turns the MessagePack form of a catalog into a CatalogData. Deserialize takes the parts in file
 * order, since the reader only moves forward: version, texts, locations, items. Tables holds the
 * texts and keeps one ResourceLocationData per number, so that an entry, an item and a dependency
 * naming the same number meet in one object. Bundle data inside a location is a block of bytes
 * that ResourceProviderOptionDataFormatter unpacks, and its Serialize writes the same layout.
 */
using System.Buffers;
using System.Buffers.Binary;
using System.Text;
using MessagePack;
using MessagePack.Formatters;

namespace Oxel;

/// <summary>
/// Reads a catalog: five tables of texts, then locations and items that name them by number. Every text stands in the file once.
/// </summary>
public sealed class CatalogDataFormatter : IMessagePackFormatter<CatalogData?>
{
    public void Serialize(ref MessagePackWriter writer, CatalogData? value, MessagePackSerializerOptions options) =>
        throw new NotImplementedException("Catalogs are written by the content builder.");

    public CatalogData Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        // The version, five tables, the locations and the items make eight.
        if (reader.ReadArrayHeader() != 8) throw new MessagePackSerializationException("Invalid array length");
        uint version = reader.ReadUInt32();
        if (version is not (1 or 2)) throw new MessagePackSerializationException($"Serialize version {version} is not supported.");
        // Arguments are evaluated from left to right, so their order is that of the file: ids,
        // providers, labels, modules, types. All are string arrays; swapping two would compile and
        // mix up the texts.
        var file = new Tables(version, ReadTexts(ref reader), ReadTexts(ref reader), ReadTexts(ref reader), ReadTexts(ref reader), ReadTexts(ref reader));
        for (int count = reader.ReadArrayHeader(); count > 0; count--) file.ReadLocation(ref reader, options);
        var catalog = new CatalogData();
        for (int count = reader.ReadArrayHeader(); count > 0; count--) catalog.items.Add(file.ReadItem(ref reader));
        // Bundles are mostly named only by what lies in them; they are items all the same.
        var named = catalog.items.Select(i => i.resourceLocation.InternalId).ToHashSet();
        // Import indexes items only, so a bundle without one could not be found when an asset asks
        // for its dependencies.
        foreach (var location in file.Locations)
            if (!named.Contains(location.InternalId)) catalog.items.Add(new(location.InternalId, null, location));
        return catalog;
    }

    static string[] ReadTexts(ref MessagePackReader reader)
    {
        var texts = new string[reader.ReadArrayHeader()];
        for (int i = 0; i < texts.Length; i++) texts[i] = reader.ReadString()!;
        return texts;
    }

    sealed class Tables(uint version, string[] ids, string[] providers, string[] labels, string[] modules, string[] types)
    {
        readonly Dictionary<uint, ResourceLocationData> byKey = [];

        /// <summary>In the order in which they were first named.</summary>
        public List<ResourceLocationData> Locations { get; } = [];

        /// <summary>
        /// Makes the location when its number is first named, by its own entry or by another's
        /// dependencies; ReadLocation then fills in the same object. Entries may therefore stand in
        /// any order.
        /// </summary>
        ResourceLocationData Locate(uint key)
        {
            if (byKey.TryGetValue(key, out var location)) return location;
            byKey[key] = location = new(At(ids, key));
            Locations.Add(location);
            return location;
        }

        public void ReadLocation(ref MessagePackReader reader, MessagePackSerializerOptions options)
        {
            int length = reader.ReadArrayHeader();
            // Version 1 has 4 values, or 5 with bundle data. Version 2 adds a type, either one nil
            // or module and type: 5 or 6 values, or 6 or 7 with data.
            if (length is < 4 or > 7) throw new MessagePackSerializationException($"Invalid array length: {length}");
            var location = Locate(reader.ReadUInt32());
            location.Address = reader.TryReadNil() ? null : At(ids, reader.ReadUInt32());
            location.ProviderId = At(providers, reader.ReadUInt32());
            location.ResourceType = typeof(int);
            if (version == 2 && !reader.TryReadNil())
            {
                location.ResourceType = FindType(At(modules, reader.ReadUInt32()), At(types, reader.ReadUInt32()));
                // Counts module and type as one value, like the nil: 7 becomes 6 and 6 becomes 5,
                // so that 6 below means data in both cases.
                length--;
            }
            if (!reader.TryReadNil())
            {
                var dependencies = new List<string>();
                for (int count = reader.ReadArrayHeader(); count > 0; count--) dependencies.Add(Locate(reader.ReadUInt32()).InternalId);
                location.SetDependentInternalIds(dependencies);
            }
            if (length != (version == 1 ? 5 : 6)) return;
            if (reader.ReadArrayHeader() != 3) throw new MessagePackSerializationException("Invalid array length");
            // Read only to move the reader on to the block of bytes; At still rejects numbers
            // outside the tables.
            At(modules, reader.ReadUInt32());
            At(types, reader.ReadUInt32());
            location.Data = ResourceProviderOptionDataFormatter.Instance.Deserialize(ref reader, options);
        }

        public CatalogItemData ReadItem(ref MessagePackReader reader)
        {
            int length = reader.ReadArrayHeader();
            if (length is not (1 or 2)) throw new MessagePackSerializationException("Invalid array length");
            // Works only after the locations are read; a number none of them named throws
            // KeyNotFoundException.
            var location = byKey[reader.ReadUInt32()];
            List<string>? own = null;
            if (length == 2 && !reader.TryReadNil())
            {
                own = [];
                for (int count = reader.ReadArrayHeader(); count > 0; count--) own.Add(At(labels, reader.ReadUInt32()));
            }
            return new(location.InternalId, own, location);
        }

        /// <summary>The module is an assembly of ours, the type one of its classes.</summary>
        static Type? FindType(string module, string type) => System.Reflection.Assembly.Load(module).GetType(type);

        static string At(string[] table, uint index) => index < table.Length ? table[index]
            : throw new MessagePackSerializationException($"The catalog names entry {index} of a table of {table.Length}.");
    }
}

/// <summary>A bundle's description as one block of bytes; its numbers begin with their highest byte.</summary>
public sealed class ResourceProviderOptionDataFormatter : IMessagePackFormatter<ResourceProviderOptionData?>
{
    const int HashLength = 16, Fixed = 4 + HashLength + 4 + 8;

    public static readonly ResourceProviderOptionDataFormatter Instance = new();

    public void Serialize(ref MessagePackWriter writer, ResourceProviderOptionData? value, MessagePackSerializerOptions options)
    {
        ArgumentNullException.ThrowIfNull(value);
        if (value.hash.Length != 2 * HashLength) throw new InvalidDataException($"\"{value.hash}\" is no hash.");
        byte[] path = Encoding.UTF8.GetBytes(value.path), bytes = new byte[Fixed + path.Length];
        // The length counts UTF-8 bytes, not characters. With a path of 10 bytes the hash starts
        // at 14, the crc at 30 and the size at 34, 42 bytes in all.
        BinaryPrimitives.WriteInt32BigEndian(bytes, path.Length);
        path.CopyTo(bytes, 4);
        Convert.FromHexString(value.hash).CopyTo(bytes, 4 + path.Length);
        BinaryPrimitives.WriteUInt32BigEndian(bytes.AsSpan(20 + path.Length), value.crc);
        BinaryPrimitives.WriteInt64BigEndian(bytes.AsSpan(24 + path.Length), value.size);
        writer.Write(bytes);
    }

    public ResourceProviderOptionData Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        byte[] bytes = reader.ReadBytes()?.ToArray() ?? throw new MessagePackSerializationException("A bundle has no description.");
        if (bytes.Length < Fixed) throw new MessagePackSerializationException("A bundle's description is too short.");
        uint length = BinaryPrimitives.ReadUInt32BigEndian(bytes);
        // The check before keeps the right side from going below zero. As the length is unsigned,
        // a set highest bit makes it huge, not negative, and what passes fits the casts to int.
        if (length > bytes.Length - Fixed) throw new MessagePackSerializationException("A bundle's path is longer than its description.");
        var rest = bytes.AsSpan(4 + (int)length);
        return new(Encoding.UTF8.GetString(bytes, 4, (int)length), Convert.ToHexStringLower(rest[..HashLength]),
            BinaryPrimitives.ReadUInt32BigEndian(rest[16..]), BinaryPrimitives.ReadInt64BigEndian(rest[20..]));
    }
}
