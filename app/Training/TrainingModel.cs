namespace Vemlo;

/// <summary>One exercise of a program. Only its id is saved.</summary>
public sealed class TrainingModel
{
    [Saved] long _trainingAnimationId;

    TrainingModel() { }

    /// <param name="database">Where its props are found; the game's own unless something else is wanted.</param>
    /// <exception cref="KeyNotFoundException">The exercise uses a prop that doesn't exist.</exception>
    public TrainingModel(TrainingAnimation trainingAnimation, MemoryDatabase? database = null)
    {
        _trainingAnimationId = trainingAnimation.Id;
        Bind(database ?? MasterManager.Instance.Database);
    }

    public TrainingAnimation TrainingAnimation { get; private set; } = null!;

    public TrainingPropAnimation[] TrainingPropAnimations { get; private set; } = [];

    /// <summary>The prop of each of the <see cref="TrainingPropAnimations"/>.</summary>
    public Prop[] Props { get; private set; } = [];

    public string Name => TrainingAnimation.Name ?? "";

    public string Description => TrainingAnimation.Description ?? "";

    public int EndLoopLengthMagnification => TrainingAnimation.EndLoopLengthMagnification;

    /// <summary>The one exercise of a stretching program.</summary>
    public static List<TrainingModel> CalculateStretchModels(BeatKeyAsset chart) =>
        [new(MasterManager.Instance.Database.TrainingAnimationTable.FindById(chart.StretchTrainingAnimationId))];

    /// <summary>One exercise, as often as a song has room for; a stretching song keeps its own.</summary>
    public static TrainingModel[] DebugCalculateTrainingAnimationAssets(long trainingAnimationId, BeatKeyAsset chart, Music music)
    {
        if (music.IsStretch) return [.. CalculateStretchModels(chart)];
        var exercise = MasterManager.Instance.Database.TrainingAnimationTable.FindById(trainingAnimationId);
        return [.. chart.DemoEndIndexes.Select(_ => new TrainingModel(exercise))];
    }

    /// <summary>The training that the player's chart allows.</summary>
    public static List<TrainingAnimation> GetTrainingAnimationByDifficultyAndSmallRoomMode(GameData gameData) =>
        RemoveNonePartTraining(Allowed(gameData, TrainingType.Training), gameData);

    /// <summary>The exercises that the player's chart allows, whatever parts of the body it leaves out.</summary>
    public static List<TrainingAnimation> GetExerciseAnimationByDifficultyAndSmallRoomMode(GameData gameData) =>
        [.. Allowed(gameData, TrainingType.Exercise)];

    /// <summary>Leaves out what works a part of the body that the player doesn't want to train, or none at all.</summary>
    public static List<TrainingAnimation> RemoveNonePartTraining(IEnumerable<TrainingAnimation> rows, GameData gameData) =>
        [.. rows.Where(row => BodyParts.Trained.Where(row.FillParts).ToArray() is { Length: > 0 } parts
            && parts.All(part => gameData.GetBodyPartsDifficulty(part) != TrainingPartDifficulty.None))];

    /// <summary>What the exercise works.</summary>
    public List<TrainingProgramBodyParts> GetBodyParts() => TrainingAnimation.TrainingType switch
    {
        TrainingType.Stretch => [TrainingProgramBodyParts.Stretch],
        TrainingType.Exercise => [TrainingProgramBodyParts.Exercise],
        _ => [.. BodyParts.Trained.Where(TrainingAnimation.FillParts)],
    };

    /// <summary>Brings the parts of several exercises into the order in which they are shown.</summary>
    public static List<TrainingProgramBodyParts> SortBodyParts(List<TrainingProgramBodyParts> parts)
    {
        parts.Sort(new BodyPartsComparer());
        return parts;
    }

    /// <summary>Finds the master rows for the saved id.</summary>
    /// <exception cref="KeyNotFoundException">The exercise, or a prop of it, doesn't exist.</exception>
    internal void Bind(MemoryDatabase database)
    {
        TrainingAnimation = database.TrainingAnimationTable.FindById(_trainingAnimationId);
        TrainingPropAnimations = [.. database.TrainingPropAnimationTable.FindByTrainingAnimationId(_trainingAnimationId)];
        Props = [.. TrainingPropAnimations.Select(animation => database.PropTable.FindById((int)animation.PropId))];
    }

    static IEnumerable<TrainingAnimation> Allowed(GameData gameData, TrainingType type) =>
        MasterManager.Instance.Database.TrainingAnimationTable.All.Where(row =>
            row.TrainingType == type
            && !(row.LargeSpaceRequired && gameData.SmallRoomMode == TrainingChartSmallRoomMode.On)
            && gameData.TrainingDifficulty switch
            {
                TrainingDifficulty.Easy => row.Easy,
                TrainingDifficulty.Normal => row.Normal,
                TrainingDifficulty.Hard => row.Hard,
                _ => false,
            });
}
