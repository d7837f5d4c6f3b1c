using System.Buffers;
using MessagePack;
using MessagePack.Resolvers;
using Oxel;

namespace Tests.Client;

/// <summary>Catalogs as other writers than ours would write them.</summary>
public sealed class CatalogTests
{
    static readonly MessagePackSerializerOptions Plain = MessagePackSerializerOptions.Standard.WithResolver(
        CompositeResolver.Create([new CatalogDataFormatter(), ResourceProviderOptionDataFormatter.Instance], [StandardResolver.Instance]));

    /// <summary>A bundle with the path "a/b": length, path, 16 bytes of hash, check sum, size.</summary>
    static readonly byte[] Description = Convert.FromHexString("00000003" + "612F62" + "000102030405060708090A0B0C0D0EFF" + "89ABCDEF" + "0000000100000002");

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, false)]
    [InlineData(2, true)]
    public void Locations_are_put_together_from_the_tables(int version, bool isTyped)
    {
        var (asset, bundle) = (new List<object?> { 0, 1, 0 }, new List<object?> { 2, null, 1 });
        if (version == 2)
        {
            asset.AddRange(isTyped ? [0, 0] : [null]);
            bundle.Add(null);
        }
        asset.Add(new object[] { 2 });
        bundle.AddRange([null, new object[] { 0, 0, Description }]);
        var catalog = Read([version, new[] { "poses/wave", "wave", "bundle" }, new[] { "Assets", "Bundles" }, new[] { "home", "talk" },
            new[] { "Engine" }, new[] { "Engine.Mesh" }, new object[] { asset, bundle }, new object[] { new object?[] { 0, new[] { 1, 0 } } }]);

        var (first, second) = (catalog.items[0].resourceLocation, catalog.items[1].resourceLocation);
        Assert.Equal(("poses/wave", "wave", "Assets", isTyped ? typeof(global::Engine.Mesh) : typeof(int)),
            (first.InternalId, first.Address, first.ProviderId, first.ResourceType));
        Assert.Equal(["talk", "home"], catalog.items[0].labels!);
        // Nothing names the bundle but the asset that lies in it.
        Assert.Equal(("bundle", "bundle", null), (second.InternalId, catalog.items[1].address, catalog.items[1].labels));
        Assert.Equal(new ResourceProviderOptionData("a/b", "000102030405060708090a0b0c0d0eff", 0x89ABCDEF, 0x1_0000_0002), second.Data);

        var locator = new ResourceLocator();
        locator.Import(catalog);
        Assert.True(locator.Locate("wave", null, out var found));
        Assert.Same(second, Assert.Single(found![0].Dependencies));
    }

    public static readonly TheoryData<object?[], string> Broken = new()
    {
        { [2, Texts, Texts, Texts, Texts, Texts, None], "Invalid array length" },
        { [3, Texts, Texts, Texts, Texts, Texts, None, None], "Serialize version 3 is not supported." },
        { [1, Texts, Texts, Texts, Texts, Texts, new object[] { new object?[] { 0, null, 0 } }, None], "Invalid array length: 3" },
        { [1, Texts, Texts, Texts, Texts, Texts, new object[] { new object?[] { 7, null, 0, null } }, None], "names entry 7" },
        { [1, Texts, Texts, Texts, Texts, Texts, None, new object[] { new object[] { 0 } }], "" },
        { [1, Texts, Texts, Texts, Texts, Texts,
            new object[] { new object?[] { 0, null, 0, null, new object[] { 0, 0, new byte[] { 0, 0, 0, 99, 1 } } } }, None], "too short" },
    };

    static string[] Texts => ["a"];

    static object[] None => [];

    [Theory]
    [MemberData(nameof(Broken))]
    public void A_broken_catalog_is_refused(object?[] document, string reason) =>
        Assert.Contains(reason, Assert.Throws<MessagePackSerializationException>(() => Read(document)).ToString());

    [Fact]
    public void A_later_catalog_replaces_what_it_names_again()
    {
        var locator = new ResourceLocator();
        ResourceLocationData old = new("1"), other = new("2"), next = new("3");
        locator.Import(new() { items = [new("wave", ["talk", "old"], old), new("bow", ["talk"], other)] });
        locator.Import(new() { items = [new("wave", ["talk"], next)] });
        Assert.True(locator.Locate("talk", null, out var talk));
        Assert.Equal([other, next], talk!);
        Assert.True(locator.Locate("wave", null, out var wave));
        Assert.Equal([next], wave!);
        Assert.False(locator.Locate("old", null, out _));

        // An import that fails changes nothing.
        var needy = new ResourceLocationData("4");
        needy.SetDependentInternalIds(["nowhere"]);
        Assert.ThrowsAny<Exception>(() => locator.Import(new() { items = [new("wave", null, new("5")), new("jump", null, needy)] }));
        Assert.True(locator.Locate("wave", null, out wave));
        Assert.Equal([next], wave!);
    }

    /// <summary>Following such a row would never end.</summary>
    [Fact]
    public void Entries_that_need_each_other_in_an_endless_row_are_refused()
    {
        var items = Enumerable.Range(0, 50_000).Select(i =>
        {
            var location = new ResourceLocationData($"{i}");
            location.SetDependentInternalIds([$"{(i + 1) % 50_000}"]);
            return new CatalogItemData($"{i}", null, location);
        });
        Assert.Throws<ArgumentException>(() => new ResourceLocator().Import(new() { items = [.. items] }));
    }

    static CatalogData Read(object?[] document)
    {
        var buffer = new ArrayBufferWriter<byte>();
        var writer = new MessagePackWriter(buffer);
        Write(ref writer, document);
        writer.Flush();
        return MessagePackSerializer.Deserialize<CatalogData>(buffer.WrittenMemory, Plain);
    }

    static void Write(ref MessagePackWriter writer, object? value)
    {
        switch (value)
        {
            case null: writer.WriteNil(); break;
            case int number: writer.Write(number); break;
            case string text: writer.Write(text); break;
            case byte[] bytes: writer.Write(bytes); break;
            case System.Collections.IList list:
                writer.WriteArrayHeader(list.Count);
                foreach (object? item in list) Write(ref writer, item);
                break;
        }
    }
}
