using Engine;

namespace Vemlo;

/// <summary>
/// The beat of a song: the times of its keys, and the keys at which the demonstrations of a program's exercises end. Before a program
/// plays, its exercises are laid onto the keys.
/// </summary>
public sealed partial class BeatKeyAsset : DataAsset
{
    /// <summary>The song.</summary>
    [Authored] public long Id;
    /// <summary>In seconds, ascending; at least two.</summary>
    [Authored] public float[] KeySeconds = [];
    /// <summary>One key for each exercise of a program: there its demonstration ends and the training begins.</summary>
    [Authored] public int[] DemoEndIndexes = [];
    /// <summary>Those of <see cref="DemoEndIndexes"/> that ask for an exercise that gets the heart going.</summary>
    [Authored] public int[] ExerciseBeganAtIndexes = [];
    /// <summary>Keys at which the instructor stands idle.</summary>
    [Authored] public int[] IdleMotionIndexes = [];
    /// <summary>The one exercise of a stretching song.</summary>
    [Authored] public int StretchTrainingAnimationId;
    /// <summary>When the lines of a stretching program are spoken, in seconds.</summary>
    [Authored] public float[] StretchVoiceTimes = [];

    public static string ResourcesPath(long id) => $"BeatKeyAsset/{id}";

    /// <summary>How many keys a demonstration takes at most, except for the first one, which has the song's beginning to itself.</summary>
    public int MaxDemoBeatCount => (int)MathF.Ceiling((float)KeySeconds.Length / DemoEndIndexes.Length / 3);
}
