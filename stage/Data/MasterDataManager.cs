/*
 * Reads the shipped records into one shared instance and answers searches on them. Read fills each
 * list through Available, which drops records that are switched off and sorts the rest by Id. The
 * searches take the first match, so the lowest Id wins where several fit, and they give null where
 * none does. Names of performers come from a separate database asset, and those lookups give null
 * when it is absent. The first use of Instance does the reading; Initialize can bring it forward
 * or repeat it.
 */
namespace DALU2.Live;

/// <summary>All records of shows that ship with the game and may be used, those with the lowest numbers first.</summary>
public sealed class MasterDataManager
{
    static MasterDataManager? instance;

    public List<LiveCharacterAsset> AvailableLiveCharacterAssets { get; private set; } = [];

    public List<LiveMotionPropAsset> AvailableLiveMotionPropAssets { get; private set; } = [];

    public List<LiveSPPAsset> AvailableLiveSPPAssets { get; private set; } = [];

    public List<TimelineBranchAsset> AvailableTimelineBranchAssets { get; private set; } = [];

    public List<LiveSongAsset> AvailableLiveSongAssets { get; private set; } = [];

    public List<FittingRoomMotionAsset> AvailableFittingRoomMotionAssets { get; private set; } = [];

    public CharacterDatabaseAsset? CharacterDatabaseAsset { get; private set; }

    /// <summary>A stage has room for so many.</summary>
    public int MaxCharacters => 6;

    /// <summary>The performers that tools offer first.</summary>
    public IReadOnlyList<LiveCharacterAsset> DebugLiveCharacterAssets => [.. AvailableLiveCharacterAssets.Take(MaxCharacters)];

    /// <summary>Read on first use.</summary>
    public static MasterDataManager Instance => instance ??= Read();

    /// <param name="force">Reads everything again.</param>
    public static void Initialize(bool force)
    {
        // Whoever kept the old instance goes on seeing its lists; only those who ask Instance
        // afterwards get the new ones.
        if (force) instance = null;
        _ = Instance;
    }

    static MasterDataManager Read() => new()
    {
        AvailableLiveCharacterAssets = Available<LiveCharacterAsset>(),
        AvailableLiveMotionPropAssets = Available<LiveMotionPropAsset>(),
        AvailableLiveSPPAssets = Available<LiveSPPAsset>(),
        AvailableTimelineBranchAssets = Available<TimelineBranchAsset>(),
        AvailableLiveSongAssets = Available<LiveSongAsset>(),
        AvailableFittingRoomMotionAssets = Available<FittingRoomMotionAsset>(),
        CharacterDatabaseAsset = CharacterDatabaseAsset.LoadAsset(),
    };

    /// <summary>
    /// The sort decides what the searches below answer, because Find stops at the first match: of
    /// two fitting records 7 and 3, record 3 is found.
    /// </summary>
    static List<T> Available<T>() where T : LiveRecord<T>, ILiveRecordKind =>
        [.. LiveRecord<T>.LoadAllAssets().Where(record => record.IsAvailable).OrderBy(record => record.Id)];

    public LiveCharacterAsset? FindLiveCharacterAsset(int id) => AvailableLiveCharacterAssets.Find(record => record.Id == id);

    /// <summary>
    /// Records of one performer in one costume can differ in colours alone, so isSCR has to match
    /// too. Capitals in the costume name make no difference here.
    /// </summary>
    public LiveCharacterAsset? FindLiveCharacterAsset(int characterId, string costumeName, bool isSCR) => AvailableLiveCharacterAssets.Find(
        record => record.CharacterId == characterId && record.CostumeName.Equals(costumeName, StringComparison.OrdinalIgnoreCase) && record.IsSCR == isSCR);

    /// <summary>
    /// Capitals do count in this comparison, and colours aren't looked at: between several default
    /// costumes the lowest Id decides.
    /// </summary>
    public LiveCharacterAsset? FindDefaultLiveCharacterAsset(int characterId) =>
        AvailableLiveCharacterAssets.Find(record => record.CharacterId == characterId && record.CostumeName == "default");

    /// <summary>The performer for whom a place of a dance was made.</summary>
    public LiveCharacterAsset? FindLiveCharacterAssetByBinding(LiveDanceTemplate.CharacterAnimatorBinding binding) =>
        AvailableLiveCharacterAssets.Find(record => record.CostumeName == binding.defaultCostumeAsset
            && FindCharacterEnglishName(record.CharacterId)?.Equals(binding.defaultCharacterAsset, StringComparison.OrdinalIgnoreCase) == true);

    /// <summary>A prop that is named, or else the one that fits best: the performer's own, the song's, or one for all.</summary>
    public LiveMotionPropAsset? FindLiveMotionPropAsset(LiveMotionPropInfo motionPropInfo, LiveSongAsset liveSong, int liveCharacterId)
    {
        // Id 0 names no prop. A named prop is taken whatever its Type; if it isn't among the
        // available ones, the search goes on as if none were named. For a HandMic with Id 0, the
        // performer's own HandMic comes before one of the song, and that before a common one.
        return (motionPropInfo.Id == 0 ? null : AvailableLiveMotionPropAssets.Find(record => record.Id == motionPropInfo.Id))
            ?? Find(LiveMotionPropBelongType.LiveCharacter, record => record.LiveCharacterId == liveCharacterId)
            ?? Find(LiveMotionPropBelongType.LiveSong, record => record.LiveSongId == liveSong.Id)
            ?? Find(LiveMotionPropBelongType.Common, static _ => true);

        // The three fallbacks all ask for the wanted Type as well, so they would sooner give null
        // than a prop of another type.
        LiveMotionPropAsset? Find(LiveMotionPropBelongType whose, Func<LiveMotionPropAsset, bool> fits) => AvailableLiveMotionPropAssets.Find(
            record => record.BelongType == whose && record.Type == motionPropInfo.Type && fits(record));
    }

    public string? FindUnitName(int characterId) => CharacterDatabaseAsset?.GetCharacterInfo(characterId)?.UnitName;

    public string? FindCharacterName(int characterId) => CharacterDatabaseAsset?.GetCharacterInfo(characterId)?.Name;

    public string? FindCharacterEnglishName(int characterId) => CharacterDatabaseAsset?.GetCharacterInfo(characterId)?.EnglishName;

    public int? FindCharacterId(string characterEnglishName) => CharacterDatabaseAsset?.GetCharacterInfo(characterEnglishName)?.CharacterId;

    public FittingRoomMotionAsset? FindFittingRoomMotionAsset(int id) => AvailableFittingRoomMotionAssets.Find(record => record.Id == id);

    public FittingRoomMotionAsset? FindFittingRoomMotionAssetByLiveCostumeId(long liveCostumeId) =>
        AvailableFittingRoomMotionAssets.Find(record => record.LiveCostumeId == liveCostumeId);

    public FittingRoomMotionAsset? FindFittingRoomMotionAssetByCharacterCommon(string characterName) =>
        AvailableFittingRoomMotionAssets.Find(record => record.CharacterName == characterName);
}
