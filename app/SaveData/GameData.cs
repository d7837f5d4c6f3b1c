using System.Text.Json.Serialization;

namespace Vemlo;

/// <summary>
/// Everything that the game remembers about its player. Only what says so saves; other changes wait for their caller's save.
/// </summary>
/// <remarks>A new record counts what the master database holds: load that first.</remarks>
public sealed class GameData : SaveData<GameData>, IJsonOnDeserialized
{
    /// <summary>The form in which records are written today.</summary>
    public const int GameDataVersion = 2;

    [field: Saved] public int Version { get; set; } = 1;
    [field: Saved] public string Name { get; set; } = "さゆる";
    [field: Saved] public string GoalText { get; set; } = "目標を記入しよう！";
    [field: Saved] public TrainingDifficulty TrainingDifficulty { get; set; } = TrainingDifficulty.Normal;
    [field: Saved] public ExerciseFrequency ExerciseFrequency { get; set; } = ExerciseFrequency.Middle;
    [field: Saved] public TrainingPartDifficulty ArmDifficulty { get; set; } = TrainingPartDifficulty.Normal;
    [field: Saved] public TrainingPartDifficulty LegDifficulty { get; set; } = TrainingPartDifficulty.Normal;
    [field: Saved] public TrainingPartDifficulty AbsDifficulty { get; set; } = TrainingPartDifficulty.Normal;
    [field: Saved] public TrainingPartDifficulty SpineDifficulty { get; set; } = TrainingPartDifficulty.Normal;
    [field: Saved] public TrainingPartDifficulty TrunkDifficulty { get; set; } = TrainingPartDifficulty.Normal;
    [field: Saved] public TrainingChartSmallRoomMode SmallRoomMode { get; set; }
    /// <summary>In the order in which they were marked.</summary>
    [field: Saved] public long[] FavoritedMusicIds { get; private set; } = [];
    [field: Saved] public long[] FavoritedCharacterIds { get; private set; } = [];
    [field: Saved] public InstructorBatchSetting InstructorBatchSetting { get; set; }
    [field: Saved] public MusicBatchSetting MusicBatchSetting { get; set; }
    /// <summary>The instructor of all programs when the setting is <see cref="InstructorBatchSetting.Fixed"/>.</summary>
    [field: Saved] public long FixedInstructorCharacterId { get; set; } = GameConsts.CharacterId_Belmor;
    /// <summary>The day goes on without a touch.</summary>
    [field: Saved] public bool IsHandsFreeMode { get; set; }
    [field: Saved] public int MuscleExp { get; set; }
    [field: Saved] public int MuscleCoin { get; set; }
    [field: Saved] public int ShareCount { get; set; }
    /// <summary>The oldest first; the last is the current one.</summary>
    [field: Saved] public List<StampCardData> StampCardDatas { get; private set; } = [];
    [field: Saved] public TrainingData TrainingData { get; private set; } = new();
    [field: Saved] public AwardModel AwardModel { get; private set; } = new();
    [field: Saved] public long[] UnlockedMusicIds { get; private set; } = GameConsts.DefaultUnlockedMusicIds;
    [field: Saved] public long[] UnlockedCharacterIds { get; private set; } = GameConsts.DefaultUnlockedCharacterIds;
    [Saved] int _currentTrainerId;
    /// <summary>The latest day's plan.</summary>
    [field: Saved] public TrainingMenu? TrainingMenu { get; private set; }
    [field: Saved] public MuscleLoad PrevMuscleLoad { get; set; }

    /// <summary>The player has chosen a companion.</summary>
    public bool HasTrainer => _currentTrainerId > 0;

    /// <summary>The player's companion; none before <see cref="LoadCharacter"/>.</summary>
    public Trainer? CurrentTrainer { get; private set; }

    public Character? CurrentCharacter { get; private set; }

    /// <summary>Makes the record a new one, except for its version, and saves it.</summary>
    public void Initialize()
    {
        int version = Version;
        Reset();
        Version = version;
        (CurrentTrainer, CurrentCharacter) = (null, null);
        Save();
    }

    /// <summary>Finds the player's companion among the master rows.</summary>
    /// <returns>False when none was chosen yet.</returns>
    /// <exception cref="KeyNotFoundException">The game no longer has this companion.</exception>
    public bool LoadCharacter()
    {
        if (HasTrainer) FindTrainer();
        return CurrentCharacter != null;
    }

    public void UpdateTrainer(Trainer trainer)
    {
        _currentTrainerId = (int)trainer.Id;
        FindTrainer();
    }

    public void UnlockMusic(long musicId) => UnlockedMusicIds = [.. UnlockedMusicIds, musicId];

    public void UnlockCharacter(long characterId) => UnlockedCharacterIds = [.. UnlockedCharacterIds, characterId];

    public void FavoriteMusic(long musicId, bool value) => FavoritedMusicIds = With(FavoritedMusicIds, musicId, value);

    public void FavoriteCharacter(long characterId, bool value) => FavoritedCharacterIds = With(FavoritedCharacterIds, characterId, value);

    public void SetBodyPartsDifficulty(TrainingProgramBodyParts bodyParts, TrainingPartDifficulty difficulty)
    {
        switch (bodyParts)
        {
            case TrainingProgramBodyParts.Arm: ArmDifficulty = difficulty; break;
            case TrainingProgramBodyParts.Leg: LegDifficulty = difficulty; break;
            case TrainingProgramBodyParts.Abs: AbsDifficulty = difficulty; break;
            case TrainingProgramBodyParts.Spine: SpineDifficulty = difficulty; break;
            case TrainingProgramBodyParts.Trunk: TrunkDifficulty = difficulty; break;
        }
    }

    public TrainingPartDifficulty GetBodyPartsDifficulty(TrainingProgramBodyParts bodyParts) => bodyParts switch
    {
        TrainingProgramBodyParts.Arm => ArmDifficulty,
        TrainingProgramBodyParts.Leg => LegDifficulty,
        TrainingProgramBodyParts.Abs => AbsDifficulty,
        TrainingProgramBodyParts.Spine => SpineDifficulty,
        TrainingProgramBodyParts.Trunk => TrunkDifficulty,
        _ => TrainingPartDifficulty.None,
    };

    /// <summary>Draws a new menu for today. When that fails, the earlier one stays.</summary>
    public void GenerateTrainingMenu()
    {
        var menu = new TrainingMenu();
        menu.Generate();
        TrainingMenu = menu;
    }

    /// <summary>Books the current program and goes on to the next one; the last one closes the day. All of it is saved at once.</summary>
    /// <param name="layout">How the program was played.</param>
    public void FinishTrainingProgram(ProgramLayout layout)
    {
        // He may have put the game away before the program, or in the middle of it.
        if (TrainingMenu!.CurrentProgramNum == 1) TrainingMenu.BelongTo(WallClock.Now.AddSeconds(-TrainingMenu.CurrentProgram.Music.Length));
        Booking.BookProgram(this, layout);
        if (!TrainingMenu.IsFinalProgram) TrainingMenu.ProceedProgram();
        else if (!TrainingMenu.StampMeansSeen) Booking.CloseDay(TrainingMenu);
        Save();
    }

    /// <summary>The result of the day, to be shown. A day that was never closed gets its stamp now.</summary>
    public TrainingResultModel GenerateTrainingResultModel()
    {
        if (Booking.CloseDay(TrainingMenu!) && !TrainingMenu!.StampMeansSeen) Save();
        return new(TrainingMenu!);
    }

    void IJsonOnDeserialized.OnDeserialized()
    {
        // No menu is written as one with nothing set.
        if (TrainingMenu is { Version: 0 }) TrainingMenu = null;
    }

    void FindTrainer()
    {
        var database = MasterManager.Instance.Database;
        CurrentTrainer = database.TrainerTable.FindById(_currentTrainerId);
        CurrentCharacter = database.CharacterTable.FindById((int)CurrentTrainer.CharacterId);
    }

    static long[] With(long[] ids, long id, bool isIn) => isIn ? [.. ids, id] : [.. ids.Where(other => other != id)];
}
