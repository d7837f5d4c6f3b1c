namespace DALU2;

/// <summary>Where the records of one kind ship, as "Data/LiveSongs/"; each bears its number as its name.</summary>
public interface ILiveRecordKind
{
    static abstract string AssetDirectoryPath { get; }
}

/// <summary>
/// What the stage can show without the game around it: performers, props, songs and sections that ship with it. The game itself gets all
/// of that from its master data.
/// </summary>
public abstract class LiveRecord<T> : DataAsset where T : LiveRecord<T>, ILiveRecordKind
{
    [Authored] public int Id;
    [Authored] public bool IsAvailable = true;

    public static List<T> LoadAllAssets() => Resources.LoadAll<T>(T.AssetDirectoryPath.TrimEnd('/'));

    /// <returns>None when there is no such record.</returns>
    public static T? LoadAsset(int id) => Resources.Load<T>($"{T.AssetDirectoryPath}{id}");
}

public sealed class LiveCharacterAsset : LiveRecord<LiveCharacterAsset>, ILiveRecordKind
{
    public static string AssetDirectoryPath => "Data/LiveCharacters/";

    [Authored] public int CharacterId;
    [Authored] public string CharacterName = "", CostumeName = "", TextureSetName = "";

    public string FullCostumeName => CostumeName + TextureSetName;

    /// <summary>He wears the other colours of his costume.</summary>
    public bool IsSCR => TextureSetName.Equals("Another001", StringComparison.OrdinalIgnoreCase);

    /// <summary>The address of his <see cref="LiveCostumeSet"/>.</summary>
    public string CostumeSetPath => $"livecostumesets/{CharacterName}/{FullCostumeName}";
}

public enum LiveMotionPropType { None = 0, HandMic = 1 }

public enum LiveMotionPropBelongType { Common = 0, LiveSong = 1, LiveCharacter = 2 }

public sealed class LiveMotionPropAsset : LiveRecord<LiveMotionPropAsset>, ILiveRecordKind
{
    const string TemplateDirectory = "Template/Prop/";

    public static string AssetDirectoryPath => "Data/LiveMotionProps/";

    [Authored] public string PropName = "", TemplatePath = "";
    [Authored] public LiveMotionPropType Type;
    /// <summary>For all, for one song, or for one performer.</summary>
    [Authored] public LiveMotionPropBelongType BelongType;
    [Authored] public int LiveSongId, LiveCharacterId;

    /// <summary>Templates ship under small letters.</summary>
    public string FullTemplatePath => TemplateDirectory + TemplatePath.ToLowerInvariant();

    public Template? LoadTemplate() => Resources.Load<Template>(FullTemplatePath);
}

/// <summary>A prop that a song or a section wants in a performer's hand.</summary>
public sealed class LiveMotionPropInfo
{
    [Authored] public int CharacterIndex, Id;
    [Authored] public LiveMotionPropType Type;
    [Authored] public string ParentBoneName = "";
}

public sealed class LiveSongAsset : LiveRecord<LiveSongAsset>, ILiveRecordKind
{
    public static string AssetDirectoryPath => "Data/LiveSongs/";

    [Authored] public string Title = "";
    /// <summary>The template of its stage, and its <see cref="LiveDanceTemplate"/>.</summary>
    [Authored] public string LiveSceneName = "", DanceTemplateName = "";
    /// <summary>Frames between which a section may take over.</summary>
    [Authored] public int SPPBeganAt, SPPEndedAt, ChartSPPBeganAt, ChartSPPEndedAt;
    [Authored] public int CharacterCount;
    /// <summary>What is sung when.</summary>
    [Authored] public List<LyricsSegment> Lyrics = [];
    /// <summary>The usual performers.</summary>
    [Authored] public int[] CharacterIds = [];
    [Authored] public List<LiveMotionPropInfo> MotionPropInfos = [];
}

/// <summary>A section that takes over a part of a song.</summary>
public sealed class LiveSPPAsset : LiveRecord<LiveSPPAsset>, ILiveRecordKind
{
    public static string AssetDirectoryPath => "Data/LiveSPPs/";

    [Authored] public string Title = "";
    [Authored] public int LiveSongId, CharacterCount = 1;
    /// <summary>Of the section itself, and of what it shares with others.</summary>
    [Authored] public string TemplatePath = "", CommonTemplatePath = "";
    [Authored] public List<LiveMotionPropInfo> MotionPropInfos = [];
    /// <summary>The performer at each of its places.</summary>
    [Authored] public int[] DefaultLiveSppPositions = [0];
    /// <summary>A section that is a film: it needs neither templates nor performers nor props.</summary>
    [Authored] public string MovieAssetCode = "";

    public Template? Template => LoadTemplate(TemplatePath);

    public Template? CommonTemplate => LoadTemplate(CommonTemplatePath);

    static Template? LoadTemplate(string path) => path == "" ? null : Resources.Load<Template>(path);
}

/// <summary>A part of a song that another timeline takes over by itself.</summary>
public sealed class TimelineBranchAsset : LiveRecord<TimelineBranchAsset>, ILiveRecordKind
{
    public static string AssetDirectoryPath => "Data/TimelineBranches/";

    [Authored] public int LiveSongId;
    [Authored] public string Title = "", TemplatePath = "";
    /// <summary>Frames of the song.</summary>
    [Authored] public int StartFrame, EndFrame;

    public Template? Template => Resources.Load<Template>(TemplatePath);
}

/// <summary>How a performer shows himself in the fitting room.</summary>
public sealed class FittingRoomMotionAsset : LiveRecord<FittingRoomMotionAsset>, ILiveRecordKind
{
    public static string AssetDirectoryPath => "Data/FittingRoomMotions/";

    [Authored] public long LiveCostumeId;
    [Authored] public string CharacterName = "";
    [Authored] public int MotionId;
    /// <summary>Addresses of his clips: a greeting, then a pose that begins, goes on and ends.</summary>
    [Authored] public string Greeting = "", PoseStart = "", PoseLoop = "", Rest = "";

    /// <summary>Where the animator's own file lies for a performer.</summary>
    public static string GetCharaMotionPath(string name) => GetMotionPath(name, name == "" ? "" : char.ToUpperInvariant(name[0]) + name[1..]);

    /// <summary>The same for clothes.</summary>
    /// <param name="pattern">Which of them; may be empty.</param>
    public static string GetClothMotionPath(string? name, string? pattern)
    {
        string clothes = string.IsNullOrEmpty(pattern) ? name ?? "" : $"{name}_{pattern}";
        return GetMotionPath(clothes, clothes);
    }

    static string GetMotionPath(string name, string folder) =>
        $"Assets/HM/Game/Motion/Dance/FittingRoom/SPP/fittingroom_{name}/Anim/Chara/{folder}/FittingRoom_{name}_cam_shot001.anim";
}

/// <summary>The performer in the fitting room, his clothes, and how he moves there.</summary>
public sealed class FittingRoomPlaySettingAsset : DataAsset
{
    [Authored] public LiveCharacterAsset LiveCharacterAsset = new();
    [Authored] public FittingRoomMotionAsset FittingRoomMotionAsset = new();
}

/// <summary>Everything that is chosen before a song is shown.</summary>
public sealed class LivePlaySettingAsset : DataAsset
{
    public const string AssetDirectoryPath = "Data/PlaySettings/";

    [Authored] public int LiveMultiEffectId;
    /// <summary>For each performer the label of his tracks.</summary>
    [Authored] public string[] LiveTrackLabels = [];
    [Authored] public List<LiveCharacterAsset> LiveCharacterAssets = [];
    [Authored] public List<LiveMotionPropAsset?> LiveMotionPropAssets = [], LiveSPPMotionPropAssets = [];
    [Authored] public int[] LiveSppPositions = [0];
    [Authored] public LiveSPPAsset? LiveSPPAsset;
    [Authored] public List<TimelineBranchAsset> TimelineBranchAssets = [];
    /// <summary>Where the section begins; below 0 the song decides.</summary>
    [Authored] public int SPPTargetFrame = -1;
}
