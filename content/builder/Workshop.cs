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
        return Task.Run(() => RunAsync(jobs)).GetAwaiter().GetResult();
    }

    async Task<Product[]> RunAsync(IReadOnlyList<Job> jobs)
    {
        var byName = jobs.ToDictionary(job => job.Name);
        var begun = new Dictionary<string, Task<Product>>();
        using var hands = new SemaphoreSlim(Hands);
        float total = jobs.Sum(job => job.Weight), done = 0;
        // A job that has all it needs waits only for a free hand; the heaviest stand first in the queue.
        foreach (var job in jobs.OrderByDescending(job => job.Weight)) _ = Begin(job.Name, job.Name);
        await ((Task)Task.WhenAll(begun.Values)).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        // A job fails with what it needs.
        var failures = begun.Values.Where(task => task.IsFaulted).Select(task => task.Exception!.InnerException!).Distinct().ToArray();
        return failures.Length == 0 ? [.. jobs.Select(job => begun[job.Name].Result)] : throw new AggregateException(failures);

        Task<Product> Begin(string name, string user)
        {
            if (begun.TryGetValue(name, out var running)) return running;
            if (!byName.TryGetValue(name, out var job)) throw new KeyNotFoundException($"{user} needs \"{name}\", which nobody makes.");
            return begun[name] = Make(job, [.. job.Needs.Select(need => Begin(need, name))]);
        }

        async Task<Product> Make(Job job, Task<Product>[] needs)
        {
            var others = (await Task.WhenAll(needs)).ToDictionary(product => product.Job.Name);
            await hands.WaitAsync();
            try
            {
                return await Task.Run(() => Run(job, others));
            }
            catch (Exception e)
            {
                // A class that reads its table when it is first used hides what is wrong with it.
                throw new InvalidDataException($"{job.Name}: {(e is TypeInitializationException ? e.GetBaseException() : e).Message}", e);
            }
            finally
            {
                hands.Release();
                lock (byName) Progress((done += job.Weight) / total, job.Name);
            }
        }
    }

    Product Run(Job job, Dictionary<string, Product> others)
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

    string KeyOf(Job job, Dictionary<string, Product> others)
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
            string name = Path.GetRelativePath(path, file);
            if (IsCompiled(name)) continue;
            hash.Append(Encoding.UTF8.GetBytes(name));
            hash.Append(File.ReadAllBytes(file));
        }
        return hash.GetCurrentHashAsUInt128();

        // Hundreds of megabytes that follow from the rest.
        static bool IsCompiled(string name) => name.Split(Path.DirectorySeparatorChar)[0] is "bin" or "obj";
    }
}

/// <summary>What a job made, and the hash of all that went into it.</summary>
public sealed record Product(Job Job, string Key, AssetPack Pack);
