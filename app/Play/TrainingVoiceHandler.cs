using Vemlo.Tables;

namespace Vemlo;

/// <summary>Everything that an instructor may say during one program. He says one thing at a time: a new line cuts the one before.</summary>
public sealed class TrainingVoiceHandler : IDisposable
{
    /// <summary>Groups of the lines for counting.</summary>
    const int Counts = 1, StartCalls = 5;

    /// <summary>Exercises that are explained in the words of another one.</summary>
    static readonly Dictionary<long, long> SameTrainingAnimationMap = new() { [229] = 111 };

    /// <summary>For each exercise its name and then its descriptions.</summary>
    readonly Dictionary<long, string[]> lectures = [];
    readonly Dictionary<TrainingCountType, string[]> counts = [];
    readonly Dictionary<int, string> calls;
    readonly string[] startCalls, stretchLines = [];
    readonly TalkVoiceHandler lines;
    readonly long speaker;

    /// <exception cref="KeyNotFoundException">He has no words for one of the exercises, or for the steps that are called out.</exception>
    public TrainingVoiceHandler(bool isStretch, IReadOnlyList<TrainingModel> trainingModels, Character character, VemloLipSyncher lipSyncer)
    {
        speaker = character.Id;
        if (isStretch) stretchLines = Find(VoiceCategory.Stretch, (int)trainingModels[0].TrainingAnimation.Id);
        else
            foreach (var model in trainingModels) lectures.TryAdd(model.TrainingAnimation.Id, FindLecture(model.TrainingAnimation));
        counts[TrainingCountType.Normal] = Find(VoiceCategory.TrainingCount, Counts, from: 1);
        foreach (var type in new[] { TrainingCountType.Stretch, TrainingCountType.Up, TrainingCountType.Out })
            counts[type] = [FindLine(VoiceCategory.CommonTimingCount, (int)type, 1), FindLine(VoiceCategory.CommonTimingCount, (int)type, 2)];
        startCalls = Find(VoiceCategory.TrainingCount, StartCalls);
        calls = Voices.FindByCharacterIdAndCategoryId((speaker, (int)VoiceCategory.Call)).ToDictionary(row => row.CategoryValue1, row => row.AudioPath!);
        lines = new([.. lectures.Values.Concat(counts.Values).SelectMany(paths => paths), .. startCalls, .. calls.Values, .. stretchLines],
            lipSyncer, SoundUtility.Category.MusicGameVoice);
    }

    static VoiceTable Voices => MasterManager.Instance.Database.VoiceTable;

    /// <summary>Fetches what is missing and gets every line ready.</summary>
    public Task PrepareAsync() => lines.PrepareAsync();

    public void PlayTrainingName(long animationId) => Play(lectures.GetValueOrDefault(animationId), 0);

    /// <param name="index">0 is the first description.</param>
    public void PlayTrainingDescription(long animationId, int index) => Play(lectures.GetValueOrDefault(animationId), index + 1);

    /// <param name="count">From 1 on.</param>
    public void PlayTrainingCountVoice(TrainingCountType countType, int count) => Play(counts.GetValueOrDefault(countType), count - 1);

    public void PlayRandomTrainingStartVoice() => Play(startCalls, Engine.Chance.Between(0, startCalls.Length - 1));

    public void PlayCallVoice(int number) => lines.Play(calls.GetValueOrDefault(number));

    public void PlayStretchVoice(int index) => Play(stretchLines, index);

    public int GetCountVoiceCount(TrainingCountType countType) => counts[countType].Length;

    /// <returns>Seconds; 0 when there is no such description.</returns>
    public float GetTrainingDescriptionLength(long animationId, int index) =>
        lectures.GetValueOrDefault(animationId)?.ElementAtOrDefault(index + 1) is { } path ? lines.LengthOf(path) : 0;

    /// <returns>Seconds; 0 when there is no such call.</returns>
    public float GetCallLength(int number) => calls.GetValueOrDefault(number) is { } path ? lines.LengthOf(path) : 0;

    public void Pause() => lines.Pause();

    /// <summary>What was being said goes on where it stopped.</summary>
    public void Resume() => lines.Resume();

    public void Dispose() => lines.Dispose();

    /// <summary>What he has no words for stays unsaid.</summary>
    void Play(string[]? paths, int index) => lines.Play(paths?.ElementAtOrDefault(index));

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
