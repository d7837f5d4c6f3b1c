namespace Content.Motions;

/// <summary>One authored motion: a loop, or keys played once. Inside the builder all times are seconds.</summary>
sealed record Motion(string Name)
{
    /// <summary>The beat keys of songs are this far apart, more or less: an exercise is written and compiled for it, so that jumps fall as they
    /// should.</summary>
    public const float ExerciseBeat = 1;
    public const float GestureBeat = .5f;

    public List<Key> Keys { get; init; } = [];
    public bool Loops { get; init; }
    /// <summary>The length of a loop.</summary>
    public float Period { get; init; }
    /// <summary>The seconds of a beat in its text.</summary>
    public float Beat { get; init; } = ExerciseBeat;
    /// <summary>Wind-up and overshoot of trunk, head and free arms: 0 for exercises.</summary>
    public float Liveliness { get; init; }
    public string Prop { get; init; } = "";
    /// <summary>Too big a movement for a small room.</summary>
    public bool Wide { get; init; }
    /// <summary>So many seconds at the end are for waiting, again and again: there he only breathes.</summary>
    public float Rest { get; init; }
    /// <summary>How many seconds before it begins a jump has ended, and how high that was.</summary>
    public (float Ago, float Height)? Landed { get; init; }
    /// <summary>The loop that goes on where this one ends.</summary>
    public Motion? Then { get; init; }

    public float Start => Keys[0].Time;
    /// <summary>With the time that he waits.</summary>
    public float Length => Loops ? Period : Keys[^1].Time - Keys[0].Time;

    public Motion Mirrored(string name) => this with { Name = name, Keys = [.. Keys.Select(Mirror.Of)] };

    /// <summary>File and line that decide about a moment.</summary>
    public string SourceOf(float time) => (Keys.LastOrDefault(k => k.Time <= time + .001f) ?? Keys[0]).Source;
}
