namespace Vemlo;

/// <summary>One song of a training day, with the instructor who leads through it and its exercises.</summary>
public sealed class TrainingProgram
{
    TrainingProgram() { }

    /// <exception cref="KeyNotFoundException">There is no such song or instructor, or the song has no beat.</exception>
    public TrainingProgram(long musicId, long characterId)
    {
        SetMusic(musicId);
        SetCharacter(characterId);
    }

    /// <summary>For the makers of the game: one exercise for a whole song.</summary>
    public static TrainingProgram CreateForDebug(long musicId, long characterId, long trainingAnimationId)
    {
        var program = new TrainingProgram();
        program.SetCharacter(characterId);
        program.DebugSetMusicAndCalculateTraining(musicId, trainingAnimationId);
        return program;
    }

    [field: Saved] public long MusicId { get; private set; }
    [field: Saved] public long CharacterId { get; private set; }
    [field: Saved] public TrainingModel[] TrainingModels { get; private set; } = [];
    /// <summary>What was done. After a save, a program that hasn't finished has one too, whose program count is 0.</summary>
    [field: Saved] public TrainingProgramResultModel? ResultModel { get; private set; }

    /// <summary>The song's beat.</summary>
    public BeatKeyAsset BeatKeyAsset { get; private set; } = null!;

    public Music Music { get; private set; } = null!;

    public Character Character { get; private set; } = null!;

    public bool IsFinished => ResultModel is { TotalProgramCount: > 0 };

    public void SetMusic(long musicId)
    {
        var music = MasterManager.Instance.Database.MusicTable.FindById(musicId);
        BeatKeyAsset = Resources.Load<BeatKeyAsset>(BeatKeyAsset.ResourcesPath(musicId))
            ?? throw new KeyNotFoundException($"The song {musicId} has no beat keys.");
        (MusicId, Music) = (musicId, music);
    }

    /// <summary>For the makers of the game.</summary>
    public void DebugSetMusicAndCalculateTraining(long musicId, long trainingAnimationId)
    {
        SetMusic(musicId);
        TrainingModels = TrainingModel.DebugCalculateTrainingAnimationAssets(trainingAnimationId, BeatKeyAsset, Music);
    }

    public void SetCharacter(long characterId)
    {
        Character = MasterManager.Instance.Database.CharacterTable.FindById((int)characterId);
        CharacterId = characterId;
    }

    public void SetTrainingModels(TrainingModel[] trainingModels) => TrainingModels = trainingModels;

    public int GetTrainingSeconds() => 30;

    public IReadOnlyList<string> GetTrainingNames() => [.. TrainingModels.Select(model => model.Name)];

    public string GetCharacterName() => Character.Name ?? "";

    public string GetMusicTitle() => Music.Title ?? "";

    /// <summary>What the whole program works, each part once, in the order in which it is shown.</summary>
    public IReadOnlyList<TrainingProgramBodyParts> GetTrainingProgramBodyPartsForIcon() =>
        TrainingModel.SortBodyParts([.. TrainingModels.SelectMany(model => model.GetBodyParts()).Distinct()]);

    /// <summary>Keeps what was done: from now on the program counts as finished.</summary>
    public void SaveResult(TrainingProgramResultModel result) => ResultModel = result;

    /// <summary>Finds the master rows for the saved ids.</summary>
    /// <returns>False when the game no longer has something that the program needs.</returns>
    internal bool TryBind()
    {
        try
        {
            SetMusic(MusicId);
            SetCharacter(CharacterId);
            foreach (var model in TrainingModels) model.Bind(MasterManager.Instance.Database);
            return true;
        }
        catch (KeyNotFoundException e)
        {
            Log.Warning($"A saved program is left out. {e.Message}");
            return false;
        }
    }
}
