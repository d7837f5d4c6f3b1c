namespace Vemlo;

/// <summary>The beat of a song: the times of its keys, and the keys at which the demonstrations of a program's exercises end.</summary>
public sealed class BeatKeyAsset : DataAsset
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

    /// <summary>Lays out a program: for each exercise its demonstration, its repetitions and its end.</summary>
    /// <param name="songSeconds">The program is over with the song.</param>
    /// <exception cref="ArgumentOutOfRangeException">There are too few exercises, or no room for a demonstration.</exception>
    public ProgramLayout CalculateActualKeySeconds(IReadOnlyList<ExerciseClips> exercises, float songSeconds = float.PositiveInfinity) =>
        new(this, exercises, songSeconds);

    /// <summary>The demonstration of one exercise.</summary>
    /// <param name="BeganIndex">Its first key.</param>
    /// <param name="EndedIndex">The key after its last one.</param>
    public sealed record Demo(int BeganIndex, int EndedIndex, IReadOnlyList<ActualKeySecond> ActualKeySeconds)
    {
        public float ActualStartSecond => ActualKeySeconds[0].Start;

        public float ActualEndSecond => ActualKeySeconds[^1].End;
    }

    /// <summary>One clip that is played once.</summary>
    /// <param name="RawBeganIndex">The key at which it begins.</param>
    /// <param name="UseKeySecondCount">The keys that it spans.</param>
    /// <param name="AnimationIndex">The exercise within the program.</param>
    /// <param name="AnimationSpeed">Seconds of the clip in a second of the program.</param>
    public sealed record ActualKeySecond(
        int RawBeganIndex,
        int UseKeySecondCount,
        float Start,
        float End,
        int AnimationIndex,
        float AnimationSpeed,
        ActualKeySecond.AnimationType PlayingAnimationType,
        AnimationClip AnimationClip)
    {
        /// <summary>Here the exercise goes on with the other side.</summary>
        public bool SeparationChanged { get; init; }

        public enum AnimationType
        {
            None = 0,
            Idle = 1,
            WithStart = 2,
            Loop = 3,
            WithEnd = 4,
        }
    }
}
