using Vemlo.Tables;

namespace Vemlo;

/// <summary>The lines that an instructor has for one program, by the names of their voice files.</summary>
public sealed class TrainingLines
{
    /// <summary>Groups of the lines for counting.</summary>
    const int Counts = 1, StartCalls = 5;

    /// <summary>Exercises that are explained in the words of another one.</summary>
    static readonly Dictionary<long, long> SameTrainingAnimationMap = new() { [229] = 111 };

    /// <summary>For each exercise its name and then its descriptions.</summary>
    readonly Dictionary<long, string[]> lectures = [];
    readonly Dictionary<TrainingCountType, string[]> counts = [];
    readonly Dictionary<int, string> calls;
    readonly long speaker;

    /// <exception cref="KeyNotFoundException">He has no words for one of the exercises, or for the steps that are called out.</exception>
    public TrainingLines(bool isStretch, IReadOnlyList<TrainingModel> trainingModels, Character character)
    {
        speaker = character.Id;
        if (isStretch) Stretches = Find(VoiceCategory.Stretch, (int)trainingModels[0].TrainingAnimation.Id);
        else
            foreach (var model in trainingModels) lectures.TryAdd(model.TrainingAnimation.Id, FindLecture(model.TrainingAnimation));
        counts[TrainingCountType.Normal] = Find(VoiceCategory.TrainingCount, Counts, from: 1);
        foreach (var type in new[] { TrainingCountType.Stretch, TrainingCountType.Up, TrainingCountType.Out })
            counts[type] = [FindLine(VoiceCategory.CommonTimingCount, (int)type, 1), FindLine(VoiceCategory.CommonTimingCount, (int)type, 2)];
        Starts = Find(VoiceCategory.TrainingCount, StartCalls);
        calls = Voices.FindByCharacterIdAndCategoryId((speaker, (int)VoiceCategory.Call)).ToDictionary(row => row.CategoryValue1, row => row.AudioPath!);
    }

    static VoiceTable Voices => MasterManager.Instance.Database.VoiceTable;

    /// <summary>What he calls when a training begins.</summary>
    public string[] Starts { get; }

    /// <summary>What he says while he stretches, in this order.</summary>
    public string[] Stretches { get; } = [];

    public IEnumerable<string> All => [.. lectures.Values.Concat(counts.Values).SelectMany(paths => paths), .. Starts, .. calls.Values, .. Stretches];

    /// <returns>Null when he has no such line, here and below.</returns>
    public string? Name(long exercise) => lectures.GetValueOrDefault(exercise)?[0];

    /// <param name="index">0 is the first description.</param>
    public string? Description(long exercise, int index) => lectures.GetValueOrDefault(exercise)?.ElementAtOrDefault(index + 1);

    /// <param name="count">From 1 on.</param>
    public string? Count(TrainingCountType type, int count) => counts.GetValueOrDefault(type)?.ElementAtOrDefault(count - 1);

    public int CountsOf(TrainingCountType type) => counts[type].Length;

    public string? Call(int number) => calls.GetValueOrDefault(number);

    string[] FindLecture(TrainingAnimation exercise)
    {
        int id = (int)SameTrainingAnimationMap.GetValueOrDefault(exercise.Id, exercise.Id);
        return [.. Enumerable.Range(1, 1 + exercise.DescriptionVoiceCount).Select(line => FindLine(VoiceCategory.TrainingLecture, id, line))];
    }

    string FindLine(VoiceCategory category, int group, int line) =>
        Voices.FindByCharacterIdAndCategoryIdAndCategoryValue1AndCategoryValue2((speaker, (int)category, group, line)).AudioPath!;

    /// <summary>A whole group in the order of its numbers.</summary>
    string[] Find(VoiceCategory category, int group, int from = 0) =>
    [
        .. Voices.FindByCharacterIdAndCategoryIdAndCategoryValue1((speaker, (int)category, group))
            .Where(row => row.CategoryValue2 >= from).OrderBy(row => row.CategoryValue2).Select(row => row.AudioPath!),
    ];
}
