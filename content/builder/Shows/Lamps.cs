using System.Globalization;
using Content.Music;

namespace Content.Shows;

/// <summary>
/// How the moving lamps play: one figure for each section, danced by all four banks. Their heads turn while they are dark, in the last quarter
/// of a beat before a section.
/// </summary>
sealed class Lamps : ShowPart
{
    /// <param name="Lean">Degrees towards the viewer and towards the lamp's own side.</param>
    /// <param name="Fan">Degrees between the ends of a row.</param>
    /// <param name="Light">Shares of the bank's light.</param>
    sealed record Figure(List Lean, List Fan, List Light)
    {
        /// <summary>All lean the same way, instead of each to his own side.</summary>
        public bool IsUnmirrored { get; init; }
    }

    /// <param name="Way">How it is run through, as attributes of the clip's animation; time counts in measures.</param>
    sealed record List(string Values, string Way = "AdjustType='None'");

    static readonly List Upright = new("0,0"), Parallel = new("0"), Full = new("1");

    static readonly Dictionary<string, Figure> Figures = new()
    {
        ["rest"] = new(new("0,5"), Parallel, new(".28")),
        ["search"] = new(new("0,33 12,14 0,-19 -12,7", "BlendType='SineInOut' Speed='0.5' IsScroll='true' ScrollLag='0.7'"), Parallel, new(".5")),
        ["fan"] = new(Upright, new("28 74", "BlendType='SineInOut' Speed='0.5'"), Full),
        ["sway"] = new(new("0,-24 0,24", "BlendType='SineInOut'"), Parallel, Full) { IsUnmirrored = true },
        ["wave"] = new(new("0,-16 0,27", "BlendType='SineInOut' IsScroll='true' ScrollLag='0.32'"), Parallel, new(".45 1", "BlendType='SineInOut' IsScroll='true' ScrollLag='0.32'")),
        ["cross"] = new(new("0,20 0,-15", "BlendType='QuartOut'"), Parallel, Full),
        ["chase"] = new(Upright, new("20"), new(".1 1 .1 .1", "BlendType='Emission' Speed='8' IsScroll='true'")),
        ["steps"] = new(new("0,3 0,32 0,-14 0,20", "BlendType='QuartOut' Speed='2'"), Parallel, Full),
        ["burst"] = new(Upright, new("64 4 86 72", "BlendType='QuadOut' Speed='4' Lag='1'"), new(".6 .5 1 .8", "BlendType='QuadOut' Speed='4' Lag='1'")),
        ["pillars"] = new(Upright, Parallel, new(".32 1", "BlendType='Emission' Speed='4' IsScroll='true'")),
        ["twist"] = new(new("9,-23 -9,23", "BlendType='SineInOut' IsScroll='true'"), Parallel, Full),
        ["crown"] = new(Upright, new("-34 -46", "BlendType='SineInOut' Speed='0.5'"), Full),
    };

    /// <param name="Light">By the energy of a section, from 1 to 5: quiet ones leave whole banks in the dark.</param>
    /// <param name="Share">Of every lean and fan.</param>
    /// <param name="Split">Into so many thin ones each beam splits while the song is loudest.</param>
    sealed record Bank(string Name, float[] Light, float Share = 1, int Split = 1);

    static readonly Bank[] Banks =
        [new("Arch", [1, 1, 1, 1, 1], Split: 3), new("Track", [.5f, 1, 1, 1, 1]), new("Stands", [.33f, 1, 1, 1, 1]), new("Roof", [0, 0, .5f, 1, 1], .45f)];

    /// <summary>Beats.</summary>
    const double Dark = .25;

    public override IEnumerable<string> OwnWords => Figures.Keys;

    public override string Usual(Section section) => section.Energy switch { 1 => "search", 2 => section.IsBuild ? "chase" : "pillars", 3 => "sway", _ => "fan" };

    public override IEnumerable<ShowTrack> Write(Show show) => show.IsEvening ? [] : Banks.SelectMany(bank => Write(show, bank));

    IEnumerable<ShowTrack> Write(Show show, Bank bank)
    {
        ShowTrack mirrored = new("LightObjectRotation", $"{bank.Name}Pairs"), alike = new("LightObjectRotation", $"{bank.Name}Row"),
            fan = new("LightObjectSpread", $"{bank.Name}Row"), light = new("LightObjectLightness", $"{bank.Name}Pairs");
        foreach (var cue in show.Cues)
        {
            var figure = Figures[cue.Words[this]];
            double dark = Dark * show.Beat, start = cue == show.Cues[0] ? cue.Start : cue.Start - dark, seconds = cue.End - dark - start;
            (figure.IsUnmirrored ? alike : mirrored).Add(start, seconds, $"RotationSystem='Gyro' GyroRotations='{Scaled(figure.Lean.Values, bank.Share)}'", figure.Lean.Way);
            fan.Add(start, seconds, $"Angles='{Scaled(figure.Fan.Values, bank.Share)}'", figure.Fan.Way);
            light.Add(cue.Start, cue.Seconds - dark, $"Lightnesses='{Scaled(figure.Light.Values, bank.Light[cue.Energy - 1])}'", figure.Light.Way);
            light.Add(cue.End - dark, dark, $"Lightnesses='0'");
        }
        return bank.Split > 1 ? [mirrored, alike, fan, light, .. Split(show, bank)] : [mirrored, alike, fan, light];
    }

    static IEnumerable<ShowTrack> Split(Show show, Bank bank)
    {
        ShowTrack count = new("LightObjectSubBeamCount", $"{bank.Name}Row"), angle = new("LightObjectSubBeamAngle", $"{bank.Name}Row");
        foreach (var cue in show.Cues) count.Add(cue.Start, cue.Seconds, $"SubBeamCounts='{(cue.Energy == 5 ? bank.Split : 1)}'");
        angle.Add(0, show.Cues[^1].End, $"SubBeamAngles='6 15'", "BlendType='SineInOut' Speed='2'");
        return [count, angle];
    }

    static string Scaled(string values, float share) => string.Join(' ', values.Split(' ').Select(value =>
        string.Join(',', value.Split(',').Select(part => (float.Parse(part, CultureInfo.InvariantCulture) * share).ToString("0.###", CultureInfo.InvariantCulture)))));
}
