using Content.Motions;
using Content.Music;
using Vemlo;

namespace Content.Charts;

/// <summary>
/// Lays exercises onto a song as the game does, and says where they don't fit. What one has room for depends on itself and on the next
/// one's demonstration, so all pairs are tried.
/// </summary>
sealed class Fitting
{
    /// <summary>Name, explanation and countdown need so many seconds; no player warms to an exercise in less than ten, or in two repetitions.</summary>
    const float ShortestDemo = 5, ShortestTraining = 10, FewestRepetitions = 3;

    /// <summary>So many seconds of a clip may be missing.</summary>
    const float Cut = .1f;

    /// <summary>How much slower or faster than authored a body may move before it floats or twitches.</summary>
    const float Slowest = .6f, Fastest = 1.4f;

    readonly MemoryDatabase facts;
    readonly ExerciseClips[] exercises;

    public Fitting(MemoryDatabase facts)
    {
        this.facts = facts;
        var motions = MotionTable.Read().ToDictionary(motion => motion.Name);
        exercises =
        [
            .. facts.TrainingAnimationTable.All.Where(row => row.TrainingType != TrainingType.Stretch)
                .Select(row => WithClips(row, motions[row.AnimationClipName!])),
        ];
    }

    public IEnumerable<string> FaultsOf(BeatChart song)
    {
        if (song.StretchTrainingAnimationId != 0)
            return facts.TrainingAnimationTable.TryFindById(song.StretchTrainingAnimationId, out var row) && row.TrainingType == TrainingType.Stretch
                ? [] : [$"there is no stretching exercise {song.StretchTrainingAnimationId}"];
        var chart = new BeatKeyAsset { KeySeconds = song.KeySeconds, DemoEndIndexes = song.DemoEndIndexes };
        return exercises.SelectMany(one => exercises.SelectMany(other =>
            FaultsOf(chart.CalculateActualKeySeconds([.. song.DemoEndIndexes.Select((_, slot) => slot % 2 == 0 ? one : other)]))
                .Select(fault => $"{fault} with \"{one.Row.AnimationClipName}\" and \"{other.Row.AnimationClipName}\""))).Take(5);
    }

    static IEnumerable<string> FaultsOf(ProgramLayout layout)
    {
        if (layout.TrainingStartSeconds.Length < layout.Demos.Length)
        {
            yield return "an exercise has no room for two repetitions";
            yield break;
        }
        for (int i = 0; i < layout.Demos.Length; i++)
        {
            float demo = layout.Demos[i].ActualEndSecond - layout.Demos[i].ActualStartSecond;
            float training = layout.TrainingFinishSeconds[i] - layout.TrainingStartSeconds[i];
            if (demo < ShortestDemo) yield return $"demonstration {i + 1} lasts only {demo:0.0} s";
            int repetitions = layout.ActualKeySeconds.Count(segment => segment.AnimationIndex == i && segment.Start >= layout.TrainingStartSeconds[i]) - 1;
            if (training < ShortestTraining) yield return $"exercise {i + 1} lasts only {training:0.0} s";
            if (repetitions < FewestRepetitions) yield return $"exercise {i + 1} has only {repetitions} repetitions";
        }
        foreach (var segment in layout.ActualKeySeconds.Where(IsCutOff).Take(1))
            yield return $"the next demonstration comes before he has finished at {segment.End:0.0} s";
        foreach (var segment in layout.ActualKeySeconds.Where(segment => segment.AnimationSpeed is < Slowest or > Fastest).Take(1))
            yield return $"he moves at {segment.AnimationSpeed:0.00} times his pace at {segment.Start:0.0} s";

        static bool IsCutOff(BeatKeyAsset.ActualKeySecond segment) =>
            (segment.End - segment.Start) * segment.AnimationSpeed < segment.AnimationClip.Length - Cut;
    }

    ExerciseClips WithClips(TrainingAnimation row, MotionRow motion)
    {
        return new(new(row, facts))
        {
            StartAnimationClips = Clips(motion.StartSeconds), LoopAnimationClips = Clips(motion.Seconds), EndAnimationClips = Clips(motion.EndSeconds),
        };

        AnimationClip[] Clips(float seconds) =>
            [.. Enumerable.Range(0, row.IsSeparation ? 2 : 1).Select(_ => new AnimationClip { Length = seconds })];
    }
}
