using System.Globalization;
using DALU2.Live;
using SkiaSharp;

namespace Content.Screens;

/// <summary>What the stage's screens can show: patterns for all songs, and each song's title. Its jacket ships with the other pictures.</summary>
public static class ScreenRoom
{
    const string Code = "content/builder/Screens", Titles = "content/words/songs.csv";
    static readonly string[] FilmSources = [$"{Code}/StageFilm.cs", "content/builder/Stage", "engine/Graphics/PictureFilm.cs"];

    public static IEnumerable<Job> Jobs() =>
    [
        new("screens/patterns", [Code, ScreenMotifs.Texts], FillPatterns, 9) { Destination = Destination.Game },
        new("screens/titles", [$"{Code}/ScreenRoom.cs", Titles, "content/builder/Pictures/PictureDrawing.cs"], FillTitles) { Destination = Destination.Game },
        .. StageFilm.All.Select(film => new Job($"movies/{film}", FilmSources, pack => StageFilm.Fill(pack, film), 5)
        {
            Destination = Destination.Movie, Path = DALU2.MovieResourceManager.FileOf(film),
        }),
    ];

    static void FillPatterns(AssetPack pack)
    {
        Parallel.ForEach(ScreenPatterns.Names, name => AddPattern(name, ScreenPatterns.Draw(name)));
        Parallel.ForEach(ScreenMotifs.Names, name => AddPattern(name, ScreenMotifs.Draw(name)));
        foreach (string name in LineFilms.Names) Add(pack, name, LineFilms.Draw(name), LineFilms.Width, LineFilms.Height, LineFilms.Columns, LineFilms.Cells);

        void AddPattern(string name, byte[] sheet) =>
            Add(pack, name, sheet, ScreenPatterns.Width, ScreenPatterns.Height, ScreenPatterns.Columns, ScreenPatterns.Cells);
    }

    /// <summary>A flip-book with eight cells to a beat.</summary>
    static void Add(AssetPack pack, string name, byte[] picture, int width, int height, int columns, int cells)
    {
        string path = $"Screens/{name}", markup = string.Create(CultureInfo.InvariantCulture, $"""
            <{nameof(LiveTextureMovieAsset)} Texture="{path}Sheet.data" TextureWidth="{width * columns}" TextureHeight="{height * cells / columns}"
              CellWidth="{width}" CellHeight="{height}" CellCount="{cells}" Fps="8" />
            """);
        lock (pack)
        {
            pack.Add(path + "Sheet.data", AssetType.Picture, picture);
            pack.AddMarkup(path, markup);
        }
    }

    static IEnumerable<string[]> Rows() => File.ReadLines(Repository.PathOf(Titles)).Skip(1).Select(line => line.Split(','));

    /// <summary>As players read it.</summary>
    public static string TitleOf(int song) => Rows().First(row => row[0] == $"{song}")[1];

    /// <summary>White, so that the stage can give them any colour.</summary>
    static void FillTitles(AssetPack pack)
    {
        const int width = 768, height = 256, largest = 170;
        foreach (string[] row in Rows())
        {
            float size = Math.Min(largest, (width - 40f) / row[1].Length);
            var text = new Pictures.PictureDrawing($"Screens/Titles/{row[0]}", new SKSizeI(width, height),
                string.Create(CultureInfo.InvariantCulture, $"text FFFFFF {size} {width / 2} {height / 2 + size * .36f} {row[1]}"));
            pack.Add(text.Name, AssetType.Picture, text.ToPng(name => throw new KeyNotFoundException(name)));
        }
    }
}
