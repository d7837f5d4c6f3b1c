using System.IO.Hashing;
using System.Text.Json;
using MessagePack;
using Oxel;

namespace Content.Delivery;

/// <summary>
/// Lays the finished packs where the game looks for them: "resources" beside the game, and "host", a folder that any static HTTPS server
/// can serve as it is. Versions come from the content, so whatever changed is fetched again and nothing else.
/// </summary>
public sealed class ContentFolder(string folder)
{
    const string Platform = DALU2.OxelManager.PLATFORM_NAME, CatalogName = "main";

    /// <summary>Written as the system writes paths: that is how it lists the files, and what isn't known by its path is deleted.</summary>
    readonly string root = Path.GetFullPath(folder);
    readonly HashSet<string> written = [];

    public void Write(IReadOnlyList<Product> products)
    {
        foreach (var product in products.Where(p => p.Job.Destination == Destination.Game))
            WriteFile($"resources/{product.Job.Name.Replace('/', '.')}.pack", product.Pack.ToBytes());

        string assets = WriteBundles([.. products.Where(p => p.Job.Destination == Destination.Bundle)]);
        string audio = WriteFiles(
            "VemloAudio", products.Where(p => p.Job.Destination == Destination.Audio).ToDictionary(p => p.Job.Path, p => p.Pack.ToBytes()));
        string movies = WriteFiles("Movies", products.Where(p => p.Job.Destination == Destination.Movie).ToDictionary(p => p.Job.Path, p => p.Pack.ToBytes()));
        WriteFile("host/vemlo/catalog-info", JsonSerializer.SerializeToUtf8Bytes(new
        {
            requiredClientVersion = "",
            assetCatalogs = new[] { new { name = CatalogName, clientVersion = "", osType = 2, catalogVersion = assets } },
            audioCatalogs = new[] { new { clientVersion = "", catalogVersion = audio } },
            movieCatalogs = new[] { new { clientVersion = "", catalogVersion = movies } },
        }));
        DeleteOthers();
    }

    string WriteBundles(Product[] products)
    {
        var bundles = products.Select(product =>
        {
            byte[] file = product.Pack.ToBytes();
            var data = new ResourceProviderOptionData(product.Job.Path, AssetPack.HashOf(file), Crc32.HashToUInt32(file), file.Length);
            WriteFile($"host/asset_bundles/{Platform}/{data.path}.bundle.{data.hash}", file);
            IReadOnlyList<string> addresses = [.. product.Pack.Entries.Select(e => e.Name).Distinct().Order(StringComparer.Ordinal)];
            return (data, addresses);
        }).ToArray();
        byte[] catalog = CatalogWriter.Write(bundles);
        string version = AssetPack.HashOf(catalog)[..16];
        WriteFile($"host/catalogs/{CatalogName}.{Platform}.catalog.{version}", catalog);
        return version;
    }

    /// <summary>Files of one kind and their list: one array that holds a map from file name to version and size.</summary>
    string WriteFiles(string kind, Dictionary<string, byte[]> files)
    {
        var buffer = new System.Buffers.ArrayBufferWriter<byte>();
        var writer = new MessagePackWriter(buffer);
        writer.WriteArrayHeader(1);
        writer.WriteMapHeader(files.Count);
        foreach (var (name, file) in files)
        {
            string version = AssetPack.HashOf(file)[..16];
            WriteFile($"host/{kind}/{name}.{version}", file);
            writer.Write(name);
            writer.WriteArrayHeader(2);
            writer.Write(version);
            writer.Write(file.Length);
        }
        writer.Flush();
        string catalog = AssetPack.HashOf(buffer.WrittenSpan)[..16];
        WriteFile($"host/{kind}/Catalogs/{catalog}", buffer.WrittenSpan.ToArray());
        return catalog;
    }

    /// <summary>Leaves a file alone that is there already: its name or its length and content say so.</summary>
    void WriteFile(string name, byte[] content)
    {
        string path = Path.GetFullPath(name, root);
        written.Add(path);
        if (File.Exists(path) && new FileInfo(path).Length == content.Length && File.ReadAllBytes(path).AsSpan().SequenceEqual(content)) return;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path + ".new", content);
        File.Move(path + ".new", path, overwrite: true);
    }

    void DeleteOthers()
    {
        foreach (string file in Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories))
            if (!written.Contains(file)) File.Delete(file);
    }
}
