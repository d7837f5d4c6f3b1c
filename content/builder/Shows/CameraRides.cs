using Content.Music;

namespace Content.Shows;

/// <summary>
/// How the camera leaves its place. It turns about the instructor, so that he stays where he is in the picture while the stage moves behind him.
/// One ride runs into the next within a second.
/// </summary>
sealed class CameraRides : ShowPart
{
    /// <summary>Slow ways begin anew after eight bars.</summary>
    const int Round = 32, StepsInBeat = 8;
    const string Arrival = "arrival", Farewell = "farewell", Crane = "crane";

    /// <param name="Turn">Degrees around him.</param>
    /// <param name="Nearer">Metres, like <paramref name="Higher"/>.</param>
    readonly record struct Way(double Turn, double Nearer, double Higher);

    /// <param name="IsRound">Goes by beats and never ends; otherwise by shares of its section.</param>
    sealed record Ride(bool IsRound, Func<double, Way> At);

    static readonly Dictionary<string, Ride> Rides = new()
    {
        ["hold"] = new(IsRound: true, static beat => new(1.5 * Swing(beat), 0, 0)),
        ["drift"] = new(IsRound: true, static beat => new(5.5 * Swing(beat), .06, 0)),
        ["kick"] = new(IsRound: true, static beat => new(4 * Swing(beat), .09 * Math.Exp(-4 * (beat - Math.Floor(beat))), 0)),
        ["push"] = new(IsRound: false, static share => new(4 * share - 2, .22 * Soft(share), 0)),
        ["rise"] = new(IsRound: false, static share => new(8 * Soft(share) - 4, 0, .18 * (1 - Soft(share)))),
        [Arrival] = new(IsRound: false, static share => new(16 * (1 - Soft(share)), -1.1 * (1 - Soft(share)), .9 * (1 - Soft(share)))),
        [Farewell] = new(IsRound: false, static share => new(-9 * Soft(share), -.7 * Soft(share), .35 * Soft(share))),
        // Of the camera for the screens.
        [Crane] = new(IsRound: true, static beat => new(20 * Swing(beat), 0, 1.2 * Swing(beat + Round / 4))),
    };

    public override IEnumerable<string> OwnWords => Rides.Keys.Except([Arrival, Farewell, Crane]);

    public override string Usual(Section section) => section.Energy switch { 1 => "push", 2 => section.IsBuild ? "push" : "rise", 3 => "hold", _ => "drift" };

    public override IEnumerable<Track> Write(Show show)
    {
        var track = new AnimationTrack { Name = "CameraWay" };
        // Every song begins with a view over the stage and ends with one.
        double arrival = Math.Min(7 * show.Beat, show.Cues[0].Seconds / 2);
        track.Play(0, show.Cues[0].Start + arrival + 1, PathOf(Arrival), 0, 1 / (show.Cues[0].Start + arrival));
        foreach (var cue in show.Cues)
        {
            string word = cue == show.Cues[^1] ? Farewell : cue.Words[this];
            double start = cue == show.Cues[0] ? cue.Start + arrival : cue.Start, seconds = cue.End - start;
            if (Rides[word].IsRound) track.Play(start, seconds + 1, PathOf(word), (start - show.Song.LeadIn) / show.Beat % Round, 1 / show.Beat);
            else track.Play(start, seconds + 1, PathOf(word), 0, 1 / seconds);
        }
        var crane = new AnimationTrack { Name = "CraneWay" };
        if (!show.IsEvening) crane.Play(0, show.Cues[^1].End, PathOf(Crane), 0, 1 / show.Beat);
        return [track, crane];
    }

    static string PathOf(string word) => $"Shows/Camera/{word}";

    public override void Ship(AssetPack pack)
    {
        foreach (var (word, ride) in Rides)
        {
            int length = ride.IsRound ? Round : 1, rate = ride.IsRound ? StepsInBeat : 32;
            Way[] ways = [.. Enumerable.Range(0, length * rate + 1).Select(i => ride.At((double)i / rate))];
            pack.Add(PathOf(word), AssetType.Clip, new AnimationClip
            {
                Name = word, Length = length, Loop = ride.IsRound,
                Poses = [new("", rate)
                {
                    Positions = [.. ways.Select(way => new Vector3(0, (float)way.Higher, (float)way.Nearer))],
                    Rotations = [.. ways.Select(way => Turn.FromAngles(0, (float)way.Turn, 0))],
                }],
            }.ToBytes());
        }
    }

    static double Swing(double beat) => Math.Sin(beat / Round * Math.Tau);

    static double Soft(double share) => share * share * (3 - 2 * share);
}
