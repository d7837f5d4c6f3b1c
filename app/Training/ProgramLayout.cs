using System.Collections.Immutable;
using static Vemlo.BeatKeyAsset;
using static Vemlo.BeatKeyAsset.ActualKeySecond;

namespace Vemlo;

/// <summary>
/// When each movement of a program is made. It never changes. Its times are those of the program's clock; the song begins
/// <see cref="InitSongTime"/> seconds later.
/// </summary>
public sealed class ProgramLayout
{
    /// <summary>The countdown is the last part of a demonstration.</summary>
    public const int CountdownSeconds = 3;

    /// <summary>A cover closes over the end of each exercise, and the player should see that he has done it.</summary>
    const float SecondsCovered = 1;

    const float SecondsBeforeSongEnd = .5f;

    /// <exception cref="ArgumentOutOfRangeException">There are too few exercises, or no room for a demonstration.</exception>
    internal ProgramLayout(BeatKeyAsset chart, IReadOnlyList<ExerciseClips> exercises, float songSeconds)
    {
        (Chart, Exercises) = (chart, [.. exercises]);
        (CalculatedKeySeconds, CalculatedDemoEndIndexes) = ([.. chart.KeySeconds], [.. chart.DemoEndIndexes]);
        if (CalculatedDemoEndIndexes.Length > 0) MakeRoomForFirstDemo(exercises[0]);
        Demos = [.. CalculatedDemoEndIndexes.Select((end, slot) => LayOutDemo(slot, end))];

        var trainings = Demos.Select((_, slot) => LayOutTraining(slot)).ToArray();
        ActualKeySeconds = [.. trainings.SelectMany((training, slot) => Demos[slot].ActualKeySeconds.Concat(training))];
        // An exercise with room for a single repetition has neither.
        var repeated = trainings.Where(training => training.Count > 1).ToArray();
        TrainingStartSeconds = [.. repeated.Select(training => training[0].Start)];
        TrainingFinishSeconds = [.. repeated.Select(training => FinishOf(training, training == repeated[^1] ? songSeconds : float.PositiveInfinity))];
    }

    /// <summary>The song's beat.</summary>
    public BeatKeyAsset Chart { get; }

    public ImmutableArray<ExerciseClips> Exercises { get; }

    /// <summary>The keys of the song, with those that had to be put in front of it.</summary>
    public ImmutableArray<float> CalculatedKeySeconds { get; private set; }

    public ImmutableArray<int> CalculatedDemoEndIndexes { get; private set; }

    /// <summary>One for each exercise; stretching has none.</summary>
    public ImmutableArray<Demo> Demos { get; }

    /// <summary>Every clip of the program in the order of time.</summary>
    public ImmutableArray<ActualKeySecond> ActualKeySeconds { get; }

    /// <summary>For each exercise, when its training begins.</summary>
    public ImmutableArray<float> TrainingStartSeconds { get; }

    /// <summary>For each exercise, when its training ends.</summary>
    public ImmutableArray<float> TrainingFinishSeconds { get; }

    public float InitSongTime { get; private set; }

    /// <summary>The whole program is one long stretch.</summary>
    public bool IsStretch => Exercises is [{ StretchAnimationClip: not null }, ..];

    /// <summary>How long the one exercise of a stretching program takes; 0 for others.</summary>
    public float StretchDuration => IsStretch ? Exercises[0].StretchAnimationClip!.Length : 0;

    /// <summary>The exercise that is shown or done at a time, or that he rests from; before the first one, the first.</summary>
    public int ExerciseAt(float time)
    {
        int slot = Demos.Length - 1;
        while (slot > 0 && Demos[slot].ActualStartSecond > time) slot--;
        return Math.Max(slot, 0);
    }

    /// <summary>The time of a key. After the last one the beat goes on as it was.</summary>
    float SafeGetKeySecond(int index)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        var keys = CalculatedKeySeconds;
        return index < keys.Length ? keys[index] : keys[^1] + (keys[^1] - keys[^2]) * (index - keys.Length + 1);
    }

    /// <summary>
    /// The first demonstration is the start clip and whole repetitions, and it begins with the first key. Where the song begins too
    /// late for that, keys are put in front of it.
    /// </summary>
    void MakeRoomForFirstDemo(ExerciseClips exercise)
    {
        float interval = SafeGetKeySecond(1) - SafeGetKeySecond(0);
        int start = exercise.StartAnimationUseKeySecondCount;
        if (start > CalculatedDemoEndIndexes[0]) PutKeysInFront(start - CalculatedDemoEndIndexes[0], interval);
        int rest = CalculatedDemoEndIndexes[0] - exercise.CalculateDemoBeatCount(CalculatedDemoEndIndexes[0]);
        if (rest > 0) PutKeysInFront(exercise.LoopLengthMagnification - rest, interval);
    }

    void PutKeysInFront(int count, float interval)
    {
        float first = CalculatedKeySeconds[0];
        float delay = Math.Max(interval * count - first, 0);
        InitSongTime += delay;
        CalculatedKeySeconds =
        [
            .. Enumerable.Range(1, count).Reverse().Select(i => first - interval * i + delay),
            .. CalculatedKeySeconds.Select(key => key + delay),
        ];
        CalculatedDemoEndIndexes = [.. CalculatedDemoEndIndexes.Select(index => index + count)];
    }

    Demo LayOutDemo(int slot, int end)
    {
        var exercise = Exercises[slot];
        int began = end - exercise.CalculateDemoBeatCount(slot == 0 ? end : Chart.MaxDemoBeatCount);
        var clips = new List<ActualKeySecond>();
        for (int index = began; index < end; index += clips[^1].UseKeySecondCount)
            clips.Add(CreateActualKeySecond(index, clips.Count > 0 ? clips[^1].End : 0, slot, index == began ? AnimationType.WithStart : AnimationType.Loop));
        return new(began, end, clips);
    }

    /// <summary>The repetitions, and the end that takes the place of the last one.</summary>
    List<ActualKeySecond> LayOutTraining(int slot)
    {
        var exercise = Exercises[slot];
        var next = slot + 1 < Demos.Length ? Demos[slot + 1] : null;
        int index = Demos[slot].EndedIndex;
        int loops = ((next?.BeganIndex ?? CalculatedKeySeconds.Length - 1) - index) / exercise.LoopLengthMagnification;
        float previousEnd = Demos[slot].ActualEndSecond;
        var clips = new List<ActualKeySecond>();
        for (int i = 0; i < loops - 1; i++)
        {
            // Exercises for one side at a time change sides in the middle.
            bool isOtherSide = exercise.Row.IsSeparation && i >= loops / 2;
            var loop = CreateActualKeySecond(index, previousEnd, slot, AnimationType.Loop, isOtherSide ? 1 : 0)
                with { SeparationChanged = isOtherSide && i == loops / 2 };
            clips.Add(loop);
            previousEnd = loop.End;
            index += loop.UseKeySecondCount;
        }
        var end = CreateActualKeySecond(index, previousEnd, slot, AnimationType.WithEnd);
        clips.Add(end with { End = Math.Min(end.End, next?.ActualStartSecond ?? CalculatedKeySeconds[^1]) });
        return clips;
    }

    static float FinishOf(List<ActualKeySecond> training, float songSeconds)
    {
        var lastLoop = training[^2];
        float finish = lastLoop.End + (lastLoop.End - lastLoop.Start);
        if (finish > songSeconds) finish = songSeconds - SecondsBeforeSongEnd;
        return Math.Min(finish, training[^1].End - SecondsCovered);
    }

    /// <summary>Lays one clip onto the keys from <paramref name="index"/> on, not before the clip ahead of it has ended.</summary>
    ActualKeySecond CreateActualKeySecond(int index, float previousEnd, int slot, AnimationType type, int loopClip = 0)
    {
        var exercise = Exercises[slot];
        var (keys, clip) = type switch
        {
            AnimationType.WithStart => (exercise.StartAnimationUseKeySecondCount, exercise.StartAnimationClips[0]),
            // An exercise ends on the side that it changed to.
            AnimationType.WithEnd => (exercise.EndAnimationUseKeySecondCount, exercise.EndAnimationClips[^1]),
            _ => (exercise.LoopLengthMagnification, exercise.LoopAnimationClips[loopClip]),
        };
        float perKey = exercise.LoopNormalizedTime;
        float duration = SafeGetKeySecond(index + keys) - SafeGetKeySecond(index);
        float speed = perKey * keys / duration;
        float start = SafeGetKeySecond(index) - exercise.Row.StartOffsetSeconds / speed;
        if (type == AnimationType.WithStart)
        {
            // The clip ends with its last key; what it lacks to whole keys is waited for before it.
            float wait = (perKey * keys - clip.Length) / speed;
            start += wait;
            duration -= wait;
        }
        if (start < previousEnd)
        {
            duration -= previousEnd - start;
            start = previousEnd;
            speed = clip.Length / duration;
        }
        if (type == AnimationType.WithEnd) duration -= (perKey - clip.Length % perKey) / speed;
        return new(index, keys, start, start + duration, slot, speed, type, clip);
    }
}
