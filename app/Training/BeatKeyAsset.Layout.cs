using Engine;

namespace Vemlo;

/// <summary>
/// The layout of one program. Its times are those of the program's clock; the song begins <see cref="InitSongTime"/> seconds later.
/// </summary>
/// <remarks>Programs to the same song share the chart, so it holds the layout of the one that was played last.</remarks>
partial class BeatKeyAsset
{
    /// <summary>The keys of the song, with those that had to be put in front of it.</summary>
    public List<float> CalculatedKeySeconds { get; private set; } = [];

    public List<int> CalculatedDemoEndIndexes { get; private set; } = [];

    /// <summary>One for each exercise.</summary>
    public List<Demo> Demos { get; } = [];

    /// <summary>Every clip of the program in the order of time; none before a program was laid out.</summary>
    public ActualKeySecond[] ActualKeySeconds { get; private set; } = [];

    /// <summary>For each exercise, when its training begins.</summary>
    public List<float> TrainingStartSeconds { get; } = [];

    /// <summary>For each exercise, when its training ends.</summary>
    public List<float> TrainingFinishSeconds { get; } = [];

    public float InitSongTime { get; private set; }

    /// <summary>Lays out a program: for each exercise its demonstration, its repetitions and its end.</summary>
    /// <param name="trainingModels">The program's exercises, with their clips.</param>
    /// <exception cref="ArgumentOutOfRangeException">There are too few exercises, or no room for a demonstration.</exception>
    public void CalculateActualKeySeconds(IReadOnlyList<TrainingModel> trainingModels)
    {
        InitSongTime = 0;
        Demos.Clear();
        TrainingStartSeconds.Clear();
        TrainingFinishSeconds.Clear();
        CalculatedKeySeconds = [.. KeySeconds];
        CalculatedDemoEndIndexes = [.. DemoEndIndexes];

        if (DemoEndIndexes.Length > 0) MakeRoomForFirstDemo(trainingModels[0]);
        for (int i = 0; i < DemoEndIndexes.Length; i++) Demos.Add(LayOutDemo(trainingModels[i], i));
        var segments = new List<ActualKeySecond>();
        for (int i = 0; i < Demos.Count; i++)
        {
            segments.AddRange(Demos[i].ActualKeySeconds);
            LayOutTraining(trainingModels[i], i, segments);
        }
        ActualKeySeconds = [.. segments];
    }

    /// <summary>Ends the last exercise a little before the program ends.</summary>
    public void FixTrainingFinishTime(TrainingGameState gameState)
    {
        if (TrainingFinishSeconds.Count > 0 && TrainingFinishSeconds[^1] > gameState.GameFinishTime)
            TrainingFinishSeconds[^1] = gameState.GameFinishTime - .5f;
    }

    /// <summary>The time of a key. After the last one the beat goes on as it was.</summary>
    public float SafeGetKeySecond(int index)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        var keys = CalculatedKeySeconds;
        return index < keys.Count ? keys[index] : keys[^1] + (keys[^1] - keys[^2]) * (index - keys.Count + 1);
    }

    /// <summary>
    /// The first demonstration is the start clip and whole repetitions, and it begins with the first key. Where the song begins too
    /// late for that, keys are put in front of it.
    /// </summary>
    void MakeRoomForFirstDemo(TrainingModel model)
    {
        float interval = SafeGetKeySecond(1) - SafeGetKeySecond(0);
        int start = model.StartAnimationUseKeySecondCount;
        if (start > CalculatedDemoEndIndexes[0]) PutKeysInFront(start - CalculatedDemoEndIndexes[0], interval);
        int rest = CalculatedDemoEndIndexes[0] - model.CalculateDemoBeatCount(CalculatedDemoEndIndexes[0]);
        if (rest > 0) PutKeysInFront(model.LoopLengthMagnification - rest, interval);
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

    Demo LayOutDemo(TrainingModel model, int slot)
    {
        int end = CalculatedDemoEndIndexes[slot];
        int began = end - model.CalculateDemoBeatCount(slot == 0 ? end : MaxDemoBeatCount);
        var demo = new Demo(began, end);
        float previousEnd = 0;
        for (int index = began; index < end;)
        {
            var type = index == began ? ActualKeySecond.AnimationType.WithStart : ActualKeySecond.AnimationType.Loop;
            var segment = CreateActualKeySecond(index, previousEnd, slot, model, type);
            demo.ActualKeySeconds.Add(segment);
            previousEnd = segment.End;
            index += segment.UseKeySecondCount;
        }
        return demo;
    }

    void LayOutTraining(TrainingModel model, int slot, List<ActualKeySecond> segments)
    {
        var demo = Demos[slot];
        var next = slot + 1 < Demos.Count ? Demos[slot + 1] : null;
        int index = demo.EndedIndex;
        int loops = ((next?.BeganIndex ?? CalculatedKeySeconds.Count - 1) - index) / model.LoopLengthMagnification;
        float previousEnd = demo.ActualEndSecond;
        for (int i = 0; i < loops - 1; i++)
        {
            // Exercises for one side at a time change sides in the middle.
            bool isOtherSide = model.TrainingAnimation.IsSeparation && i >= loops / 2;
            var loop = CreateActualKeySecond(index, previousEnd, slot, model, ActualKeySecond.AnimationType.Loop, isOtherSide ? 1 : 0)
                with { SeparationChanged = isOtherSide && i == loops / 2 };
            segments.Add(loop);
            if (i == 0) TrainingStartSeconds.Add(loop.Start);
            if (i == loops - 2) TrainingFinishSeconds.Add(loop.End + (loop.End - loop.Start));
            previousEnd = loop.End;
            index += loop.UseKeySecondCount;
        }
        float limit = next?.ActualStartSecond ?? CalculatedKeySeconds[^1];
        var end = CreateActualKeySecond(index, previousEnd, slot, model, ActualKeySecond.AnimationType.WithEnd);
        segments.Add(end with { End = Math.Min(end.End, limit) });
    }

    /// <summary>Lays one clip onto the keys from <paramref name="index"/> on, not before the clip ahead of it has ended.</summary>
    ActualKeySecond CreateActualKeySecond(
        int index, float previousEnd, int slot, TrainingModel model, ActualKeySecond.AnimationType type, int loopClip = 0)
    {
        var (keys, clip) = type switch
        {
            ActualKeySecond.AnimationType.WithStart => (model.StartAnimationUseKeySecondCount, model.GetStartAnimationClip()),
            ActualKeySecond.AnimationType.WithEnd => (model.EndAnimationUseKeySecondCount, model.GetEndAnimationClip()),
            _ => (model.LoopLengthMagnification, model.GetLoopAnimationClip(loopClip)),
        };
        float perKey = model.LoopNormalizedTime;
        float duration = SafeGetKeySecond(index + keys) - SafeGetKeySecond(index);
        float speed = perKey * keys / duration;
        float start = SafeGetKeySecond(index) - model.StartOffsetSeconds / speed;
        if (type == ActualKeySecond.AnimationType.WithStart)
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
        if (type == ActualKeySecond.AnimationType.WithEnd) duration -= (perKey - clip.Length % perKey) / speed;
        return new(index, keys, start, start + duration, slot, speed, type, clip);
    }

    /// <summary>The demonstration of one exercise.</summary>
    /// <param name="BeganIndex">Its first key.</param>
    /// <param name="EndedIndex">The key after its last one.</param>
    public sealed record Demo(int BeganIndex, int EndedIndex)
    {
        public List<ActualKeySecond> ActualKeySeconds { get; } = [];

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
