using System.Text.Json.Serialization;

namespace Vemlo;

/// <summary>What the player has done since the beginning, counted by the ids of body parts, instructors, songs and exercises.</summary>
/// <remarks>Something that came to the game later has no entry until it is counted for the first time.</remarks>
public sealed class TrainingData : IJsonOnSerializing, IJsonOnDeserialized
{
    /// <summary>In seconds.</summary>
    [field: Saved] public double TrainingTime { get; set; }
    [Saved] IntIdCount[] _bodyPartsTrainingCount = [];
    [Saved] IntIdCount[] _instructorTrainingCount = [];
    [Saved] LongIdCount[] _musicTrainingCount = [];
    [Saved] LongIdCount[] _trainingAnimationCount = [];

    public TrainingData()
    {
        var database = MasterManager.Instance.Database;
        foreach (var part in Enum.GetValues<TrainingProgramBodyParts>()) BodyPartsTrainingCount[(int)part] = 0;
        foreach (var character in database.CharacterTable.All) InstructorTrainingCount[character.Id] = 0;
        foreach (var music in database.MusicTable.All) MusicTrainingCount[music.Id] = 0;
        foreach (var animation in database.TrainingAnimationTable.All) TrainingAnimationCount[animation.Id] = 0;
    }

    /// <summary>Exercises that worked a <see cref="TrainingProgramBodyParts">part of the body</see>.</summary>
    public Dictionary<int, int> BodyPartsTrainingCount { get; private set; } = [];

    /// <summary>Programs with an instructor.</summary>
    public Dictionary<int, int> InstructorTrainingCount { get; private set; } = [];

    /// <summary>Programs to a song.</summary>
    public Dictionary<long, int> MusicTrainingCount { get; private set; } = [];

    /// <summary>Repetitions or seconds of an exercise.</summary>
    public Dictionary<long, int> TrainingAnimationCount { get; private set; } = [];

    void IJsonOnSerializing.OnSerializing()
    {
        _bodyPartsTrainingCount = [.. BodyPartsTrainingCount.Select(entry => new IntIdCount(entry.Key, entry.Value))];
        _instructorTrainingCount = [.. InstructorTrainingCount.Select(entry => new IntIdCount(entry.Key, entry.Value))];
        _musicTrainingCount = [.. MusicTrainingCount.Select(entry => new LongIdCount(entry.Key, entry.Value))];
        _trainingAnimationCount = [.. TrainingAnimationCount.Select(entry => new LongIdCount(entry.Key, entry.Value))];
    }

    void IJsonOnDeserialized.OnDeserialized()
    {
        BodyPartsTrainingCount = _bodyPartsTrainingCount.ToDictionary(entry => entry.Id, entry => entry.Count);
        InstructorTrainingCount = _instructorTrainingCount.ToDictionary(entry => entry.Id, entry => entry.Count);
        MusicTrainingCount = _musicTrainingCount.ToDictionary(entry => entry.Id, entry => entry.Count);
        TrainingAnimationCount = _trainingAnimationCount.ToDictionary(entry => entry.Id, entry => entry.Count);
    }

    readonly record struct IntIdCount(int Id, int Count);

    readonly record struct LongIdCount(long Id, int Count);
}
