using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>Files that are never seen half written, whatever happens to the program or the power.</summary>
public static class SafeFile
{
    /// <summary>Writes beside the old file, waits for the disk and then takes its place. The old one stays as <see cref="Before"/>.</summary>
    /// <param name="isSecret">Nobody but its owner can read it, and nothing remains of what it held before.</param>
    public static void Write(string path, ReadOnlySpan<byte> content, bool isSecret = false)
    {
        string beside = path + ".new";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (isSecret && !OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        if (isSecret) File.Delete(beside);
        using (var file = new FileStream(beside, options))
        {
            file.Write(content);
            file.Flush();
            AskDisk(file.SafeFileHandle);
            file.Flush(flushToDisk: true);
        }
        if (isSecret) File.Move(beside, path, overwrite: true);
        else if (File.Exists(path)) File.Replace(beside, path, Before(path)); else File.Move(beside, path);
    }

    /// <summary>
    /// A disk may lose what it has taken already, and tells that once. Outside of Windows, .NET keeps it to itself: a bad file would take the
    /// good one's place. So this comes before .NET's own wait, which on a Mac also empties the cache within the disk.
    /// </summary>
    /// <exception cref="IOException">The content is lost.</exception>
    static void AskDisk(SafeFileHandle file)
    {
        const int Interrupted = 4;
        if (OperatingSystem.IsWindows()) return;
        while (Sync(file) != 0)
        {
            int error = Marshal.GetLastPInvokeError();
            // Where there is nothing to wait for, each system says so in its own way.
            if (error is 22 or 45 or 95) return;
            if (error != Interrupted) throw new IOException(Marshal.GetPInvokeErrorMessage(error), error);
        }
    }

    [DllImport("libc", EntryPoint = "fsync", SetLastError = true)]
    static extern int Sync(SafeFileHandle file);

    /// <summary>For what nobody needs any more. Where the disk doesn't let go of it, or another program holds it, it stays.</summary>
    public static void TryDelete(string path)
    {
        try
        {
            File.Delete(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"\"{path}\" can't be deleted: {e.Message}");
        }
    }

    /// <summary>Did something fail because no room was left? Every system has numbers of its own for it.</summary>
    public static bool IsFull(Exception? e)
    {
        for (; e != null; e = e.InnerException)
            if (e is IOException && (OperatingSystem.IsWindows() ? (e.HResult & 0xFFFF) is 39 or 112 : e.HResult is 28 or 69 or 122)) return true;
        return false;
    }

    /// <summary>Did something fail because nothing may be written there?</summary>
    public static bool IsLocked(Exception? e)
    {
        int writeProtected = OperatingSystem.IsWindows() ? unchecked((int)0x80070013) : 30;
        for (; e != null; e = e.InnerException)
            if (e is UnauthorizedAccessException || e is IOException && e.HResult == writeProtected) return true;
        return false;
    }

    /// <summary>What the file held before it was last written, in case it is found damaged.</summary>
    public static string Before(string path) => path + ".old";
}
