using SkiaSharp;

namespace Content.Pictures;

/// <summary>Draws what the screens show besides the cast: the songs' jackets, medals, signatures, the logo and the pages of the help.</summary>
public static class PicturesRoom
{
    const string Texts = "content/pictures", Code = "content/builder/Pictures";

    public static IEnumerable<Job> Jobs() =>
        Directory.EnumerateFiles(Repository.PathOf(Texts), "*.txt").Order(StringComparer.Ordinal).Select(file =>
        {
            string name = Path.GetFileNameWithoutExtension(file);
            return new Job(
                $"pictures/{name}", [$"{Texts}/{name}.txt", "content/words/awards.csv", Code],
                ["characters"], (pack, made) => Fill(pack, file, made["characters"]), .5f)
            {
                Destination = Destination.Game,
            };
        });

    static void Fill(AssetPack pack, string file, AssetPack characters)
    {
        var drawings = PictureDrawing.Read(file).Concat(file.EndsWith("medals.txt", StringComparison.Ordinal) ? Medals.All() : []).ToDictionary(d => d.Name);
        var drawn = new Dictionary<string, SKImage>();
        foreach (var drawing in drawings.Values.Where(d => !d.IsPart)) pack.Add(drawing.Name, AssetType.Picture, drawing.ToPng(Find));
        foreach (var image in drawn.Values) image.Dispose();

        SKImage Find(string name)
        {
            if (drawn.TryGetValue(name, out var image)) return image;
            image = drawings.TryGetValue(name, out var part) ? part.Draw(Find)
                : characters.TryGet(name, AssetType.Picture, out var data) ? SKImage.FromEncodedData(data.ToArray())
                : throw new KeyNotFoundException($"There is no picture \"{name}\".");
            return drawn[name] = image;
        }
    }

    /// <summary>The tool "sheet pictures": one sheet for each text.</summary>
    public static void DrawSheet(string[] words)
    {
        string folder = Directory.CreateDirectory(Path.Combine(Repository.Root, "build", "sheets", "pictures")).FullName;
        var workshop = new Workshop(Repository.Root, Path.Combine(Repository.Root, "build", "cache"));
        var jobs = Jobs().Where(j => words.Length == 0 || words.Any(w => j.Name.EndsWith(w, StringComparison.Ordinal))).ToList();
        foreach (var product in workshop.Run([.. Cast.CastRoom.Jobs(), .. jobs]).Where(p => jobs.Contains(p.Job)))
        {
            SKImage[] images =
            [
                .. product.Pack.Entries.Select(
                    e => product.Pack.TryGet(e.Name, e.Type, out var data) ? SKImage.FromEncodedData(data.ToArray()) : null!),
            ];
            int wide = images.Max(i => i.Width) + 12, high = images.Max(i => i.Height) + 12, columns = Math.Max(1, 1920 / wide);
            using var surface = SKSurface.Create(new SKImageInfo(columns * wide, (images.Length + columns - 1) / columns * high));
            surface.Canvas.Clear(new(0x3A, 0x5A, 0x9A));
            for (int i = 0; i < images.Length; i++)
                surface.Canvas.DrawImage(images[i], i % columns * wide + 6, i / columns * high + 6, SKSamplingOptions.Default);
            using var sheet = surface.Snapshot();
            using var file = File.Create(Path.Combine(folder, Path.GetFileName(product.Job.Name) + ".png"));
            sheet.Encode(SKEncodedImageFormat.Png, 100).SaveTo(file);
        }
    }
}
