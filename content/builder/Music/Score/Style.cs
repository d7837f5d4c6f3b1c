namespace Content.Music;

/// <summary>Which instruments play what between which energies. Bars are patterns that repeat.</summary>
public sealed record StyleLine(string Part, int MinEnergy, int MaxEnergy, string Sound, string[] Bars)
{
    /// <summary>Reads "part energies sound pattern|pattern…" from the given word on.</summary>
    public static StyleLine Read(TextLine line, int first)
    {
        string[] energies = line.Word(first + 1).Split('-');
        string[] bars = string.Concat(line.Words[(first + 3)..]).Split('|');
        int from = (int)line.ParseValue(energies[0]), to = (int)line.ParseValue(energies[^1]);
        return new(line.Word(first), from, to, line.Sound(line.Word(first + 2)), bars);
    }

    public bool PlaysAt(int energy) => energy >= MinEnergy && energy <= MaxEnergy;
}

/// <summary>How a kind of music is played: its band, its patterns, and settings: switches and the instruments of tunes and fills.</summary>
public sealed class Style
{
    readonly Dictionary<string, string> settings = [];

    public List<StyleLine> Lines { get; } = [];

    /// <summary>How far each octave lies over that of a usual record, in dB: a club wants more bass than a marching band.</summary>
    public double[] Tone { get; } = new double[Spectrum.Octaves.Length];

    /// <param name="name">Of a text in the folder of styles.</param>
    public static Style Read(string name)
    {
        var style = new Style();
        foreach (var line in TextLine.Read($"content/songs/styles/{name}.txt"))
            if (line.Keyword == "tone") style.ReadTone(line);
            else if (line.Keyword != "set") style.Lines.Add(StyleLine.Read(line, 0));
            else style.settings[line.Word(1)] = string.Join(',', line.Words[2..].SelectMany(word => word.Split(',')).Select(line.Sound));
        return style;
    }

    /// <summary>"tone 63:3 8000:-1"</summary>
    void ReadTone(TextLine line)
    {
        foreach (string band in line.Words[1..])
        {
            string[] parts = band.Split(':');
            int octave = parts.Length == 2 ? Array.IndexOf(Spectrum.Octaves, line.ParseValue(parts[0])) : -1;
            Tone[octave >= 0 ? octave : throw line.Wrong($"\"{band}\" isn't an octave with its decibels")] = line.ParseValue(parts[1]);
        }
    }

    public bool Has(string setting) => settings.ContainsKey(setting);

    public string Get(string setting, string otherwise) => settings.GetValueOrDefault(setting, otherwise);
}
