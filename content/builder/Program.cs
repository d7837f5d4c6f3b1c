using System.Diagnostics;
using System.Globalization;
using Content;
using Content.Banks;
using Content.Cast;
using Content.Charts;
using Content.Costumes;
using Content.Delivery;
using Content.Motions;
using Content.Music;
using Content.Pictures;
using Content.Screens;
using Content.Shows;
using Content.Stage;
using Content.Views;
using Content.Words;

// The content is the same in every language.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

// The rooms of the workshop. Each lists its jobs; the heaviest ones of all rooms start first.
Func<IEnumerable<Job>>[] rooms =
[
    BankRoom.Jobs,
    CastRoom.Jobs,
    ChartRoom.Jobs,
    CostumeRoom.Jobs,
    DanceRoom.Jobs,
    InterfaceRoom.Jobs,
    MotionRoom.Jobs,
    MusicRoom.Jobs,
    PicturesRoom.Jobs,
    PropRoom.Jobs,
    ScreenRoom.Jobs,
    ShowRoom.Jobs,
    StageRoom.Jobs,
    ViewsRoom.Jobs,
    WordRoom.Jobs,
];

// Pictures and reports for the people who make the content: "sheet cast", "check songs".
var tools = new Dictionary<string, Action<string[]>>
{
    ["sheet cast"] = CastRoom.DrawSheet,
    ["check costumes"] = CostumeCheck.Check,
    ["check songs"] = SongReport.Check,
    ["check voices"] = VoiceReport.Check,
    ["export music"] = MusicRoom.Export,
    ["check motions"] = MotionRoom.Check,
    ["sheet costumes"] = CostumeSheet.Draw,
    ["sheet pictures"] = PicturesRoom.DrawSheet,
    ["sheet motions"] = MotionRoom.DrawSheets,
    ["speak lines"] = Speaker.Run,
    ["sheet views"] = ViewSheet.Draw,
};

string root = Repository.Root;
if (args.Length > 0)
{
    string name = string.Join(' ', args.Take(2));
    if (!tools.TryGetValue(name, out var tool))
    {
        Console.Error.WriteLine($"There is no tool \"{name}\". There are: {string.Join(", ", tools.Keys.Order())}.");
        return 2;
    }
    tool(args[2..]);
    return Environment.ExitCode;
}

var watch = Stopwatch.StartNew();
var progress = new ProgressLine("Making the content");
var workshop = new Workshop(root, Path.Combine(root, "build", "cache")) { Progress = progress.Show };
try
{
    var products = workshop.Run([.. rooms.SelectMany(room => room())]);
    new ContentFolder(Path.Combine(root, "build", "content")).Write(products);
    progress.Clear();
    Console.WriteLine($"The content is ready ({watch.Elapsed.TotalSeconds:0.0} s).");
    try
    {
        workshop.Run([ViewCheck.Job]);
    }
    catch (AggregateException flaws)
    {
        // The game can be played all the same.
        Report(flaws);
    }
    return 0;
}
catch (AggregateException failures)
{
    progress.Clear();
    Report(failures);
    return 1;
}
catch (FormatException broken)
{
    Console.Error.WriteLine(broken.Message);
    return 1;
}

static void Report(AggregateException failures)
{
    foreach (var failure in failures.InnerExceptions) Console.Error.WriteLine(failure.Message);
}
