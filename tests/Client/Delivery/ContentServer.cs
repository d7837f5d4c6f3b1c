using System.Collections.Concurrent;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using Engine;

namespace Tests.Client;

/// <summary>What may come instead of a file.</summary>
public enum Answer { Whole, Missing, Cut, Damaged, Stalled, Endless }

/// <summary>A real HTTPS server on this machine that hands out a folder, well or badly.</summary>
public sealed class ContentServer : IDisposable
{
    static readonly X509Certificate2 Certificate = NewCertificate();

    /// <summary>Even the host that never stops does so some day.</summary>
    const int Endless = 100_000_000;

    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly CancellationTokenSource end = new();
    int open;

    static ContentServer() => Web.Use(new SocketsHttpHandler
    {
        SslOptions = { RemoteCertificateValidationCallback = static (_, shown, _, _) => shown?.GetCertHashString() == Certificate.GetCertHashString() },
    });

    public ContentServer(string folder)
    {
        Folder = folder;
        listener.Start();
        Listen().Forget();
    }

    public string Folder { get; }

    public string Address => $"https://localhost:{((IPEndPoint)listener.LocalEndpoint).Port}/";

    /// <summary>Paths in the order in which they were asked for.</summary>
    public ConcurrentQueue<string> Requests { get; } = [];

    /// <summary>How files whose path contains the text are answered.</summary>
    public ConcurrentDictionary<string, Answer> Faults { get; } = [];

    /// <summary>While it is set, answers wait for it.</summary>
    public SemaphoreSlim? Gate { get; set; }

    public int MostOpen { get; private set; }

    /// <summary>How much of an endless answer somebody has taken.</summary>
    public long Taken { get; private set; }

    /// <summary>A file for programs that are to trust this server.</summary>
    public static void WriteCertificate(string path) => File.WriteAllText(path, Certificate.ExportCertificatePem());

    public void Dispose()
    {
        end.Cancel();
        listener.Dispose();
    }

    async Task Listen()
    {
        while (!end.IsCancellationRequested)
        {
            TcpClient client;
            try
            {
                client = await listener.AcceptTcpClientAsync(end.Token).ConfigureAwait(false);
            }
            catch (Exception e) when (e is OperationCanceledException or SocketException or ObjectDisposedException)
            {
                return;
            }
            _ = Task.Run(() => Serve(client));
        }
    }

    async Task Serve(TcpClient client)
    {
        using var _ = client;
        try
        {
            await using var stream = new SslStream(client.GetStream());
            await stream.AuthenticateAsServerAsync(Certificate);
            using var reader = new StreamReader(stream, Encoding.ASCII, leaveOpen: true);
            string path = Uri.UnescapeDataString((await reader.ReadLineAsync(end.Token))!.Split(' ')[1]);
            while (await reader.ReadLineAsync(end.Token) is { Length: > 0 }) { }
            Requests.Enqueue(path);
            lock (listener) MostOpen = Math.Max(MostOpen, ++open);
            if (Gate != null) await Gate.WaitAsync(end.Token);
            lock (listener) open--;
            await Reply(stream, path);
        }
        catch (Exception e) when (e is IOException or OperationCanceledException)
        {
            // The client has gone, or the test has.
        }
    }

    async Task Reply(Stream stream, string path)
    {
        var answer = Faults.FirstOrDefault(f => path.Contains(f.Key)).Value;
        string file = Path.Combine(Folder, path.TrimStart('/'));
        if (answer == Answer.Endless)
        {
            await stream.WriteAsync("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n"u8.ToArray());
            for (byte[] part = new byte[64 * 1024]; Taken < Endless; Taken += part.Length) await stream.WriteAsync(part);
            return;
        }
        if (answer == Answer.Missing || !File.Exists(file))
        {
            await stream.WriteAsync("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\nConnection: close\r\n\r\n"u8.ToArray());
            return;
        }
        byte[] body = await File.ReadAllBytesAsync(file);
        await stream.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {body.Length}\r\nConnection: close\r\n\r\n"));
        if (answer == Answer.Damaged) body[^1] ^= 0x55;
        int sent = answer is Answer.Cut or Answer.Stalled ? body.Length / 2 : body.Length;
        await stream.WriteAsync(body.AsMemory(0, sent));
        await stream.FlushAsync();
        if (answer == Answer.Stalled) await Task.Delay(Timeout.Infinite, end.Token);
    }

    static X509Certificate2 NewCertificate()
    {
        using var key = RSA.Create(2048);
        var request = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        var names = new SubjectAlternativeNameBuilder();
        names.AddDnsName("localhost");
        request.CertificateExtensions.Add(names.Build());
        request.CertificateExtensions.Add(new X509BasicConstraintsExtension(true, false, 0, true));
        return request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1));
    }
}
