using Content.Music;

namespace Content.Shows;

/// <summary>What is to be seen during one section of a song.</summary>
/// <param name="Start">Seconds of the song.</param>
sealed record ShowCue(Section Section, double Start, double Seconds, IReadOnlyDictionary<ShowPart, string> Words)
{
    public int Energy => Section.Energy;

    public double End => Start + Seconds;

    /// <summary>What a part of the stage does in this section.</summary>
    public string WordOf<T>() where T : ShowPart => Words.Single(pair => pair.Key is T).Value;
}

/// <summary>A song with its cue sheet laid over it.</summary>
/// <param name="Colours">Light, second light, night, and perhaps a second light for the last choruses.</param>
sealed record Show(Song Song, Color[] Colours, ShowCue[] Cues)
{
    /// <summary>Seconds.</summary>
    public double Beat => Song.BeatSeconds;

    /// <summary>After the work: a low sun and slow things instead of a concert.</summary>
    public bool IsEvening => Song.Stretch != 0;

    /// <summary>Their choruses would look the same.</summary>
    public bool IsLike(Show other) => !IsEvening && Colours[2] == other.Colours[2] && FigureOfChorus == other.FigureOfChorus;

    string? FigureOfChorus => Cues.FirstOrDefault(cue => cue.Section.IsChorus)?.WordOf<Lamps>();
}
