using System.Net.Security;
using System.Security.Cryptography.X509Certificates;

namespace DALU2;

/// <summary>The way to the game server, apart from the one to the content: it may insist on certain keys, and carries what is secret.</summary>
public static class ServerConnection
{
    /// <summary>Answers are records of a few lines.</summary>
    const int LargestAnswer = 16 << 20;

    /// <summary>How long a server may take for an answer.</summary>
    public static TimeSpan Patience { get; set; } = TimeSpan.FromSeconds(30);

    /// <summary>
    /// The public keys that a server may have, in upper-case hexadecimal digits. With none, it needs a certificate that this machine trusts.
    /// The setting "VEMLO_SERVER_KEYS" in the environment lists them, divided by spaces.
    /// </summary>
    public static IReadOnlyCollection<string> PubKeys { get; set; } =
        (Environment.GetEnvironmentVariable("VEMLO_SERVER_KEYS") ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);

    static readonly HttpClient Client = new(new SocketsHttpHandler
    {
        // A server that sends elsewhere isn't the one that was chosen.
        AllowAutoRedirect = false, UseCookies = false,
        SslOptions = { RemoteCertificateValidationCallback = static (_, certificate, _, errors) => Accepts(certificate, errors) },
    }) { Timeout = Timeout.InfiniteTimeSpan, MaxResponseContentBufferSize = LargestAnswer };

    /// <returns>The answer's body.</returns>
    /// <exception cref="HttpRequestException">No connection, another key, or an answer that is no success.</exception>
    /// <exception cref="OperationCanceledException">It took too long.</exception>
    public static async Task<byte[]> SendAsync(HttpRequestMessage message)
    {
        using var patience = new CancellationTokenSource(Patience);
        using var answer = await Client.SendAsync(message, patience.Token);
        answer.EnsureSuccessStatusCode();
        return await answer.Content.ReadAsByteArrayAsync(patience.Token);
    }

    /// <summary>Runs on whatever thread connects.</summary>
    static bool Accepts(X509Certificate? certificate, SslPolicyErrors errors) =>
        PubKeys.Count == 0 ? errors == SslPolicyErrors.None : certificate != null && PubKeys.Contains(certificate.GetPublicKeyString());
}
