using System.IO.Pipes;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>
/// Keeps the player's data for one running game. Two at once would each write what they remember over what the other has saved; so
/// whoever starts the game again only calls the one that runs.
/// </summary>
public sealed class DataHold : IDisposable
{
    /// <summary>A game that is ending, or has only just begun, doesn't answer yet.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    readonly string name = NameOf(DataFolder.Persistent);
    readonly CancellationTokenSource ending = new();
    readonly FileStream? file;

    DataHold(FileStream? file)
    {
        this.file = file;
        // Whoever calls an ending game would be told to look at a window that closes; so he waits for its end instead.
        Game.Ending += ending.Cancel;
        ListenAsync().Forget();
    }

    /// <summary>Somebody has started the game again, with these words. Raised on the game's own thread.</summary>
    public event Action<string>? Called;

    /// <param name="words">What a game that runs already is told.</param>
    /// <returns>Null when there is one, and it was told.</returns>
    /// <exception cref="TimeoutException">There is one, but it doesn't answer.</exception>
    public static DataHold? Take(string words = "")
    {
        string path = Path.Combine(DataFolder.Persistent, "in-use");
        for (long start = Environment.TickCount64; ; Thread.Sleep(50))
        {
            try
            {
                return new(new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
            }
            catch (UnauthorizedAccessException)
            {
                // Where nothing can be written, nothing can be lost.
                return new(null);
            }
            catch (IOException e)
            {
                if (Call(words)) return null;
                if (Environment.TickCount64 - start > Patience.TotalMilliseconds)
                    throw new TimeoutException("Another game uses the player's data and doesn't answer.", e);
            }
        }
    }

    public void Dispose()
    {
        Game.Ending -= ending.Cancel;
        ending.Cancel();
        file?.Dispose();
    }

    async Task ListenAsync()
    {
        while (true)
        {
            using var pipe = new NamedPipeServerStream(name, PipeDirection.In, 1, PipeTransmissionMode.Byte,
                PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
            await pipe.WaitForConnectionAsync(ending.Token).ConfigureAwait(false);
            using var reader = new StreamReader(pipe);
            string words = await reader.ReadToEndAsync(ending.Token).ConfigureAwait(false);
            Loop.Post(() => Called?.Invoke(words));
        }
    }

    static bool Call(string words)
    {
        try
        {
            using var pipe = new NamedPipeClientStream(".", NameOf(DataFolder.Persistent), PipeDirection.Out, PipeOptions.CurrentUserOnly);
            pipe.Connect(100);
            pipe.Write(Encoding.UTF8.GetBytes(words));
            return true;
        }
        catch (Exception e) when (e is TimeoutException or IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>Games with other data have nothing to do with each other.</summary>
    static string NameOf(string folder) => "vemlo-" + Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(folder)), 0, 8);
}
