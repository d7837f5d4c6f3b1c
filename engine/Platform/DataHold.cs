using System.IO.Pipes;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>
/// Keeps the player's data for one running game. Two at once would each write what they remember over what the other has saved; so
/// a second start only calls the one that runs.
/// </summary>
public sealed class DataHold : IDisposable
{
    readonly string name = NameOf(DataFolder.Persistent);
    readonly CancellationTokenSource ending = new();
    readonly FileStream? file;

    DataHold(FileStream? file)
    {
        this.file = file;
        // A second start that calls an ending game would lead the player to a window that closes; so it waits for the end instead.
        Game.Ending += ending.Cancel;
        ListenAsync().Forget();
    }

    /// <summary>How long a second game waits for the first: one that is ending, or has only just begun, doesn't answer yet.</summary>
    public static TimeSpan Patience { get; set; } = TimeSpan.FromSeconds(15);

    /// <summary>The game was started again, with these words. Raised on the game's own thread.</summary>
    public event Action<string>? Called;

    /// <param name="words">What a game that runs already is told; one line.</param>
    /// <returns>Null when there is one, and it was told.</returns>
    /// <exception cref="TimeoutException">There is one, but it doesn't answer.</exception>
    public static DataHold? Take(string words = "")
    {
        string path = Path.Combine(DataFolder.Persistent, "in-use");
        for (long end = Environment.TickCount64 + (long)Patience.TotalMilliseconds; ; Thread.Sleep(50))
        {
            try
            {
                return new(Hold(path));
            }
            catch (IOException e) when (IsHeldByAnother(e))
            {
                var left = TimeSpan.FromMilliseconds(end - Environment.TickCount64);
                if (left <= TimeSpan.Zero) throw new TimeoutException("Another game uses the player's data and doesn't answer.", e);
                if (Call(words, left)) return null;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // Where nothing can be written, nothing can be lost.
                return new(null);
            }
        }
    }

    /// <summary>A start as another user, or a copy, may have left a file that can only be read. That is enough to hold it.</summary>
    static FileStream Hold(string path)
    {
        try
        {
            return new(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (UnauthorizedAccessException) when (File.Exists(path))
        {
            return new(path, FileMode.Open, FileAccess.Read, FileShare.None);
        }
    }

    public void Dispose()
    {
        Game.Ending -= ending.Cancel;
        ending.Cancel();
        file?.Dispose();
    }

    /// <summary>Every system has a number of its own for it.</summary>
    static bool IsHeldByAnother(IOException e) => OperatingSystem.IsWindows() ? (e.HResult & 0xFFFF) == 32 : e.HResult is 11 or 35;

    async Task ListenAsync()
    {
        while (true)
        {
            // On Windows the last pipe exists until the second start has let go of it, too.
            using var pipe = new NamedPipeServerStream(name, PipeDirection.InOut, NamedPipeServerStream.MaxAllowedServerInstances,
                PipeTransmissionMode.Byte, PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
            await pipe.WaitForConnectionAsync(ending.Token).ConfigureAwait(false);
            try
            {
                using var reader = new StreamReader(pipe, leaveOpen: true);
                string words = await reader.ReadLineAsync(ending.Token).ConfigureAwait(false) ?? "";
                // The answer is the game's own: a pipe takes words for a game that hangs, too.
                var heard = new TaskCompletionSource();
                Loop.Post(() =>
                {
                    Called?.Invoke(words);
                    heard.SetResult();
                });
                await heard.Task.WaitAsync(ending.Token).ConfigureAwait(false);
                await pipe.WriteAsync(new byte[1], ending.Token).ConfigureAwait(false);
            }
            catch (IOException)
            {
                // The second start has given up.
            }
        }
    }

    static bool Call(string words, TimeSpan patience)
    {
        try
        {
            using var pipe = new NamedPipeClientStream(".", NameOf(DataFolder.Persistent), PipeDirection.InOut,
                PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
            pipe.Connect(100);
            pipe.Write(Encoding.UTF8.GetBytes(words + '\n'));
            using var end = new CancellationTokenSource(patience);
            return pipe.ReadAsync(new byte[1], end.Token).AsTask().GetAwaiter().GetResult() == 1;
        }
        catch (Exception e) when (e is TimeoutException or IOException or UnauthorizedAccessException or OperationCanceledException)
        {
            return false;
        }
    }

    /// <summary>Games with other data have nothing to do with each other.</summary>
    static string NameOf(string folder) => "vemlo-" + Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(folder)), 0, 8);
}
