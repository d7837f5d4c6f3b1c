namespace Engine;

public enum BankStatus { Stop = 0, Loading = 1, Complete = 2, Error = 3 }

/// <summary>
/// Cues that are loaded together, registered under a name for as long as anybody uses them. A bank is a pack with a list of its cues and
/// their sounds; long ones may lie in a second pack, the wave bank.
/// </summary>
public sealed class SoundBank
{
    const string List = "cues";
    static readonly Dictionary<string, SoundBank> Registered = [];
    readonly Dictionary<string, Cue> byName = [];
    int users;

    SoundBank(string name, string file, string? waveFile) => (Name, File, WaveFile) = (name, file, waveFile);

    public string Name { get; }

    public string File { get; }

    public string? WaveFile { get; }

    public BankStatus Status { get; private set; }

    /// <summary>In the order of the bank's list.</summary>
    public IReadOnlyList<Cue> Cues { get; private set; } = [];

    /// <summary>Loads beside the game, or joins the users of the bank; ask <see cref="Status"/> once a frame.</summary>
    /// <param name="file">The full path of a file, or the name of a shipped asset.</param>
    /// <param name="isInMemory">Decodes the wave bank now, not while it plays.</param>
    public static SoundBank Register(string name, string file, string? waveFile = null, bool isInMemory = false)
    {
        if (string.IsNullOrEmpty(waveFile)) waveFile = null;
        if (!Registered.TryGetValue(name, out var bank) || bank.File != file || bank.WaveFile != waveFile)
        {
            Registered[name] = bank = new(name, file, waveFile) { Status = BankStatus.Loading };
            bank.Load(isInMemory).Forget();
        }
        bank.users++;
        return bank;
    }

    /// <summary>The loaded or loading bank with this name.</summary>
    public static SoundBank? Find(string name) => Registered.GetValueOrDefault(name);

    /// <summary>For tests: whether any bank is still being read.</summary>
    public static bool IsAnyLoading => Registered.Values.Any(static bank => bank.Status == BankStatus.Loading);

    /// <summary>For tests and tools: banks are loaded anew from now on.</summary>
    public static void Reload() => Registered.Clear();

    /// <summary>One user less; with the last one the bank goes. What is sounding sounds on.</summary>
    public void Release()
    {
        if (--users > 0) return;
        Status = BankStatus.Stop;
        Unregister();
    }

    /// <returns>The cue, the first one when no name is given, or null when the bank has none of this name.</returns>
    public Cue? Cue(string? name) => string.IsNullOrEmpty(name) ? Cues.FirstOrDefault() : byName.GetValueOrDefault(name);

    /// <summary>Makes a pack a bank. The sounds are added to it, or to its wave bank, under the names of their cues.</summary>
    public static void WriteList(AssetPack bank, params IEnumerable<CueSettings> cues) => bank.AddText(List, string.Join('\n', cues));

    /// <summary>The decoder never comes back from some damaged files: callers that wait for such a bank must hear that it failed.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    async Task Load(bool isInMemory)
    {
        try
        {
            Cues = await Task.Run(() => Read(isInMemory)).WaitAsync(Patience);
            foreach (var cue in Cues) byName[cue.Settings.Name] = cue;
            if (Status == BankStatus.Loading) Status = BankStatus.Complete;
        }
        catch (Exception e)
        {
            Log.Error($"The sound bank \"{Name}\" can't be loaded.", e);
            Status = BankStatus.Error;
            // The next request tries again.
            Unregister();
        }
    }

    Cue[] Read(bool isInMemory)
    {
        var bank = ReadPack(File);
        var waves = WaveFile == null ? null : ReadPack(WaveFile);
        if (!bank.TryGet(List, AssetType.Text, out var list)) throw new InvalidDataException("The bank has no list of cues.");
        return [.. System.Text.Encoding.UTF8.GetString(list.Span).Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(line =>
        {
            var settings = CueSettings.Parse(line);
            if (!bank.TryGet(settings.Name, AssetType.Sound, out var sound) && waves?.TryGet(settings.Name, AssetType.Sound, out sound) != true)
                throw new InvalidDataException($"The sound of \"{settings.Name}\" is missing.");
            return new Cue(settings, new SoundFile(sound), settings.IsStreamed && !isInMemory);
        })];
    }

    static AssetPack ReadPack(string file) => AssetPack.Read(Path.IsPathRooted(file) ? System.IO.File.ReadAllBytes(file)
        : Resources.Load<byte[]>(file) ?? throw new FileNotFoundException($"The game ships no sound bank \"{file}\"."));

    void Unregister()
    {
        if (Registered.GetValueOrDefault(Name) == this) Registered.Remove(Name);
    }
}
