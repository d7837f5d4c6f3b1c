/*
 * Accepts TLS connections on a free local port and leaves the reply to the derived class. The
 * constructor starts Listen, which hands each client to its own Serve task; Serve reads one
 * request to its end and passes method, path and authorization to Answer. An implementation can
 * send the head with Begin and then write the body. Dispose cancels the token shared by these
 * loops and then closes the listener.
 */
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;

namespace Tests.Client;

/// <summary>A real HTTPS server on this machine, with a certificate of its own.</summary>
public abstract class SecureServer : IDisposable
{
    protected static readonly X509Certificate2 Certificate = NewCertificate();

    /// <summary>
    /// Port 0 lets the system pick a free one, which is known once the listener has started;
    /// Address depends on that.
    /// </summary>
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly CancellationTokenSource end = new();

    protected SecureServer()
    {
        listener.Start();
        Listen().Forget();
    }

    /// <param name="Path">With its query.</param>
    protected readonly record struct Question(string Method, string Path, string Authorization);

    public string Address => $"https://localhost:{((IPEndPoint)listener.LocalEndpoint).Port}/";

    /// <summary>Cancelled when the test is over.</summary>
    protected CancellationToken End => end.Token;

    protected abstract Task Answer(Stream stream, Question question);

    public void Dispose()
    {
        end.Cancel();
        listener.Dispose();
        GC.SuppressFinalize(this);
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
            // Isn't awaited, so a slow answer doesn't keep the next client waiting.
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
            // ASCII makes one character of each byte, so Content-Length can be used below as a
            // count of characters.
            using var reader = new StreamReader(stream, Encoding.ASCII, leaveOpen: true);
            // A request line such as "GET /a?b=1 HTTP/1.1" is split into method, path and version.
            // A client that closes without sending one is dropped.
            if ((await reader.ReadLineAsync(end.Token))?.Split(' ') is not { Length: > 1 } request) return;
            var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
            while (await reader.ReadLineAsync(end.Token) is { Length: > 0 } line) headers[line.Split(':')[0]] = line[(line.IndexOf(':') + 1)..].Trim();
            // A client that isn't heard to the end takes the connection for broken.
            if (headers.TryGetValue("Content-Length", out string? length)) await reader.ReadBlockAsync(new char[int.Parse(length)], end.Token);
            await Answer(stream, new(request[0], request[1], headers.GetValueOrDefault("Authorization", "")));
        }
        catch (Exception e) when (e is IOException or OperationCanceledException or System.Security.Authentication.AuthenticationException)
        {
            // The client has gone, or the test has.
        }
    }

    /// <summary>
    /// Writes just the head. The caller must then send exactly this many bytes, since the client
    /// waits for them.
    /// </summary>
    protected static ValueTask Begin(Stream stream, int length) =>
        stream.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {length}\r\nConnection: close\r\n\r\n"));

    static X509Certificate2 NewCertificate()
    {
        using var key = RSA.Create(2048);
        var request = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        var names = new SubjectAlternativeNameBuilder();
        names.AddDnsName("localhost");
        request.CertificateExtensions.Add(names.Build());
        // Marks the certificate as an authority, so that it can act as its own root when a client
        // is told to accept it.
        request.CertificateExtensions.Add(new X509BasicConstraintsExtension(true, false, 0, true));
        return request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1));
    }
}
