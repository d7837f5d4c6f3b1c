using System.Collections.Concurrent;
using System.IO.Hashing;
using System.Text;

namespace Content;

/// <summary>Runs jobs side by side and keeps their packs in a cache, named after the content of all their sources.</summary>
public sealed class Workshop(string root, string cache)
{
    readonly ConcurrentDictionary<string, UInt128> hashes = [];

    /// <summary>Shown while it works: share done, and what was finished last.</summary>
    public Action<float, string> Progress { get; init; } = (_, _) => { };

    /// <summary>A song that is being mixed takes nearly a gigabyte: small machines do fewer things at once.</summary>
    static int Hands => (int)Math.Clamp(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes * 3 / 5 >> 30, 1, Environment.ProcessorCount);

    /// <returns>What each job made, in their order.</returns>
    /// <exception cref="AggregateException">Some jobs failed; the others were finished and kept.</exception>
    public IReadOnlyList<Product> Run(IReadOnlyList<Job> jobs)
    {
        Directory.CreateDirectory(cache);
        var byName = jobs.ToDictionary(j => j.Name);
        var products = new ConcurrentDictionary<string, Product>();
        var failures = new ConcurrentQueue<Exception>();
        float total = jobs.Sum(j => j.Weight), done = 0;
        // Those that need others come after them; among equals the heaviest start first.
        foreach (var stage in jobs.GroupBy(Depth).OrderBy(g => g.Key))
        {
            Job[] order = [.. stage.OrderByDescending(j => j.Weight)];
            Parallel.ForEach(Partitioner.Create(order, EnumerablePartitionerOptions.NoBuffering), new() { MaxDegreeOfParallelism = Hands }, job =>
            {
                try
                {
                    if (job.Needs.All(products.ContainsKey)) products[job.Name] = Run(job, products);
                }
                catch (Exception e)
                {
                    // A class that reads its table when it is first used hides what is wrong with it.
                    failures.Enqueue(new InvalidDataException($"{job.Name}: {(e is TypeInitializationException ? e.GetBaseException() : e).Message}", e));
                }
                lock (products) Progress((done += job.Weight) / total, job.Name);
            });
        }
        return failures.IsEmpty ? [.. jobs.Select(j => products[j.Name])] : throw new AggregateException(failures);

        int Depth(Job job) => job.Needs.Length == 0 ? 0 : 1 + job.Needs.Max(need =>
            byName.TryGetValue(need, out var other) ? Depth(other) : throw new KeyNotFoundException($"{job.Name} needs \"{need}\", which nobody makes."));
    }

    Product Run(Job job, IReadOnlyDictionary<string, Product> others)
    {
        string key = KeyOf(job, others), start = job.Name.Replace('/', '.');
        string file = Path.Combine(cache, $"{start}.{key}.pack");
        if (File.Exists(file)) return new(job, key, AssetPack.Read(File.ReadAllBytes(file)));
        var pack = new AssetPack();
        if (job.MakeFrom == null) job.Make(pack); else job.MakeFrom(pack, job.Needs.ToDictionary(n => n, n => others[n].Pack));
        foreach (string old in Directory.EnumerateFiles(cache, $"{start}.????????????????.pack")) File.Delete(old);
        File.WriteAllBytes(file + ".new", pack.ToBytes());
        File.Move(file + ".new", file, true);
        return new(job, key, pack);
    }

    string KeyOf(Job job, IReadOnlyDictionary<string, Product> others)
    {
        var text = new StringBuilder(job.Name);
        foreach (string source in job.Sources) text.Append('\n').Append(source).Append(' ').Append(hashes.GetOrAdd(source, HashOf));
        foreach (string need in job.Needs) text.Append('\n').Append(need).Append(' ').Append(others[need].Key);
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

/// <summary>What a job made, and the hash of all that went into it.</summary>
public sealed record Product(Job Job, string Key, AssetPack Pack);
