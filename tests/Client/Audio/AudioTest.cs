using System.Buffers;
using DALU2;
using MessagePack;

namespace Tests.Client;

/// <summary>A content host that holds the banks which a test publishes, and a device that has downloaded none of them.</summary>
public abstract class AudioTest : SoundTest, IDisposable
{
    readonly Dictionary<string, (string Version, int Size)> published = [];
    readonly string folder = Directory.CreateTempSubdirectory("vemlo-audio").FullName;

    protected AudioTest()
    {
        DataFolder.MoveTo(Path.Combine(folder, "data"));
        FileDownloader.Initialize();
        ContentHost.UseFolder(Path.Combine(folder, "host"));
        AudioResourceManager.Initialize();
        Manager.ClearCatalog();
    }

    protected static AudioResourceManager Manager => AudioResourceManager.Instance!;

    public new void Dispose()
    {
        BgmHandlerSwitcher.Instance.CurrentBgmHandler?.Dispose();
        Step(40);
        base.Dispose();
        Directory.Delete(folder, true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Puts a bank with one cue on the host; its sound is steady, so that it can be told from others by its height.</summary>
    protected void Publish(string bank, float height, double seconds = 2, string cue = "song", string category = "Tests")
    {
        AssetPack list = new(), waves = new();
        SoundBank.WriteList(list, new CueSettings(cue, category, IsStreamed: true));
        waves.Add(cue, AssetType.Sound, Wav(seconds, _ => height));
        PublishFile($"{bank}.scb", list.ToBytes());
        PublishFile($"{bank}.swb", waves.ToBytes());
    }

    protected void PublishFile(string name, byte[] bytes)
    {
        string version = AssetPack.HashOf(bytes)[..16];
        published[name] = (version, bytes.Length);
        Write($"VemloAudio/{name}.{version}", bytes);
    }

    /// <summary>The next catalog lacks it, and the host has it no longer.</summary>
    protected void Withdraw(string name)
    {
        published.Remove(name, out var file);
        File.Delete(Host($"VemloAudio/{name}.{file.Version}"));
    }

    /// <returns>The version of a catalog of everything published so far, which is loaded.</returns>
    protected string LoadCatalog()
    {
        var buffer = new ArrayBufferWriter<byte>();
        var writer = new MessagePackWriter(buffer);
        writer.WriteArrayHeader(1);
        writer.WriteMapHeader(published.Count);
        foreach (var (name, (version, size)) in published)
        {
            writer.Write(name);
            writer.WriteArrayHeader(2);
            writer.Write(version);
            writer.Write(size);
        }
        writer.Flush();
        string catalog = AssetPack.HashOf(buffer.WrittenSpan)[..16];
        Write($"VemloAudio/Catalogs/{catalog}", buffer.WrittenSpan.ToArray());
        Loop.Wait(Manager.LoadCatalog(catalog));
        return catalog;
    }

    protected string Host(string name) => Path.Combine(folder, "host", name);

    /// <summary>What is heard at the moment.</summary>
    protected float Now => Recording.Samples.IsEmpty ? 0 : Recording.Samples[^2];

    /// <summary>Steps frames until something holds, which may need work on other threads.</summary>
    protected static void Await(Func<bool> condition) => Loop.Wait(Frames.Until(condition).AsTask());

    void Write(string name, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Host(name))!);
        File.WriteAllBytes(Host(name), bytes);
    }
}
