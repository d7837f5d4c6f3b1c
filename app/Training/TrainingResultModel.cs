namespace Vemlo;

/// <summary>The result of a finished day.</summary>
public sealed class TrainingResultModel
{
    public TrainingMenu TrainingMenu { get; private set; } = null!;

    public IReadOnlyList<TrainingProgram> TrainingPrograms => TrainingMenu.Programs;

    public int GetMuscleExp { get; private set; }

    /// <summary>Sums up a menu and stamps its day, unless it has its stamp. The caller saves.</summary>
    public void Generate(TrainingMenu menu)
    {
        TrainingMenu = menu;
        GetMuscleExp = menu.Programs.Count * GameConsts.MuscleExpPerProgram;
        if (menu.DateKey == GameDataUtil.GetLastTrainingDateKey()) return;
        GameDataUtil.AddStampedDateTime(menu.IsTodayMenu ? WallClock.Now : GameDataUtil.GetDateTimeFromDateKey(menu.DateKey));
        GameDataUtil.OutputLog();
    }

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
