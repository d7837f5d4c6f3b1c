namespace Content.Music;

/// <summary>The beats of a song and where exercises lie on them, under the field names of the game's chart asset. Everything follows
/// from the score: nothing is detected in the sound.</summary>
public sealed record BeatChart
{
    /// <summary>A key then lasts about a second in every song, and every exercise has the pace that it was written for.</summary>
    const int BeatsPerKey = 2;

    public long Id { get; init; }
    public float[] KeySeconds { get; init; } = [];
    public int[] DemoEndIndexes { get; init; } = [];
    public int[] ExerciseBeganAtIndexes { get; init; } = [];
    public int[] IdleMotionIndexes { get; init; } = [];
    public int StretchTrainingAnimationId { get; init; }
    public float[] StretchVoiceTimes { get; init; } = [];

    public static BeatChart Of(Song song)
    {
        var keys = new List<float>();
        int lastHit = (song.Bars - 1) * 4;
        for (int beat = 0; beat <= lastHit; beat += BeatsPerKey) keys.Add((float)Math.Round(song.TimeOf(beat), 4));
        return new()
        {
            Id = song.Id,
            KeySeconds = [.. keys],
            DemoEndIndexes = Starts(Begins.Training, Begins.Cardio),
            ExerciseBeganAtIndexes = Starts(Begins.Cardio),
            StretchTrainingAnimationId = song.Stretch,
            // the instructor speaks every ten seconds
            StretchVoiceTimes = song.Stretch == 0 ? [] : [.. Enumerable.Range(0, (int)((song.Seconds - 4) / 10)).Select(i => 2f + 10 * i)],
        };

        int[] Starts(params Begins[] kinds) =>
            [.. song.Form.Where(s => kinds.Contains(s.Exercise)).Select(s => s.ExerciseBar * 4 / BeatsPerKey)];
    }
}
