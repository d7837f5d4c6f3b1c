namespace Vemlo;

/// <summary>Decides when the instructor says what, and lays it onto a program's timeline.</summary>
sealed class TrainingVoiceTimeline(TimelineAsset timeline, Director director, SignalReceiver receiver, TrainingVoiceHandler voices)
{
    const int CallFiveSecond = 1, CallLast = 2, CallOtherFiveSecond = 3;

    const float SecondsBetweenDescriptions = 1, SecondsAfterDemo = 1.5f;

    /// <summary>Called between the counts.</summary>
    static readonly int[] Encouragements = [4, 5, 6, 7, 8, 9];

    /// <summary>A word may lose the last of its echo.</summary>
    const float CallTail = .06f;

    /// <summary>Words for steps that begin before the beat are called before it.</summary>
    const float CallBeforeStep = .25f;

    /// <summary>After the game stood still, what should have been said long ago stays unsaid.</summary>
    const double LatestStart = .25;

    /// <summary>When the last call of the exercise before is over.</summary>
    double calledUntil;

    readonly SignalTrack track = timeline.Add<SignalTrack>("VoiceSignalTrack");

    public void Build(ProgramLayout layout)
    {
        director.Bind(track, receiver);
        if (layout.IsStretch)
        {
            float[] times = layout.Chart.StretchVoiceTimes;
            for (int i = 0; i < times.Length; i++)
            {
                int line = i;
                Say(times[i], () => voices.PlayStretchVoice(line));
            }
            return;
        }
        for (int i = 0; i < layout.Demos.Length; i++)
        {
            AddDemo(layout.Demos[i], layout.Exercises[i].Row.Id);
            AddTraining(layout, i, layout.Exercises[i].Row);
        }
    }

    void Say(double time, Action line)
    {
        var signal = new Signal($"voice at {time:0.00}");
        track.AddSignal(time, signal);
        receiver.Add(signal, () =>
        {
            if (director.Time - time < LatestStart) line();
        });
    }

    void Count(double time, TrainingCountType type, int count) => Say(time, () => voices.PlayTrainingCountVoice(type, count));

    void Call(double time, int number) => Say(time, () => voices.PlayCallVoice(number));

    void AddDemo(BeatKeyAsset.Demo demo, long exercise)
    {
        Say(Math.Max(demo.ActualStartSecond + 1, calledUntil), () => voices.PlayTrainingName(exercise));
        for (int count = 3; count >= 1; count--) Count(demo.ActualEndSecond - count, TrainingCountType.Normal, count);
        Say(demo.ActualEndSecond - .2, voices.PlayRandomTrainingStartVoice);
    }

    void AddTraining(ProgramLayout layout, int slot, TrainingAnimation exercise)
    {
        float begin = layout.Demos[slot].ActualEndSecond, finish = layout.TrainingFinishSeconds[slot];
        float described = AddDescriptions(begin + SecondsAfterDemo, finish, exercise);
        var keys = layout.CalculatedKeySeconds;
        var first = layout.ActualKeySeconds.First(segment => segment.Start >= begin);
        AddCounts([.. keys.SkipWhile(key => key < first.Start)], described, finish, EndOf(layout, slot, exercise, first.Start), exercise);
    }

    /// <returns>When counting may begin.</returns>
    float AddDescriptions(float time, float finish, TrainingAnimation exercise)
    {
        for (int i = 0; i < exercise.DescriptionVoiceCount; i++)
        {
            int line = i;
            float length = voices.GetTrainingDescriptionLength(exercise.Id, i);
            if (i > 0 && time + length > finish - 7) break;
            Say(time, () => voices.PlayTrainingDescription(exercise.Id, line));
            time += length + SecondsBetweenDescriptions;
        }
        return time;
    }

    /// <summary>When the last word is called.</summary>
    static float EndOf(ProgramLayout layout, int slot, TrainingAnimation exercise, float begin)
    {
        if (exercise.TrainingRecordType == TrainingRecordType.Time) return layout.TrainingFinishSeconds[slot] - 2;
        float end = layout.ActualKeySeconds.First(segment =>
            segment.PlayingAnimationType == BeatKeyAsset.ActualKeySecond.AnimationType.WithEnd && segment.Start > begin).Start;
        if (exercise.LoopLengthMagnification != 4) return end;
        var loop = layout.ActualKeySeconds.First(segment =>
            segment.PlayingAnimationType == BeatKeyAsset.ActualKeySecond.AnimationType.Loop && segment.AnimationIndex == slot);
        return end + (loop.End - loop.Start) / 2;
    }

    /// <summary>The next count cuts what is being said, so those that are over by then are called; all of them where the beat is too quick.</summary>
    int[] CheersFor(float seconds)
    {
        int[] fitting = [.. Encouragements.Where(number => voices.GetCallLength(number) <= seconds + CallTail)];
        return fitting.Length > 0 ? fitting : Encouragements;
    }

    /// <summary>He counts with the keys, and cheers now and then. Odd counts fall on odd keys, so that a round of odd length waits for one.</summary>
    /// <param name="keys">From the exercise's first one on.</param>
    void AddCounts(float[] keys, float from, float finish, float end, TrainingAnimation exercise)
    {
        var type = Chance.Between(0f, 1f) > .7f ? TrainingCountType.Normal : exercise.TrainingCountType;
        int steps = voices.GetCountVoiceCount(type), count = 0, sinceCall = 0;
        var cheers = new Queue<int>();
        bool isClosing = false;
        for (int i = 0; i < keys.Length; i++)
        {
            float key = keys[i];
            if (key < from) continue;
            if (key > end)
            {
                float last = Math.Max(from, end);
                Call(last, CallLast);
                calledUntil = last + voices.GetCallLength(CallLast);
                return;
            }
            if (isClosing) continue;
            if (key > finish - 5)
            {
                isClosing = true;
                if (from <= finish - 5) Call(finish - 5, Chance.Between(0f, 1f) > .5f ? CallOtherFiveSecond : CallFiveSecond);
                continue;
            }
            if (key >= finish - 6.5f || count % 2 != (i + 1) % 2) continue;
            count = count < steps ? count + 1 : 1;
            if (sinceCall >= 2 && Chance.Between(0f, 1f) > .65f)
            {
                float until = keys[Math.Min(i + 1, keys.Length - 1)] - (type == TrainingCountType.Normal ? 0 : CallBeforeStep);
                if (cheers.Count == 0) cheers = new(CheersFor(until - key).OrderBy(_ => Chance.Next()));
                Call(key, cheers.Dequeue());
                sinceCall = 0;
                continue;
            }
            sinceCall++;
            if (type == TrainingCountType.Normal) Count(key, type, count);
            else Count(key - CallBeforeStep, type, exercise.TrainingCountReversed ? steps - count + 1 : count);
        }
    }
}
