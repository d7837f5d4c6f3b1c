namespace Vemlo;

/// <summary>The instructor's voice during one program. He says one thing at a time: a new line cuts the one before.</summary>
public sealed class TrainingVoiceHandler : IDisposable
{
    readonly TalkVoiceHandler voice;

    /// <exception cref="KeyNotFoundException">He has no words for one of the exercises, or for the steps that are called out.</exception>
    public TrainingVoiceHandler(bool isStretch, IReadOnlyList<TrainingModel> trainingModels, Character character, VemloLipSyncher lipSyncer)
    {
        Lines = new(isStretch, trainingModels, character);
        voice = new(Lines.All, lipSyncer, SoundUtility.Category.MusicGameVoice);
    }

    public TrainingLines Lines { get; }

    /// <summary>Fetches what is missing and gets every line ready.</summary>
    public Task PrepareAsync() => voice.PrepareAsync();

    /// <param name="audioPath">Without one, or when it isn't among the lines, he is silent.</param>
    public void Play(string? audioPath) => voice.Play(audioPath);

    /// <returns>Seconds.</returns>
    public float LengthOf(string audioPath) => voice.LengthOf(audioPath);

    public void PlayTrainingName(long animationId) => Play(Lines.Name(animationId));

    /// <param name="index">0 is the first description.</param>
    public void PlayTrainingDescription(long animationId, int index) => Play(Lines.Description(animationId, index));

    /// <param name="count">From 1 on.</param>
    public void PlayTrainingCountVoice(TrainingCountType countType, int count) => Play(Lines.Count(countType, count));

    public void PlayRandomTrainingStartVoice() => Play(Lines.Starts.Shuffle().FirstOrDefault());

    /// <summary>Each one cuts the one before, so the last is heard.</summary>
    public void PlayCallVoices(params int[] nums)
    {
        foreach (int number in nums) Play(Lines.Call(number));
    }

    public void PlayStretchVoice(int index) => Play(Lines.Stretches.ElementAtOrDefault(index));

    public int GetCountVoiceCount(TrainingCountType countType) => Lines.CountsOf(countType);

    public void Pause() => voice.Pause();

    /// <summary>What was being said goes on where it stopped.</summary>
    public void Resume() => voice.Resume();

    public void Dispose() => voice.Dispose();
}
