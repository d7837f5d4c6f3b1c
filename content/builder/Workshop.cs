using System.Collections.Concurrent;
using System.IO.Hashing;
using System.Text;
using Engine;

namespace Content;

/// <summary>Runs jobs side by side and keeps their packs in a cache, named after the content of all their sources.</summary>
public sealed class Workshop(string root, string cache)
{
    readonly ConcurrentDictionary<string, UInt128> hashes = [];

    /// <summary>Shown while it works: share done, and what was finished last.</summary>
    public Action<float, string> Progress { get; init; } = (_, _) => { };

    /// <returns>The packs in the order of the jobs.</returns>
    /// <exception cref="AggregateException">Some jobs failed; the others were finished and kept.</exception>
    public AssetPack[] Run(IReadOnlyList<Job> jobs)
    {
        Directory.CreateDirectory(cache);
        float total = jobs.Sum(j => j.Weight), done = 0;
        var packs = new AssetPack[jobs.Count];
        var failures = new ConcurrentQueue<Exception>();
        var order = jobs.Select((job, i) => (Job: job, Index: i)).OrderByDescending(j => j.Job.Weight).ToArray();
        Parallel.ForEach(Partitioner.Create(order, EnumerablePartitionerOptions.NoBuffering), next =>
        {
            try
            {
                packs[next.Index] = Run(next.Job);
            }
            catch (Exception e)
            {
                failures.Enqueue(new InvalidDataException($"{next.Job.Name}: {e.Message}", e));
            }
            lock (packs) Progress((done += next.Job.Weight) / total, next.Job.Name);
        });
        return failures.IsEmpty ? packs : throw new AggregateException(failures);
    }

    AssetPack Run(Job job)
    {
        string file = Path.Combine(cache, $"{job.Name.Replace('/', '.')}.{KeyOf(job)}.pack");
        if (File.Exists(file)) return AssetPack.Read(File.ReadAllBytes(file));
        var pack = new AssetPack();
        job.Make(pack);
        foreach (string old in Directory.EnumerateFiles(cache, $"{job.Name.Replace('/', '.')}.????????????????.pack")) File.Delete(old);
        File.WriteAllBytes(file + ".new", pack.ToBytes());
        File.Move(file + ".new", file, true);
        return pack;
    }

    string KeyOf(Job job)
    {
        var text = new StringBuilder(job.Name);
        foreach (string source in job.Sources) text.Append('\n').Append(source).Append(' ').Append(hashes.GetOrAdd(source, HashOf));
        return XxHash64.HashToUInt64(Encoding.UTF8.GetBytes(text.ToString())).ToString("x16");
    }

    UInt128 HashOf(string source)
    {
        string path = Path.Combine(root, source);
        if (File.Exists(path)) return XxHash128.HashToUInt128(File.ReadAllBytes(path));
        if (!Directory.Exists(path)) throw new FileNotFoundException($"The source \"{source}\" does not exist.");
        var hash = new XxHash128();
        foreach (string file in Directory.EnumerateFiles(path, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            hash.Append(Encoding.UTF8.GetBytes(Path.GetRelativePath(path, file)));
            hash.Append(File.ReadAllBytes(file));
        }
        return hash.GetCurrentHashAsUInt128();
    }
}
