using System.Collections.Concurrent;

namespace Tests.Client;

/// <summary>What may come instead of a file.</summary>
public enum Answer { Whole, Missing, Cut, Damaged, Stalled, Endless }

/// <summary>Hands out a folder, well or badly.</summary>
public sealed class ContentServer : SecureServer
{
    /// <summary>Even the host that never stops does so some day.</summary>
    const int Endless = 100_000_000;

    int open;

    static ContentServer() => Web.Use(new SocketsHttpHandler
    {
        SslOptions = { RemoteCertificateValidationCallback = static (_, shown, _, _) => shown?.GetCertHashString() == Certificate.GetCertHashString() },
    });

    public ContentServer(string folder) => Folder = folder;

    public string Folder { get; }

    /// <summary>Paths in the order in which they were asked for.</summary>
    public ConcurrentQueue<string> Requests { get; } = [];

    /// <summary>How files whose path contains the text are answered.</summary>
    public ConcurrentDictionary<string, Answer> Faults { get; } = [];

    /// <summary>While it is set, answers wait for it.</summary>
    public SemaphoreSlim? Gate { get; set; }

    public int MostOpen { get; private set; }

    /// <summary>How much of an endless answer a client has taken.</summary>
    public long Taken { get; private set; }

    /// <summary>A file for programs that are to trust this server.</summary>
    public static void WriteCertificate(string path) => File.WriteAllText(path, Certificate.ExportCertificatePem());

    protected override async Task Answer(Stream stream, Question question)
    {
        string path = Uri.UnescapeDataString(question.Path);
        // Whoever sees the request may already change what the next one gets.
        var answer = Faults.FirstOrDefault(f => path.Contains(f.Key)).Value;
        lock (Requests) MostOpen = Math.Max(MostOpen, ++open);
        Requests.Enqueue(path);
        if (Gate != null) await Gate.WaitAsync(End);
        lock (Requests) open--;
        await Reply(stream, path, answer);
    }

    async Task Reply(Stream stream, string path, Answer answer)
    {
        string file = Path.Combine(Folder, path.TrimStart('/'));
        if (answer == Client.Answer.Endless)
        {
            await stream.WriteAsync("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n"u8.ToArray());
            for (byte[] part = new byte[64 * 1024]; Taken < Endless; Taken += part.Length) await stream.WriteAsync(part);
            return;
        }
        if (answer == Client.Answer.Missing || !File.Exists(file))
        {
            await stream.WriteAsync("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\nConnection: close\r\n\r\n"u8.ToArray());
            return;
        }
        byte[] body = await File.ReadAllBytesAsync(file);
        await Begin(stream, body.Length);
        if (answer == Client.Answer.Damaged) body[^1] ^= 0x55;
        int sent = answer is Client.Answer.Cut or Client.Answer.Stalled ? body.Length / 2 : body.Length;
        await stream.WriteAsync(body.AsMemory(0, sent));
        await stream.FlushAsync();
        if (answer == Client.Answer.Stalled) await Task.Delay(Timeout.Infinite, End);
    }
}
