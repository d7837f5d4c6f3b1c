namespace Vemlo;

/// <summary>The fixed numbers of the game.</summary>
public static class GameConsts
{
    /// <summary>The cue of the music that plays wherever nothing else does.</summary>
    public const string SystemBgm = "bgm_main_page";

    /// <summary>The instructor of the opening talk.</summary>
    public const long TutorialCharacterId = CharacterId_Belmor;

    public const int MaxMuscleRank = 999;
    public const int MaxStampsPerCard = 10;
    /// <summary>The sign of a card that isn't complete.</summary>
    public const int StampCardSignNone = 0;

    // By surname: Nilo, Emeric, Kit, Dayo and Luka.
    public const long CharacterId_Belmor = 15;
    public const long CharacterId_Tesca = 51;
    public const long CharacterId_Rovin = 9;
    public const long CharacterId_Kelda = 24;
    public const long CharacterId_Pemsa = 6;

    public const long TrainerId_Belmor = 1;
    public const long TrainerId_Tesca = 2;
    public const long TrainerId_Rovin = 3;
    public const long TrainerId_Kelda = 4;

    /// <summary>The song of a day's first program.</summary>
    public const long MusicId_Stretch001 = 1001;
    /// <summary>The song of a day's last program.</summary>
    public const long MusicId_Stretch002 = 1002;

    public const int MuscleExpPerProgram = 50;
    public const int MuscleCoinPerProgram = 10;
    public const int MaxMuscleCoin = 9999;

    public static readonly long[] DefaultUnlockedMusicIds = [17, 39, 130, 83, 14, 103, 57, 80, 15, 2, 8, 64, 3, 124, 167, 52];

    public static readonly long[] DefaultUnlockedCharacterIds =
        [CharacterId_Belmor, CharacterId_Tesca, CharacterId_Rovin, CharacterId_Kelda, CharacterId_Pemsa];

    /// <summary>How many programs a day may have beside its two stretching ones, by <see cref="TrainingDifficulty"/>.</summary>
    public static Dictionary<int, List<int>> TrainingDifficultyToProgramCountMap => new() { [0] = [2], [1] = [3], [2] = [4, 5, 6] };
}
