using Content.Music;

namespace Content.Banks;

/// <summary>
/// Puts recorded sounds into the banks that the game asks for: those of buttons and occasions ship with it, songs, music and voices lie
/// on the content host.
/// </summary>
public static class BankRoom
{
    const string Setup = "content/sounds/setup.xml", List = "content/sounds/banks.txt", Here = "content/builder/Banks";

    /// <summary>Seconds in which music and voices fall silent when they are stopped.</summary>
    const float Release = .03f;

    public static IEnumerable<Job> Jobs() => [Shipped(), .. MusicRoom.Scores().SelectMany(OfScore)];

    static Job Shipped() => new("banks", [Setup, List, Here], ["sounds"], static (pack, others) =>
    {
        string text = File.ReadAllText(Repository.PathOf(Setup));
        string[] categories = Markup.Read<SoundSetup>(text, Setup).Categories;
        pack.AddMarkup(DALU2.AudioResourceManager.SCFFilePath, text);
        foreach (var line in TextLine.Read(List))
        {
            string category = line.Word(1);
            if (!categories.Contains(category)) throw line.Wrong($"there is no category \"{category}\"");
            var bank = new AssetPack();
            SoundBank.WriteList(bank, line.Words[2..].Select(name => new CueSettings(name, category)));
            foreach (string name in line.Words[2..])
                bank.Add(name, AssetType.Sound, others["sounds"].TryGet($"se/{name}", AssetType.Sound, out var sound) ? sound
                    : throw line.Wrong($"nobody makes the sound \"{name}\""));
            pack.Add($"Sound/Builtin/{line.Keyword}.scb", AssetType.Bytes, bank.ToBytes());
        }
    }) { Destination = Destination.Game };

    /// <summary>The small bank with the list, and the wave bank that is played from the disk.</summary>
    static IEnumerable<Job> OfScore(string path)
    {
        var song = SongReader.Read(path);
        string source = $"songs/{song.Name}";
        return song.IsLoop
            ? Streamed($"system_bgm/{song.Name}", source, (new(song.Name, "SystemBGM", IsLoop: true, IsStreamed: true, Release: Release), $"bgm/{song.Name}"))
            : Streamed($"songs/{song.Id}", source,
                (new("song", "MusicGameSong", IsStreamed: true, Release: Release), $"songs/{song.Id}/song"),
                (new("preview", "SystemBGM", IsStreamed: true, Release: Release), $"songs/{song.Id}/preview"));
    }

    static IEnumerable<Job> Streamed(string bank, string source, params (CueSettings Cue, string Sound)[] cues)
    {
        yield return new($"{bank}.scb", [Here], pack => SoundBank.WriteList(pack, cues.Select(c => c.Cue)), .01f) { Destination = Destination.Audio };
        yield return new($"{bank}.swb", [Here], [source], (pack, others) =>
        {
            foreach (var (cue, name) in cues)
                pack.Add(cue.Name, AssetType.Sound, others[source].TryGet(name, AssetType.Sound, out var sound) ? sound
                    : throw new InvalidDataException($"There is no sound \"{name}\"."));
        }) { Destination = Destination.Audio };
    }
}
