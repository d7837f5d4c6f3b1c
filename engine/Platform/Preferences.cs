using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Engine;

/// <summary>
/// Small values that outlive the program, by name. Changes are written by themselves soon after, and at the end of the program; what
/// must not be lost is written at once with <see cref="Flush"/>. The file holds all changes up to some moment or none of them.
/// </summary>
public static class Preferences
{
    /// <summary>How long changes wait for further ones, such as those of a slider on its way.</summary>
    const int Patience = 500;
    const int PatienceAfterFailure = 30_000;

    static readonly JsonSerializerOptions Readable = new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
    static readonly Lock Values = new(), Writing = new();
    static Dictionary<string, string>? values;
    static int changes, written;
    static long due = long.MaxValue;

    static string FilePath => Path.Combine(DataFolder.Persistent, "preferences.json");

    public static bool Has(string key) => Find(key) != null;

    public static int Get(string key, int otherwise) =>
        int.TryParse(Find(key), CultureInfo.InvariantCulture, out int value) ? value : otherwise;

    public static float Get(string key, float otherwise) =>
        float.TryParse(Find(key), CultureInfo.InvariantCulture, out float value) ? value : otherwise;

    public static string Get(string key, string otherwise) => Find(key) ?? otherwise;

    public static void Set(string key, int value) => Change(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Set(string key, float value) => Change(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Set(string key, string value) => Change(key, value);

    public static void Delete(string key) => Change(key, null);

    /// <summary>Returns when everything that was changed lies on the disk.</summary>
    /// <exception cref="IOException">The disk is full or away. The changes are kept and tried again.</exception>
    public static void Flush()
    {
        lock (Writing)
        {
            if (written == changes) return;
            var (content, version) = Snapshot();
            SafeFile.Write(FilePath, content);
            written = version;
        }
    }

    /// <summary>For tests and tools: forgets what isn't written and reads the file again.</summary>
    public static void Reload()
    {
        lock (Writing)
            lock (Values) (values, written, due) = (null, changes, long.MaxValue);
    }

    /// <summary>
    /// Writes changes that have waited long enough. The disk is waited for elsewhere, but what is written is what the game's thread
    /// sees now: values that belong together are changed within one frame.
    /// </summary>
    internal static void WriteWhenDue()
    {
        if (Environment.TickCount64 >= due) WriteElsewhere();
    }

    static void WriteElsewhere()
    {
        due = long.MaxValue;
        string path = FilePath;
        var (content, version) = Snapshot();
        Task.Run(() =>
        {
            lock (Writing)
            {
                if (version <= written) return;
                try
                {
                    SafeFile.Write(path, content);
                    written = version;
                }
                catch (Exception e) when (e is IOException or UnauthorizedAccessException)
                {
                    Log.Error("The preferences can't be written.", e);
                    due = Environment.TickCount64 + PatienceAfterFailure;
                }
            }
        });
    }

    static string? Find(string key)
    {
        lock (Values) return (values ??= Read()).GetValueOrDefault(key);
    }

    static void Change(string key, string? value)
    {
        lock (Values)
        {
            values ??= Read();
            if (values.GetValueOrDefault(key) == value) return;
            if (value == null) values.Remove(key); else values[key] = value;
            changes++;
            due = Math.Min(due, Environment.TickCount64 + Patience);
        }
    }

    static (byte[] Content, int Version) Snapshot()
    {
        lock (Values) return (JsonSerializer.SerializeToUtf8Bytes(values ?? [], Readable), changes);
    }

    static Dictionary<string, string> Read()
    {
        string path = FilePath;
        if (!File.Exists(path)) return [];
        try
        {
            return JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllBytes(path)) ?? [];
        }
        catch (JsonException e)
        {
            // The player's progress is in there: whoever can mend the file by hand must still find it.
            string aside = $"{path}.damaged-{DateTime.Now:yyyyMMdd-HHmmss}";
            File.Move(path, aside);
            Log.Error($"The preferences can't be read and were set aside as {aside}.", e);
            return [];
        }
    }
}
