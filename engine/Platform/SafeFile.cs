namespace Engine;

/// <summary>Files that are never seen half written, whatever happens to the program or the power.</summary>
public static class SafeFile
{
    /// <summary>Writes beside the old file, waits for the disk and then takes its place.</summary>
    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        string beside = path + ".new";
        using (var file = new FileStream(beside, FileMode.Create, FileAccess.Write, FileShare.None))
        {
            file.Write(content);
            file.Flush(flushToDisk: true);
        }
        File.Move(beside, path, overwrite: true);
    }
}
