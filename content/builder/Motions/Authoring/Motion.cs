namespace Content.Motions;

/// <summary>One authored motion: a loop over a number of beats, or keys played once.</summary>
sealed record Motion(string Name)
{
    /// <summary>Exercises are compiled for the middle of the tempos at which songs play them, so that jumps fall as they should.</summary>
    public const float ExerciseTempo = 100 / 60f;
    /// <summary>Gestures play as they are.</summary>
    public const float GestureTempo = 2;

    public List<Key> Keys { get; init; } = [];
    public bool Loops { get; init; }
    /// <summary>The length of a loop.</summary>
    public float Beats { get; init; }
    public float BeatsPerSecond { get; init; } = ExerciseTempo;
    /// <summary>Wind-up and overshoot of trunk, head and free arms: 0 for exercises.</summary>
    public float Liveliness { get; init; }
    public string Prop { get; init; } = "";
    /// <summary>Too big a movement for a small room.</summary>
    public bool Wide { get; init; }
    /// <summary>The loop that goes on where this one ends.</summary>
    public Motion? Then { get; init; }

    public float Start => Keys[0].Time;
    public float Length => Loops ? Beats : Keys[^1].Time - Keys[0].Time;
    public float Seconds => Length / BeatsPerSecond;

    public Motion Mirrored(string name) => this with { Name = name, Keys = [.. Keys.Select(Mirror.Of)] };

    /// <summary>File and line that decide about a moment.</summary>
    public string SourceOf(float time) => (Keys.LastOrDefault(k => k.Time <= time + .001f) ?? Keys[0]).Source;
}
