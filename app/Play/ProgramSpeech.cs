using static Vemlo.BeatKeyAsset.ActualKeySecond;

namespace Vemlo;

/// <summary>Something that the instructor says in a program.</summary>
/// <param name="Time">When he begins, in seconds of the program.</param>
/// <param name="Length">Seconds.</param>
public readonly record struct SpokenLine(double Time, string AudioPath, float Length)
{
    public double End => Time + Length;
}

/// <summary>What the instructor says in a program, and when. Chance decides some of it, once; then it never changes.</summary>
public sealed class ProgramSpeech
{
    /// <summary>Numbers of his calls.</summary>
    const int FiveSecondsLeft = 1, Done = 2, OtherFiveSecondsLeft = 3;

    /// <summary>Called between the counts.</summary>
    static readonly int[] Encouragements = [4, 5, 6, 7, 8, 9];

    const float NameAfterStart = 1, StartCallBeforeEnd = .2f;
    const float FirstDescription = 1.5f, BetweenDescriptions = 1, RoomForCounting = 7;

    /// <summary>Seconds before an exercise ends: the last count, and the call that it is nearly done.</summary>
    const float LastCount = 6.5f, NearlyDone = 5;

    /// <summary>Exercises that are measured by time are over a little before their end.</summary>
    const float DoneBeforeTime = 2;

    /// <summary>Words for steps that begin before the beat are called before it.</summary>
    const float StepBeforeBeat = .25f;

    /// <summary>A word may lose the last of its echo.</summary>
    const float Echo = .06f;

    const float PlainCounts = .3f, EncouragementAfterCounts = .35f;
    const int CountsBetweenEncouragements = 2;

    readonly List<SpokenLine> lines = [];
    readonly ProgramLayout layout;
    readonly TrainingLines words;
    readonly Func<string, float> lengthOf;

    /// <param name="lengthOf">Seconds of a line.</param>
    public ProgramSpeech(ProgramLayout layout, TrainingLines words, Func<string, float> lengthOf)
    {
        (this.layout, this.words, this.lengthOf) = (layout, words, lengthOf);
        if (layout.IsStretch)
            foreach (var (time, line) in layout.Chart.StretchVoiceTimes.Zip(words.Stretches)) Say(time, line);
        for (int slot = 0; slot < layout.Demos.Length; slot++)
        {
            AddDemonstration(slot);
            AddCounting(slot, AddExplanation(slot));
        }
    }

    /// <summary>In the order of time.</summary>
    public IReadOnlyList<SpokenLine> Lines => lines;

    double Silence => lines.Count > 0 ? lines[^1].End : 0;

    void Say(double time, string? line)
    {
        if (line != null) lines.Add(new(time, line, lengthOf(line)));
    }

    /// <summary>The name of the exercise, sooner if it is long, and a countdown into it.</summary>
    void AddDemonstration(int slot)
    {
        var demo = layout.Demos[slot];
        if (words.Name(layout.Exercises[slot].Row.Id) is { } name)
        {
            double latest = demo.ActualEndSecond - ProgramLayout.CountdownSeconds - lengthOf(name);
            Say(Math.Max(Math.Min(demo.ActualStartSecond + NameAfterStart, latest), Math.Max(demo.ActualStartSecond, Silence)), name);
        }
        for (int count = ProgramLayout.CountdownSeconds; count >= 1; count--) Say(demo.ActualEndSecond - count, words.Count(TrainingCountType.Normal, count));
        Say(demo.ActualEndSecond - StartCallBeforeEnd, words.Starts.Shuffle().FirstOrDefault());
    }

    /// <summary>How it is done, as long as time is left to count.</summary>
    /// <returns>When counting may begin.</returns>
    double AddExplanation(int slot)
    {
        var exercise = layout.Exercises[slot].Row;
        double time = layout.Demos[slot].ActualEndSecond + FirstDescription;
        for (int i = 0; i < exercise.DescriptionVoiceCount; i++)
        {
            string? line = words.Description(exercise.Id, i);
            if (line == null || i > 0 && time + lengthOf(line) > layout.TrainingFinishSeconds[slot] - RoomForCounting) break;
            Say(time, line);
            time = Silence + BetweenDescriptions;
        }
        return time;
    }

    /// <summary>He counts with the keys, cheers now and then, and says when it is nearly done and when it is done.</summary>
    void AddCounting(int slot, double from)
    {
        float first = layout.TrainingStartSeconds[slot], finish = layout.TrainingFinishSeconds[slot], end = EndOf(slot);
        float nearlyDone = finish - NearlyDone;
        float[] keys = [.. layout.CalculatedKeySeconds.SkipWhile(key => key < first)];
        AddCounts(keys, from, Math.Min(finish - LastCount, end), layout.Exercises[slot].Row);
        if (from <= nearlyDone && keys.Any(key => key > nearlyDone && key <= end))
            Say(nearlyDone, words.Call(Chance.Between(0f, 1f) > .5f ? OtherFiveSecondsLeft : FiveSecondsLeft));
        if (keys.Any(key => key > end && key >= from)) Say(Math.Max(from, end), words.Call(Done));
    }

    /// <summary>When an exercise is done.</summary>
    float EndOf(int slot)
    {
        var exercise = layout.Exercises[slot].Row;
        if (exercise.TrainingRecordType == TrainingRecordType.Time) return layout.TrainingFinishSeconds[slot] - DoneBeforeTime;
        var segments = layout.ActualKeySeconds.Where(segment => segment.AnimationIndex == slot);
        float end = segments.First(segment => segment.PlayingAnimationType == AnimationType.WithEnd).Start;
        if (exercise.LoopLengthMagnification != 4) return end;
        var loop = segments.First(segment => segment.PlayingAnimationType == AnimationType.Loop);
        return end + (loop.End - loop.Start) / 2;
    }

    /// <summary>Odd counts fall on odd keys, so that a round of odd length waits for one.</summary>
    /// <param name="keys">From the exercise's first one on.</param>
    void AddCounts(float[] keys, double from, double until, TrainingAnimation exercise)
    {
        var type = Chance.Between(0f, 1f) < PlainCounts ? TrainingCountType.Normal : exercise.TrainingCountType;
        float early = type == TrainingCountType.Normal ? 0 : StepBeforeBeat;
        int steps = words.CountsOf(type), count = 0, sinceCheer = 0;
        var cheers = new Queue<int>();
        for (int i = 0; i < keys.Length && keys[i] < until; i++)
        {
            if (keys[i] < from || count % 2 != (i + 1) % 2) continue;
            count = count < steps ? count + 1 : 1;
            if (sinceCheer >= CountsBetweenEncouragements && Chance.Between(0f, 1f) < EncouragementAfterCounts)
            {
                if (cheers.Count == 0) cheers = new(CheersFor(keys[Math.Min(i + 1, keys.Length - 1)] - early - keys[i]).Shuffle());
                Say(keys[i], words.Call(cheers.Dequeue()));
                sinceCheer = 0;
                continue;
            }
            sinceCheer++;
            bool isReversed = type != TrainingCountType.Normal && exercise.TrainingCountReversed;
            Say(keys[i] - early, words.Count(type, isReversed ? steps - count + 1 : count));
        }
    }

    /// <summary>The next count cuts what is being said, so those that are over by then are called; all of them where the beat is too quick.</summary>
    int[] CheersFor(float seconds)
    {
        int[] fitting = [.. Encouragements.Where(number => words.Call(number) is { } line && lengthOf(line) <= seconds + Echo)];
        return fitting.Length > 0 ? fitting : Encouragements;
    }
}
