using System.Collections.Concurrent;
using System.Text;

namespace Engine;

/// <summary>
/// The assets that ship with the game, by path without extension. An asset is decoded on its first use and shared from then on.
/// </summary>
public static class Resources
{
    static readonly ConcurrentDictionary<(string Path, Type Type), object?> Loaded = [];
    static readonly List<AssetPack> Packs = [];
    static readonly ConcurrentDictionary<string, DateTime> Changes = [];

    /// <summary>How the bytes of an asset become a thing of some type. Each room of the engine adds its own.</summary>
    public static readonly Dictionary<Type, (AssetType Stored, AssetDecoder Decode)> Decoders = new()
    {
        [typeof(byte[])] = (AssetType.Bytes, static (data, _, _) => data.ToArray()),
        [typeof(string)] = (AssetType.Text, static (data, _, _) => Encoding.UTF8.GetString(data.Span)),
        [typeof(Template)] = (AssetType.Markup, static (data, path, source) => new Template(Encoding.UTF8.GetString(data.Span), path, source)),
        [typeof(Mesh)] = (AssetType.Mesh, static (data, _, _) => Mesh.Read(data)),
        [typeof(AnimationClip)] = (AssetType.Clip, static (data, path, _) =>
        {
            var clip = AnimationClip.Read(data);
            clip.Path = path;
            return clip;
        }),
        [typeof(Texture)] = (AssetType.Picture, static (data, path, _) => Texture.Decode(data.Span, path)),
        [typeof(Shader)] = (AssetType.Text, static (data, path, _) => Shader.Find(path, Encoding.UTF8.GetString(data.Span))),
        [typeof(Picture)] = (AssetType.Picture, static (data, path, _) => new Picture(data, path)),
        [typeof(Sprite)] = (AssetType.Picture, static (data, path, _) => new Picture(data, path)),
        [typeof(StyleSheet)] = (AssetType.Markup, static (data, path, source) => StyleSheet.Read(Encoding.UTF8.GetString(data.Span), path, source)),
        [typeof(Material)] = (AssetType.Markup, static (data, path, source) => Material.Read(Encoding.UTF8.GetString(data.Span), path, source)),
    };

    /// <summary>The shipped resources, as a source for markup.</summary>
    public static readonly IAssetSource Source = new Shipped();

    sealed class Shipped : IAssetSource
    {
        object? IAssetSource.Load(string name, Type type) => Resources.Load(name, type);
    }

    /// <summary>In development: a folder whose markup goes before the shipped one. A changed file is read anew when it is next asked for.</summary>
    public static string? SourceFolder { get; set; }

    /// <summary>Adds a pack; where two hold the same path, the later one wins.</summary>
    public static void Add(AssetPack pack)
    {
        Packs.Add(pack);
        Loaded.Clear();
    }

    /// <summary>Forgets what was decoded, so that changed files are read anew.</summary>
    public static void Replace(params IEnumerable<AssetPack> packs)
    {
        Packs.Clear();
        Packs.AddRange(packs);
        Loaded.Clear();
    }

    /// <returns>The asset, or null when the game ships none under this path.</returns>
    public static T? Load<T>(string path) where T : class => (T?)Load(path, typeof(T));

    public static object? Load(string path, Type type)
    {
        if (SourceFolder != null && StoredAs(type) == AssetType.Markup)
        {
            var change = File.GetLastWriteTimeUtc(SourceOf(path));
            if (Changes.TryGetValue(path, out var known) && known != change) Loaded.TryRemove((path, type), out _);
            Changes[path] = change;
        }
        return Loaded.GetOrAdd((path, type), static key => Decode(key.Path, key.Type));
    }

    static string SourceOf(string path) => Path.Combine(SourceFolder!, path + ".xml");

    /// <summary>Reads and decodes beside the game, where the type allows it, and goes on in the game's own thread.</summary>
    public static async Task<T?> LoadAsync<T>(string path, CancellationToken cancellation = default) where T : class
    {
        cancellation.ThrowIfCancellationRequested();
        if (Loaded.TryGetValue((path, typeof(T)), out object? ready)) return (T?)ready;
        // These are made from their bytes alone; others look up things that belong to the game's thread.
        if (typeof(T) != typeof(Mesh) && typeof(T) != typeof(AnimationClip) && typeof(T) != typeof(Texture)) return Load<T>(path);
        var asset = await Task.Run(() => Load<T>(path), cancellation);
        cancellation.ThrowIfCancellationRequested();
        return asset;
    }

    /// <summary>All assets of a type below a folder, in the order of their names.</summary>
    public static List<T> LoadAll<T>(string folder) where T : class
    {
        var stored = StoredAs(typeof(T));
        return [.. Packs.SelectMany(p => p.Entries)
            .Where(e => e.Type == stored && e.Name.StartsWith(folder, StringComparison.Ordinal) && e.Name.AsSpan(folder.Length).StartsWith("/"))
            .Select(e => e.Name).Distinct().Order(StringComparer.Ordinal).Select(name => Load<T>(name)!)];
    }

    /// <param name="source">Where the asset looks for others that it names.</param>
    public static object Decode(Type type, ReadOnlyMemory<byte> data, string path, IAssetSource source)
    {
        if (Decoders.TryGetValue(type, out var decoder)) return decoder.Decode(data, path, source);
        string text = Encoding.UTF8.GetString(data.Span);
        if (type.IsAssignableTo(typeof(ITextAsset)))
        {
            var written = (ITextAsset)Activator.CreateInstance(type, nonPublic: true)!;
            return written.LoadFromTextAsset(path, text) ? written : throw new InvalidDataException($"\"{path}\" is no {type.Name}.");
        }
        var reader = new MarkupReader(path, source);
        object value = reader.ReadData(Markup.Parse(text, path), type);
        reader.Connect();
        if (value is DataAsset asset) asset.Name = path;
        return value;
    }

    /// <summary>What an asset of some type is stored as; types without a decoder are data in markup, unless they read a text of their own kind.</summary>
    public static AssetType StoredAs(Type type) => Decoders.TryGetValue(type, out var decoder) ? decoder.Stored
        : type.IsAssignableTo(typeof(ITextAsset)) ? AssetType.Text : AssetType.Markup;

    static object? Decode(string path, Type type)
    {
        var stored = StoredAs(type);
        if (SourceFolder != null && stored == AssetType.Markup && File.Exists(SourceOf(path)))
            return Decode(type, File.ReadAllBytes(SourceOf(path)), SourceOf(path), Source);
        for (int i = Packs.Count - 1; i >= 0; i--)
            if (Packs[i].TryGet(path, stored, out var data)) return Decode(type, data, path, Source);
        return null;
    }
}

/// <summary>Makes a thing of an asset's bytes.</summary>
/// <param name="path">For messages about mistakes.</param>
/// <param name="source">Where it finds other assets that it names.</param>
public delegate object AssetDecoder(ReadOnlyMemory<byte> data, string path, IAssetSource source);
