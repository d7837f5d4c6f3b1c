using System.Globalization;
using Gallery;

// gallery                     lists everything, and opens a window with a button for each
// gallery --list              lists everything, and opens no window
// gallery NAME                one thing alone
// gallery NAME --picture FILE [--after SECONDS] [--size 1334x750]    a PNG file, or one that ends in ".tga"
// Several seconds, as in "0.5,1,1.5", make several pictures: FILE, FILE.1, FILE.2.
// gallery NAME --film FILE --at 41.5,42,42.5  pictures of exactly these seconds, however slow the machine is
// gallery NAME --measure ROUNDS [--without FloorShadow,LiveBloomEffect]  what a frame costs, and what these parts of it do; for a training:
//                             gallery workout --from 44 --measure 12
// gallery NAME --passes yes   what each pass of a frame costs where the processor draws, counted over all cores
// gallery --trained DAYS      no window: saves the record of a player who has trained that long where the game finds it (see VEMLO_DATA)
// gallery --day FOLDER        plays the next day of the record that the game finds, at many times its speed; keeps a picture of every screen there
// gallery --first FOLDER      the same for the first start,
// gallery --visit FOLDER      for a new player's way home,
// gallery --return FOLDER     for a look into every room,
// gallery --restless FOLDER [--seed 1] [--seconds 25]   and for a player who does whatever comes to his hand
//                             "--motion yes" with any of these also keeps how the screens come and go, "--sound yes" what is heard

// Scenes write some of their markup themselves.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

if (Exhibit.Option("--trained") is { } days)
{
    ShippedContent.Open();
    Loop.Begin();
    Loop.Wait(TrainedPlayer.Train(int.Parse(days, CultureInfo.InvariantCulture)));
    return 0;
}
foreach (var (option, play) in new (string, Action<string>)[]
{
    ("--day", WholeDay.Play), ("--first", FirstStart.Play), ("--visit", Visitor.ComeForTheFirstTime), ("--return", Visitor.ComeBack),
    ("--restless", folder => RestlessPlayer.Play(folder, Exhibit.Number("--seed", 1), Exhibit.Number("--seconds", 25d))),
})
{
    if (Exhibit.Option(option) is not { } pictures) continue;
    ShippedContent.Open();
    play(pictures);
    return 0;
}
string wanted = string.Join(' ', args.TakeWhile(a => !a.StartsWith("--")));
var exhibit = wanted == "" ? new Entrance() : Exhibit.Find(wanted);
if (exhibit == null)
{
    Console.Error.WriteLine($"The gallery has no \"{wanted}\". It has: {string.Join(", ", Exhibit.All.Select(e => e.Name))}.");
    return 2;
}
if (exhibit is Entrance)
    foreach (var each in Exhibit.All) Console.WriteLine($"{each.Name,-20}{each.About}");
if (args.Contains("--list")) return 0;
var (width, height) = Exhibit.Size;
ShippedContent.Open();
using var window = new Window($"Gallery: {exhibit.Name}", width, height);
if (Exhibit.Option("--film") is { } film)
{
    Film.Shoot(window, exhibit, film);
    return 0;
}
int code = 0;
Sound.Open();
Game.Run(window, () => Visit(exhibit).Forget());
return code;

async Task Visit(Exhibit exhibit)
{
    string? file = Exhibit.Option("--picture");
    try
    {
        await exhibit.Open();
        if (Exhibit.Option("--measure") is { } rounds)
        {
            await FrameTimes.Measure(
                int.Parse(rounds, CultureInfo.InvariantCulture),
                (Exhibit.Option("--without") ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries));
            Game.Quit();
        }
        if (Exhibit.Option("--passes") != null)
        {
            for (int i = 0; i < 30; i++) await Frames.Next();
            await FrameTimes.ListPasses();
            Game.Quit();
        }
        if (file == null) return;
        double[] times = [.. (Exhibit.Option("--after") ?? "0.5").Split(',').Select(t => double.Parse(t, CultureInfo.InvariantCulture))];
        double start = Time.Now;
        for (int i = 0; i < times.Length; i++)
        {
            await Frames.Delay(start + times[i] - Time.Now);
            using var picture = Engine.Screen.Capture();
            File.WriteAllBytes(i == 0 ? file : $"{file}.{i}", Path.GetExtension(file) == ".tga" ? SaveToTGA.BuildTGAData(picture) : picture.ToPng());
        }
    }
    catch (Exception e)
    {
        Log.Error($"\"{exhibit.Name}\" can't be shown.", e);
        code = 1;
    }
    if (file != null || code != 0) Game.Quit();
}
