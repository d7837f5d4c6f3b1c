using Content.Motions;
using Content.Music;

namespace Content.Shows;

/// <summary>
/// Makes the songs for several performers: what each does, how it is filmed, and the sections that take over. Each is a bundle of its own on the content
/// host; the game itself only knows which there are.
/// </summary>
public static class DanceRoom
{
    const string Sheets = "content/shows/dances.txt", All = "dances";

    static readonly string[] Sources =
        [
        Sheets, "content/cast", "content/songs", "content/words/songs.csv", "content/builder/Shows", "content/builder/Screens",
        "content/builder/Music/Score", "content/builder/Words/Kana.cs", "content/builder/Skeleton.cs", .. ShowRoom.Written,
    ];

    public static string FolderOf(int song) => $"Dances/{song}";

    public static IEnumerable<Job> Jobs()
    {
        string[] motions = [.. MotionRoom.Jobs().Select(job => job.Name).Where(name => name != "motions/table")];
        yield return new(All, Sources, motions, (pack, made) =>
        {
            var songs = MusicRoom.Scores().Select(SongReader.Read).ToList();
            foreach (var dance in Dance.Read(TextLine.Read(Sheets), songs))
            {
                var moves = new DanceMoves([.. motions.Select(name => made[name])], pack, FolderOf(dance.Song.Id));
                new DanceWriter(dance, new(dance, pack, moves), moves).Write();
            }
        });
        yield return Take("dances/records", "Data") with { Destination = Destination.Game };
        foreach (int song in TextLine.Read(Sheets).Where(line => line.Keyword == "dance").Select(line => line.Whole(1)))
            yield return Take($"dances/{song}", FolderOf(song)) with { Destination = Destination.Bundle, Path = $"3dlive/shows/{song}" };

        static Job Take(string name, string folder) => new(name, ["content/builder/Shows/DanceRoom.cs"], [All], (pack, made) =>
        {
            foreach (var (asset, type) in made[All].Entries.Where(entry => entry.Name.StartsWith(folder + "/", StringComparison.Ordinal)))
                if (made[All].TryGet(asset, type, out var data)) pack.Add(asset, type, data.ToArray());
        }, .01f);
    }
}
