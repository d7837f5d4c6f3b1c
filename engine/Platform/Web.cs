using System.Net;

namespace Engine;

/// <summary>Fetches things over HTTP. Folders of this machine can stand in for hosts, so that a game with its content beside it needs no
/// network, no port and no other code.</summary>
public static class Web
{
    /// <summary>A transfer that brings less than this within <see cref="Patience"/> stands still.</summary>
    const int LeastProgress = 8 * 1024;

    /// <summary>A transfer that stands still for so long has failed.</summary>
    public static TimeSpan Patience { get; set; } = TimeSpan.FromSeconds(30);

    static readonly LocalHosts Handler = new();

    public static HttpClient Client { get; } = new(Handler) { Timeout = Timeout.InfiniteTimeSpan };

    /// <summary>Answers requests for a host from a folder.</summary>
    public static void Serve(string host, string folder) => Handler.Folders[host] = Path.GetFullPath(folder);

    /// <summary>The file that answers for an address; null when the answer has to travel, or when there is none.</summary>
    public static string? FileOf(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) ? Handler.Find(uri) : null;

    /// <summary>Replaces what carries the requests for all other hosts: tests trust a certificate of their own.</summary>
    public static void Use(HttpMessageHandler network) => Handler.Network = new(network);

    /// <summary>Streams the answer's body into a target.</summary>
    /// <param name="onProgress">From 0 to 1, as long as the length is known; called on any thread.</param>
    /// <param name="most">How many bytes there can be; a server that sends more is not listened to any longer.</param>
    /// <returns>How many bytes came.</returns>
    /// <exception cref="HttpRequestException">No connection, or an answer that is no success.</exception>
    /// <exception cref="TimeoutException">The host is silent, or nothing came for <see cref="Patience"/>.</exception>
    public static async Task<long> DownloadAsync(string address, Stream target, Action<float>? onProgress = null, long most = long.MaxValue,
        CancellationToken cancellation = default)
    {
        using var watch = CancellationTokenSource.CreateLinkedTokenSource(cancellation);
        watch.CancelAfter(Patience);
        try
        {
            using var response = await Client.GetAsync(address, HttpCompletionOption.ResponseHeadersRead, watch.Token).ConfigureAwait(false);
            response.EnsureSuccessStatusCode();
            long? length = response.Content.Headers.ContentLength;
            if (length > most) throw TooLong($"{length} bytes want to come, {most} are expected.");
            await using var body = await response.Content.ReadAsStreamAsync(watch.Token).ConfigureAwait(false);
            byte[] buffer = new byte[64 * 1024];
            long received = 0, noted = 0;
            while (true)
            {
                if (received >= noted)
                {
                    watch.CancelAfter(Patience);
                    noted = received + LeastProgress;
                }
                int count = await body.ReadAsync(buffer, watch.Token).ConfigureAwait(false);
                if (count == 0) break;
                await target.WriteAsync(buffer.AsMemory(0, count), watch.Token).ConfigureAwait(false);
                received += count;
                if (received > most) throw TooLong($"More than {most} bytes came.");
                if (length > 0) onProgress?.Invoke((float)received / length.Value);
            }
            if (length != null && received != length) throw new HttpRequestException($"The answer broke off after {received} of {length} bytes.");
            return received;
        }
        catch (OperationCanceledException) when (!cancellation.IsCancellationRequested)
        {
            throw new TimeoutException(watch.IsCancellationRequested ? $"Nothing came for {Patience.TotalSeconds:0} seconds." : "The host is silent.");
        }
    }

    static HttpRequestException TooLong(string message) => new(HttpRequestError.ConfigurationLimitExceeded, message);

    sealed class LocalHosts : HttpMessageHandler
    {
        /// <summary>Meanwhile the player waits, so a host that is off has less time than one that sends slowly.</summary>
        public HttpMessageInvoker Network = new(new SocketsHttpHandler
        {
            AutomaticDecompression = DecompressionMethods.All, ConnectTimeout = TimeSpan.FromSeconds(10),
        });
        public readonly Dictionary<string, string> Folders = new(StringComparer.OrdinalIgnoreCase);

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation) =>
            request.RequestUri is { } address && Folders.ContainsKey(address.Host)
                ? Task.FromResult(Answer(request, Find(address))) : Network.SendAsync(request, cancellation);

        public string? Find(Uri address)
        {
            if (!Folders.TryGetValue(address.Host, out string? folder)) return null;
            string path = Path.GetFullPath(Path.Combine(folder, Uri.UnescapeDataString(address.AbsolutePath).TrimStart('/')));
            return path.StartsWith(folder + Path.DirectorySeparatorChar, StringComparison.Ordinal) && File.Exists(path) ? path : null;
        }

        static HttpResponseMessage Answer(HttpRequestMessage request, string? file) =>
            new(HttpStatusCode.OK)
            {
                RequestMessage = request,
                Content = new StreamContent(File.OpenRead(file ?? throw new DamagedGameException(request.RequestUri!.AbsolutePath))),
            };
    }
}
