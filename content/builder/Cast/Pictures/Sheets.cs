/*
 * Draws contact sheets from command words and writes them to build/sheets. Draw picks the sheet
 * and the characters and calls the matching entry of All, which mostly hands Save a function that
 * makes one picture from a character and a variant number. Those functions choose pose, face and
 * view and end in Shoot, which renders. One Save fills the list of pictures in parallel, the other
 * lays them out in a grid and writes the PNG; "pack" bypasses both and writes separate files.
 */
using SkiaSharp;

namespace Content.Cast;

/// <summary>Sheets of pictures by which the cast is judged: <c>sheet cast [sheet] [ids, separated by commas]</c>.</summary>
static class Sheets
{
    static readonly string[] Moods = ["", .. Expression.All.Select(e => e.Name)];

    /// <summary>
    /// Height is that of the point looked at and Span what the picture shows from top to bottom,
    /// both in centimetres; Yaw is in degrees.
    /// </summary>
    static readonly (string Pose, float Yaw, float Height, float Span, string Face)[] Exercises =
    [
        ("squat", 42, 56, 132, "effort"), ("squat", 105, 56, 132, ""), ("plank", 66, 40, 185, "guts"), ("up", -16, 108, 236, "a"),
        ("lunge", 56, 72, 165, ""),
    ];

    /// <summary>
    /// The first number given to Save is the columns, the later one the variants per man. "bodies"
    /// has 8 and 4, so two men share a row; "moods" has the same number for both, so each man gets
    /// a row of his own.
    /// </summary>
    static readonly Dictionary<string, Action<string, Studio[], string[]>> All = new()
    {
        ["cast"] = (file, men, _) => Save(file, men.Length, men, 1, (man, _, _) => Full(man, man.Man.Pose, man.Man.Mood, man.Man.Yaw)),
        ["faces"] = (file, men, _) => Save(file, 5, men, 1, (man, _, _) => Head(man, 560, man.Man.Yaw, man.Man.Mood)),
        ["turn"] = (file, men, _) => Save(file, 6, men, 6, (man, i, _) => Head(man, 420, i * 60, "idle", 46)),
        ["bodies"] = (file, men, _) => Save(file, 8, men, 4, (man, i, _) => Full(man, "stand", "idle", ((int[])[0, 40, 90, 180])[i], 700)),
        ["moods"] = (file, men, _) => Save(file, Moods.Length, men, Moods.Length, (man, i, _) => Head(man, 300, 12, Moods[i], 33)),
        ["kits"] = (file, men, _) => Save(file, 10, men, 2, (man, i, _) => Full(man, "stand", "idle", 20, 800, i)),
        ["poses"] = (file, men, _) => Save(file, Exercises.Length, men, Exercises.Length, (man, i, _) => Exercise(man, i)),
        ["small"] = (file, men, _) => Save(file, 6, men, 3, (man, i, _) =>
            Small(man, ((string[])["stand", "glad", "guts"])[i], ((string[])["idle", "glad", "guts"])[i])),
        ["pack"] = (file, men, _) => SaveAll(file, men),
        ["props"] = (file, _, _) => SaveProps(file),
        ["detail"] = (file, men, how) => Save(file, 2, men, 2, (man, i, _) => Detail(man, how, i)),
    };

    public static void Draw(string[] words)
    {
        // Without a known sheet name among the words, "cast" is drawn.
        string name = words.FirstOrDefault(All.ContainsKey) ?? "cast";
        // The first word that begins with a digit is the list of ids, such as 3,7; without one
        // everybody is drawn. "detail" also takes numbers, so its ids must come before them.
        string? ids = words.FirstOrDefault(w => char.IsDigit(w[0]));
        var men = CastRoom.Everyone().Where(man => ids == null || ids.Split(',').Contains(man.Id.ToString()))
            .Select(man => new Studio(man, new Figure(man))).ToArray();
        string folder = Repository.PathOf("build/sheets");
        Directory.CreateDirectory(folder);
        string file = Path.Combine(folder, $"cast-{name}.png");
        // Drops the first word, which is taken to be the sheet name. Detail counts its arguments
        // from there.
        All[name](file, men, [.. words.Skip(1)]);
        Console.WriteLine(file);
    }

    /// <summary>
    /// The size travels with the pixels because the flat array doesn't tell where a row ends.
    /// </summary>
    record Picture(Vector4[] Pixels, int Width, int Height);

    static Picture Shoot(Model model, View view, float outline = 1) => new(ToonRenderer.Draw(model, view, 3, outline), view.Width, view.Height);

    static Picture Head(Studio man, int size, float yaw, string mood, float span = 42) =>
        Shoot(man.Pose("stand", mood), man.HeadView(size, span, yaw));

    /// <summary>
    /// The width is 36 % of the height, so 1100 gives 396. At the target the view reaches from 101
    /// - 111 = -10 to 212 cm, which leaves room below the feet. Sheets with more figures pass a
    /// smaller height.
    /// </summary>
    static Picture Full(Studio man, string pose, string mood, float yaw, int height = 1100, int kit = 0) =>
        Shoot(man.Pose(pose, mood, kit), new(height * 36 / 100, height) { Target = new(0, 101, 0), Span = 222, Yaw = yaw, Pitch = 2 });

    /// <summary>
    /// The view is fitted to the posed figure: centre at .51 and span 1.1 of its highest point show
    /// from -.04 to 1.06 of that height. Raised arms therefore make the figure smaller in its cell.
    /// </summary>
    static Picture Small(Studio man, string pose, string mood)
    {
        var model = man.PoseSmall(pose, mood);
        float height = model.Highest;
        return Shoot(model, new(340, 340) { Target = new(0, height * .51f, 0), Span = height * 1.1f, Yaw = 14, Pitch = 3 }, 1.5f);
    }

    static Picture Exercise(Studio man, int i)
    {
        var (pose, yaw, height, span, face) = Exercises[i];
        // Centred matters for poses such as the plank, which reach far along z: the camera looks
        // at z = 0 and turns around it.
        return Shoot(man.Pose(pose, face).Centred(), new(640, 640) { Target = new(0, height, 0), Span = span, Yaw = yaw, Pitch = 4 });
    }

    /// <summary>A magnifying glass: height above the floor, visible span, angle, and a pose.</summary>
    static Picture Detail(Studio man, string[] how, int i)
    {
        // With "detail 3 150 40 20 squat guts" how begins at the id, so the numbers are height
        // 150, span 40 and yaw 20, then pose and mood follow. All three numbers are required. The
        // second picture is turned by another 150 degrees, here to 170.
        float[] numbers = [.. how.Skip(1).Take(3).Select(w => float.Parse(w, System.Globalization.CultureInfo.InvariantCulture))];
        return Shoot(man.Pose(how.ElementAtOrDefault(4) ?? "stand", how.ElementAtOrDefault(5) ?? "idle"),
            new(1000, 1000) { Target = new(0, numbers[0], 0), Span = numbers[1], Yaw = numbers[2] + i * 150, Pitch = 8 });
    }

    /// <summary>The pictures as they are in the packs.</summary>
    static void SaveAll(string file, Studio[] men)
    {
        // Only the folder of the given path is used. Names that differ just in their folders, such
        // as character/ and Character/, end in the same file, but Portraits stores the same bytes
        // under both.
        foreach (var man in men)
        {
            var pack = new AssetPack();
            Portraits.AddTo(pack, man);
            foreach (var (name, type) in pack.Entries)
                if (pack.TryGet(name, type, out var data))
                    File.WriteAllBytes(Path.Combine(Path.GetDirectoryName(file)!, Path.GetFileName(name) + ".webp"), data.ToArray());
        }
    }

    static void SaveProps(string file)
    {
        // One clear pixel stands in for iris, lights, blush and emblem, which Model requires.
        CastDrawing none = new(1, 1, _ => { });
        var pictures = Prop.All.Select(prop =>
        {
            var model = new Model([new(new MeshWriter().Add(prop.Make()).Write(prop.Name))], CastPalette.OfProps(), none, none, none, none);
            // The span stays between 24 and 48 cm: a prop 10 cm high gives 12, raised to 24; one
            // of 30 gives 36; one of 100 counts as 40 and gives 48.
            float height = MathF.Max(24, MathF.Min(model.Highest - model.Lowest, 40) * 1.2f);
            return Shoot(model, prop.Name == "mat"
                ? new(400, 400) { Span = 200, Yaw = 60, Pitch = 30 }
                : new(400, 400)
                {
                    Target = new(0, MathF.Max(0, (model.Lowest + MathF.Min(model.Highest, 10)) / 2), 0), Span = height, Yaw = 30, Pitch = 16,
                });
        });
        Save(file, 7, [.. pictures]);
    }

    static void Save(string file, int columns, Studio[] men, int each, Func<Studio, int, int, Picture> draw)
    {
        // Pictures of one man lie next to each other: with each = 4, picture 6 is variant 2 of man
        // 1. Each task writes only its own element, so no lock is needed, but draw may run for the
        // same man on several threads at once.
        var pictures = new Picture[men.Length * each];
        Parallel.For(0, pictures.Length, new() { MaxDegreeOfParallelism = 3 }, i => pictures[i] = draw(men[i / each], i % each, i));
        Save(file, columns, pictures);
    }

    static void Save(string file, int columns, Picture[] pictures)
    {
        // Fewer pictures than columns would leave empty space at the right. At least one picture
        // is needed, and all must have the size of the first, which sets the cells.
        columns = Math.Min(columns, pictures.Length);
        // Rounds the rows up: 10 pictures in 7 columns need (10 + 6) / 7 = 2 rows, and picture 8
        // lands in column 1 of row 1, counted from 0.
        int width = pictures[0].Width, height = pictures[0].Height, rows = (pictures.Length + columns - 1) / columns;
        using var sheet = new SKBitmap(new SKImageInfo(columns * width, rows * height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(sheet);
        canvas.Clear(new SKColor(0xC8, 0xD4, 0xE8));
        for (int i = 0; i < pictures.Length; i++)
        {
            using var picture = Studio.ToBitmap(pictures[i].Pixels, width, height);
            canvas.DrawBitmap(picture, i % columns * width, i / columns * height, SKSamplingOptions.Default);
        }
        using var data = sheet.Encode(SKEncodedImageFormat.Png, 90);
        File.WriteAllBytes(file, data.ToArray());
    }
}
