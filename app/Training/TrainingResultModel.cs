namespace Vemlo;

/// <summary>What a finished day has brought.</summary>
public sealed class TrainingResultModel(TrainingMenu menu)
{
    public TrainingMenu TrainingMenu => menu;

    public IReadOnlyList<TrainingProgram> TrainingPrograms => menu.Programs;

    public int GetMuscleExp => menu.Programs.Count * GameConsts.MuscleExpPerProgram;

    /// <summary>The three exercises that took the most time, the longest first. Stretching doesn't count.</summary>
    public List<(long TrainingAnimationId, float Seconds)> CalculateTrainingTimeMapUntilThird() =>
    [
        .. TrainingPrograms.Where(program => !program.Music.IsStretch).SelectMany(program => program.ResultModel?.TrainingRecords ?? [])
            .GroupBy(record => record.TrainingAnimationId, record => record.TrainingSeconds)
            .Select(seconds => (seconds.Key, seconds.Sum())).OrderByDescending(entry => entry.Item2).Take(3),
    ];

    /// <summary>Where an exercise first comes in the day.</summary>
    public (TrainingModel? Model, TrainingProgram? Program) FindTrainingModel(long trainingAnimationId) => TrainingPrograms
        .SelectMany(program => program.TrainingModels, (program, model) => ((TrainingModel?)model, (TrainingProgram?)program))
        .FirstOrDefault(entry => entry.Item1!.TrainingAnimation.Id == trainingAnimationId);
}
