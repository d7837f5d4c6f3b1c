/*
 * Lists the jobs for Workshop: one that packs the database and the long texts for the game, and
 * one for each .ogg recording, which becomes a sound bank of its own. Because recordings are
 * separate jobs, a new one leaves the other banks in the cache.
 */
using Tavit;
using Vemlo;

namespace Content.Words;

/// <summary>Makes the master database, the long texts, and a sound bank for every spoken line.</summary>
public static class WordRoom
{
    /// <summary>The settings let voices be far louder than music. This keeps them from shouting.</summary>
    public const float VoiceVolume = .75f;

    const string Texts = "content/words/texts";

    /// <summary>
    /// Workshop names the cached pack after the content of these, so whatever Fill depends on must
    /// be listed, code included, or an old pack would be used again.
    /// </summary>
    static readonly string[] Sources =
    [
        "content/words", "content/cast", SpokenLines.Folder, "content/motions", "content/songs", "content/builder/Words", "content/builder/Motions",
        "content/builder/Music/Score", "app/Master", "app/SaveData/GameConsts.cs",
    ];

    public static IEnumerable<Job> Jobs()
    {
        yield return new("words", Sources, Fill) { Destination = Destination.Game };
        foreach (string file in Directory.EnumerateFiles(Repository.PathOf(SpokenLines.Folder), "*.ogg", SearchOption.AllDirectories))
        {
            // Keeps only the last folder and the name, so recordings must lie exactly one folder
            // deep for the source path below to be found.
            string name = Path.GetFileNameWithoutExtension(file), path = $"{Path.GetFileName(Path.GetDirectoryName(file))}/{name}";
            yield return new($"voices/{path}.scb", [$"{SpokenLines.Folder}/{path}.ogg", VoiceStyle.File], pack =>
            {
                var style = SpokenLines.StyleOf(name);
                SoundBank.WriteList(pack,
                    new CueSettings(name, "SystemVoice", VoiceVolume, Release: .03f, Throat: style.Throat, Clarity: style.Clarity));
                pack.Add(name, AssetType.Sound, File.ReadAllBytes(file));
            }, .001f) { Destination = Destination.Audio };
        }
    }

    static void Fill(AssetPack pack)
    {
        pack.Add(MasterManager.ResourcesPath, AssetType.Bytes, GameWords.Read().Rows.ToDatabase());
        foreach (var (file, name) in DirectoryUtil.GetCopyPaths(Repository.PathOf(Texts), "Texts", "*.txt"))
            pack.AddText(Path.ChangeExtension(name, null), File.ReadAllText(file).TrimEnd());
    }
}
