using System.IO.Hashing;

namespace Engine;

/// <summary>
/// Downloaded bundles on disk, by name and content hash. A file stands at its place only when it has come whole and its checksum was
/// right; one that was damaged since is fetched again.
/// </summary>
public sealed class BundleCache(string folder)
{
    /// <summary>Bundles that weren't used for so long are removed by <see cref="ClearExpiredAsync"/>.</summary>
    public TimeSpan ExpirationDelay { get; set; } = TimeSpan.FromDays(150);

    /// <summary>Bytes of a bundle whose size the catalog doesn't tell: a host that never stops must not fill the disk.</summary>
    const long LargestUnknown = 256 << 20;

    Task? preparing;

    public long OccupiedBytes => !Directory.Exists(folder) ? 0
        : new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories).Sum(f => f.Length);

    /// <summary>Clears away what was left half-done, once and beside the game.</summary>
    public Task PrepareAsync() => preparing ??= ClearAsync(static file => file.Extension == ".part");

    /// <summary>After a long holiday everything has expired: what is still needed must be marked as used before.</summary>
    public Task ClearExpiredAsync() => ClearAsync(file => file.LastWriteTimeUtc < DateTime.UtcNow - ExpirationDelay);

    Task ClearAsync(Func<FileInfo, bool> isUseless) => Task.Run(() =>
    {
        if (!Directory.Exists(folder)) return;
        var all = new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true };
        foreach (var file in new DirectoryInfo(folder).EnumerateFiles("*", all))
            if (isUseless(file)) SafeFile.TryDelete(file.FullName);
    });

    public bool Contains(string name, string hash) => File.Exists(PathOf(name, hash));

    /// <summary>Reads the bundle, after fetching it when it isn't here. What lies beside the game is read there.</summary>
    /// <param name="crc">The file's CRC-32; 0 doesn't check.</param>
    /// <param name="size">Its bytes; 0 when the catalog doesn't tell.</param>
    /// <exception cref="InvalidDataException">What came is not what the catalog names.</exception>
    /// <exception cref="DamagedGameException">What lies beside the game isn't.</exception>
    public Task<Bundle> LoadAsync(string name, string hash, uint crc, long size, string address, Action<float>? onProgress = null) => Task.Run(async () =>
    {
        if (Web.FileOf(address) is { } beside) return TryRead(name, beside, crc) ?? throw new DamagedGameException(beside);
        string path = PathOf(name, hash);
        if (File.Exists(path) && TryRead(name, path, crc) is { } kept)
        {
            MarkAsUsed(name, hash);
            return kept;
        }
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        string part = $"{path}.{Guid.NewGuid():N}.part";
        try
        {
            await using (var target = File.Create(part)) await Web.DownloadAsync(address, target, onProgress, size > 0 ? size : LargestUnknown);
            var bundle = TryRead(name, part, crc) ?? throw new InvalidDataException($"The bundle \"{name}\" came damaged.");
            File.Move(part, path, overwrite: true);
            return bundle;
        }
        finally
        {
            SafeFile.TryDelete(part);
        }
    });

    static Bundle? TryRead(string name, string path, uint crc)
    {
        try
        {
            byte[] bytes = File.ReadAllBytes(path);
            return crc == 0 || Crc32.HashToUInt32(bytes) == crc ? new(name, AssetPack.Read(bytes)) : null;
        }
        catch (Exception e) when (e is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            // Damaged, or on a bad place of the disk: either way it is fetched again.
            Log.Warning($"\"{path}\" can't be read: {e.Message}");
            return null;
        }
    }

    public void ClearOtherVersions(string name, string hash)
    {
        string kept = PathOf(name, hash), home = Path.GetDirectoryName(kept)!;
        if (!Directory.Exists(home)) return;
        foreach (string file in Directory.EnumerateFiles(home))
            if (file != kept) SafeFile.TryDelete(file);
    }

    public void MarkAsUsed(string name, string hash)
    {
        string path = PathOf(name, hash);
        try
        {
            if (File.Exists(path)) File.SetLastWriteTimeUtc(path, DateTime.UtcNow);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"\"{name}\" can't be marked as used: {e.Message}");
        }
    }

    /// <returns>False when something could not be deleted.</returns>
    public bool Clear()
    {
        try
        {
            if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>Names come from downloaded catalogs and must not lead out of the folder.</summary>
    string PathOf(string name, string hash)
    {
        string path = Path.GetFullPath(Path.Combine(folder, name, hash));
        return path.StartsWith(Path.GetFullPath(folder) + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? path
            : throw new InvalidDataException($"\"{name}\" is no name for a bundle.");
    }
}
