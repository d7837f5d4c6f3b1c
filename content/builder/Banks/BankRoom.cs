using Content.Music;

namespace Content.Banks;

/// <summary>
/// Puts recorded sounds into the banks that the game asks for: those of buttons and occasions ship with it, songs, music and voices lie
/// on the content host.
/// </summary>
public static class BankRoom
{
    const string Setup = "content/sounds/setup.xml", List = "content/sounds/banks.txt", Here = "content/builder/Banks";

    /// <summary>Music that is heard before anything can have been fetched.</summary>
    static readonly string[] ShippedMusic = ["bgm_title"];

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
        if (ShippedMusic.Contains(song.Name)) return [Shipped(song.Name, source)];
        return song.IsLoop
            ? Streamed($"system_bgm/{song.Name}", source, (Music(song.Name), $"bgm/{song.Name}"))
            : Streamed($"songs/{song.Id}", source,
                (new("song", "MusicGameSong", IsStreamed: true, Release: Release), $"songs/{song.Id}/song"),
                (new("preview", "SystemBGM", IsStreamed: true, Release: Release), $"songs/{song.Id}/preview"));
    }

    static CueSettings Music(string name) => new(name, "SystemBGM", IsLoop: true, IsStreamed: true, Release: Release);

    static Job Shipped(string music, string source) => new($"banks/{music}", [Here], [source], (pack, others) =>
    {
        AssetPack list = new(), waves = new();
        SoundBank.WriteList(list, Music(music));
        waves.Add(music, AssetType.Sound, others[source].TryGet($"bgm/{music}", AssetType.Sound, out var sound) ? sound
            : throw new InvalidDataException($"There is no sound \"bgm/{music}\"."));
        pack.Add($"Sound/Builtin/SystemBGM/{music}.scb", AssetType.Bytes, list.ToBytes());
        pack.Add($"Sound/Builtin/SystemBGM/{music}.swb", AssetType.Bytes, waves.ToBytes());
    }) { Destination = Destination.Game };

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
