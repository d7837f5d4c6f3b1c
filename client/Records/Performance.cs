/*
 * Holds what a server's answer tells about one performance, as MessagePack maps with text keys.
 * MusicGamePrepareResponse is the root, and the scene, branches, costumes, props, lyrics and
 * section hang from it; code that needs just the stage can take it as IMvModePrepareResponse. The
 * keyed members are plain data, while the ignored ones are worked out from them at each read.
 * Frames become seconds by a plain division, but ticks go through MusicTimeUtil, which needs the
 * scene's tempo data to be filled in first. A key that the answer lacks leaves its member at null
 * or 0.
 */
using MessagePack;

namespace DALU2;

// One performance of a song on the stage as a game server describes it. Frames last a 60th of a second; ticks count the song's beats.

/// <summary>What the stage takes from a performance.</summary>
public interface IMvModePrepareResponse
{
    LiveSceneInformation? LiveSceneInformation { get; }

    List<LiveTimelineBranch>? LiveTimelineBranches { get; }

    List<LiveCostume>? LiveCostumes { get; }

    List<string>? LiveTrackLabels { get; }

    /// <summary>
    /// Entries are matched by position, so dropping the null ones would move later props to other
    /// hands.
    /// </summary>
    List<LiveMotionProp?>? LiveMotionProps { get; }

    List<int>? LiveSppPositions { get; }

    int LiveMultiEffectId { get; }
}

/// <summary>
/// The audio assets, the lyrics, the section and its props aren't in the interface, so code that
/// holds this as IMvModePrepareResponse can't reach them.
/// </summary>
[MessagePackObject]
public sealed class MusicGamePrepareResponse : DaluFramework.ServerResponse, IMvModePrepareResponse
{
    [Key("main_bgm_audio_asset")] public RemoteAudioAsset? MainBgmAudioAsset { get; set; }
    [Key("singer_separation_audio_assets")] public List<RemoteAudioAsset>? SingerSeparationAudioAssets { get; set; }
    [Key("live_scene_information")] public LiveSceneInformation? LiveSceneInformation { get; set; }
    [Key("live_timeline_branches")] public List<LiveTimelineBranch>? LiveTimelineBranches { get; set; }
    /// <summary>One for each performer.</summary>
    [Key("live_costumes")] public List<LiveCostume>? LiveCostumes { get; set; }
    [Key("live_multi_effect_id")] public int LiveMultiEffectId { get; set; }
    [Key("live_track_labels")] public List<string>? LiveTrackLabels { get; set; }
    /// <summary>Which performers take part in the section.</summary>
    [Key("live_spp_positions")] public List<int>? LiveSppPositions { get; set; }
    /// <summary>One for each entry of the scene's scheme; none leaves that hand empty.</summary>
    [Key("live_motion_props")] public List<LiveMotionProp?>? LiveMotionProps { get; set; }
    [Key("lyrics")] public LyricsTimelineData? Lyrics { get; set; }
    [Key("spp")] public Spp? Spp { get; set; }
    [Key("spp_motion_props")] public List<LiveMotionProp?>? SppMotionProps { get; set; }
}

/// <summary>The stage of a song: who stands on it, when it begins and ends, and its tempo.</summary>
[MessagePackObject]
public sealed class LiveSceneInformation
{
    public const int ReferenceFramerate = 60;

    /// <summary>
    /// Stands in when OriginalCharacterIds is null or empty.
    /// </summary>
    const int UsualPerformers = 5;

    [Key("id")] public long Id;
    [Key("live_scene_asset_address")] public string? LiveSceneAssetAddress;
    [Key("performer_character_ids")] public List<int>? PerformerCharacterIds;
    [Key("original_character_ids")] public List<int>? OriginalCharacterIds;
    /// <summary>
    /// The order matters: the response's LiveMotionProps follow it entry by entry.
    /// </summary>
    [Key("live_motion_prop_scheme")] public List<CharacterPropRelation>? LiveMotionPropScheme;
    [Key("live_scene_offset")] public int LiveSceneOffset;
    [Key("live_start_frame")] public int LiveStartFrame;
    /// <summary>
    /// Counted in frames like its neighbours, but a double, so it can hold parts of a frame.
    /// </summary>
    [Key("chart_offset")] public double ChartOffset;
    [Key("live_end_frame")] public int LiveEndFrame;
    [Key("song_end_frame")] public int SongEndFrame;
    [Key("spp_start_frame")] public int SppStartFrame;
    [Key("spp_end_frame")] public int SppEndFrame;
    [Key("created_at")] public string? CreatedAt;
    /// <summary>Ticks in a beat.</summary>
    [Key("time_resolution")] public int TimeResolution;
    /// <summary>
    /// Holds until the first entry of BpmChanges. It is narrowed to float before MusicTimeUtil
    /// reckons with it, and must not be 0, since it divides there.
    /// </summary>
    [Key("initial_bpm")] public double InitialBpm;
    /// <summary>
    /// This and the two end times are ticks, not frames, so their place in seconds depends on the
    /// tempo.
    /// </summary>
    [Key("varsette_time_start_time")] public int VarsetteTimeStartTime;
    [Key("varsette_time_end_time")] public int VarsetteTimeEndTime;
    [Key("varsette_time_success_end_time")] public int VarsetteTimeSuccessEndTime;
    /// <summary>
    /// Must ascend by Time, because MusicTimeUtil stops at the first change that lies beyond the
    /// moment asked for. Null counts as no changes.
    /// </summary>
    [Key("bpm_changes")] public List<BpmChange>? BpmChanges;
    /// <summary>
    /// Must ascend by MeasureNumber for the same kind of early stop. Before the first change a
    /// measure has four times TimeResolution ticks.
    /// </summary>
    [Key("metre_changes")] public List<MetreChange>? MetreChanges;
    [Key("updated_at")] public string? UpdatedAt;
    [Key("live_full_movies")] public List<LiveFullMovie>? LiveFullMovies;

    /// <summary>
    /// Members like this one need IgnoreMember, as MessagePack wants each public member of such a
    /// class either keyed or ignored.
    /// </summary>
    [IgnoreMember] public float ChartOffsetSeconds => (float)ChartOffset / ReferenceFramerate;

    /// <summary>
    /// The cast comes before the division; between two ints, 90 / 60 would give 1 instead of 1.5.
    /// </summary>
    [IgnoreMember] public float LiveSceneOffsetSeconds => (float)LiveSceneOffset / ReferenceFramerate;

    [IgnoreMember] public float LiveStartTimeSeconds => (float)LiveStartFrame / ReferenceFramerate;

    [IgnoreMember] public float LiveEndTimeSeconds => (float)LiveEndFrame / ReferenceFramerate;

    /// <summary>
    /// Adds up the stretches of each tempo from tick 0, without the chart's offset. With 480 ticks
    /// in a beat, 120 BPM and a change to 60 at tick 960, tick 1440 lies at 1 + 1 = 2 seconds.
    /// </summary>
    [IgnoreMember] public float VarsetteTimeStartSeconds => MusicTimeUtil.ToRealTime(this, VarsetteTimeStartTime);

    [IgnoreMember] public float VarsetteTimeEndSeconds => MusicTimeUtil.ToRealTime(this, VarsetteTimeEndTime);

    [IgnoreMember] public float VarsetteTimeSuccessEndSeconds => MusicTimeUtil.ToRealTime(this, VarsetteTimeSuccessEndTime);

    /// <summary>
    /// Counts the original characters, not PerformerCharacterIds, and so is never 0.
    /// </summary>
    [IgnoreMember] public int AllPerformersCount => OriginalCharacterIds is { Count: > 0 } ids ? ids.Count : UsualPerformers;
}

/// <summary>From a tick on the song has another tempo.</summary>
[MessagePackObject]
public sealed class BpmChange
{
    /// <summary>
    /// Counted from tick 0, not from the change before.
    /// </summary>
    [Authored, Key("time")] public int Time;
    [Authored, Key("value")] public float Value;
}

/// <summary>From a measure on, counted from 0, measures have another length in ticks.</summary>
[MessagePackObject]
public sealed class MetreChange
{
    /// <summary>
    /// With 480 ticks in a beat, a change at measure 2 begins at tick 2 * 1920 = 3840. If measures
    /// then have 1440 ticks, tick 4560 is measure 2.5.
    /// </summary>
    [Authored, Key("measure_number")] public int MeasureNumber;
    /// <summary>
    /// GetMeasure divides by it, so it must not be 0.
    /// </summary>
    [Authored, Key("measure_length")] public int MeasureLength;
}

/// <summary>A film that takes the stage's place for a part of the song.</summary>
[MessagePackObject]
public sealed class LiveFullMovie
{
    /// <summary>
    /// Spp.IsMovie goes by this alone: null or empty means that there is no film.
    /// </summary>
    [Key("asset_code")] public string? AssetCode;
    [Key("start_frame")] public int StartFrame;
    [Key("duration")] public int Duration;
    /// <summary>Where in the film it begins.</summary>
    [Key("clip_in")] public int ClipIn;
    /// <summary>The film's own pictures in a second.</summary>
    [Key("framerate")] public int Framerate;
    [Key("aspect_ratio")] public float AspectRatio;
}

/// <summary>Who holds a prop, and with which bone.</summary>
[MessagePackObject]
public sealed class CharacterPropRelation
{
    [Key("character_index")] public int CharacterIndex;
    [Key("parent_bone_name")] public string? ParentBoneName;
}

/// <summary>A part of a song with a timeline of its own.</summary>
[MessagePackObject]
public sealed class LiveTimelineBranch
{
    [Key("id")] public long Id;
    [Key("music_id")] public int MusicId;
    [Key("title")] public string? Title;
    [Key("start_frame")] public int StartFrame;
    [Key("end_frame")] public int EndFrame;
    /// <summary>
    /// The key differs from the field's name. Only the key has to match the server's data.
    /// </summary>
    [Key("prefab_address")] public string? TemplateAddress;
    [Key("created_at")] public string? CreatedAt;
    [Key("updated_at")] public string? UpdatedAt;
}

/// <summary>
/// Points to a branch by its number and carries neither its frames nor its template.
/// </summary>
[MessagePackObject]
public sealed class LiveTimelineBranchSelection
{
    [Key("live_timeline_branch_id")] public long LiveTimelineBranchId;
    [Key("name")] public string? Name;
}

[MessagePackObject]
public sealed class LiveCostume
{
    [Key("name")] public string? Name;
    [Key("id")] public long Id;
    [Key("character_id")] public long CharacterId;
    [Key("costume_set_asset_address")] public string? CostumeSetAssetAddress;
    [Key("collectable")] public bool Collectable;
    [Key("unlock_condition_text")] public string? UnlockConditionText;
    [Key("order_num")] public int OrderNum;
    [Key("created_at")] public string? CreatedAt;
    [Key("updated_at")] public string? UpdatedAt;
    [Key("description")] public string? Description;

    [IgnoreMember] public string? PresentName => Name;
}

/// <summary>
/// Says what the prop is, not who holds it; performer and bone are in the CharacterPropRelation at
/// the same position of the scheme.
/// </summary>
[MessagePackObject]
public sealed class LiveMotionProp
{
    [Key("id")] public long Id;
    [Key("name")] public string? Name;
    [Key("live_motion_prop_type_id")] public int LiveMotionPropTypeId;
    [Key("belong_type_id")] public int BelongTypeId;
    [Key("music_id")] public long MusicId;
    [Key("live_costume_id")] public long LiveCostumeId;
    [Key("asset_address")] public string? AssetAddress;
    [Key("created_at")] public string? CreatedAt;
    [Key("updated_at")] public string? UpdatedAt;
}

/// <summary>A section that can take the place of a part of the song.</summary>
[MessagePackObject]
public sealed class Spp
{
    /// <summary>
    /// The values are the numbers that SppTypeId carries, so they can't be renumbered freely.
    /// </summary>
    public enum Type { None = -1, Music = 0, Card = 1 }

    [Key("id")] public long Id;
    [Key("music_id")] public long MusicId;
    [Key("common_prefab_address")] public string? CommonTemplateAddress;
    [Key("spp_prefab_address")] public string? SppTemplateAddress;
    [Key("spp_type_id")] public int SppTypeId;
    [Key("card_id")] public long CardId;
    [Key("live_motion_prop_scheme")] public List<CharacterPropRelation>? LiveMotionPropScheme;
    [Key("live_full_movie")] public LiveFullMovie? LiveFullMovie;
    /// <summary>
    /// Neither SppType nor IsMovie looks at this.
    /// </summary>
    [Key("enabled")] public bool Enabled;
    [Key("created_at")] public string? CreatedAt;
    [Key("updated_at")] public string? UpdatedAt;

    /// <summary>
    /// The cast checks nothing: a number outside the enum passes through, and a missing one reads
    /// as 0, Music.
    /// </summary>
    [IgnoreMember] public Type SppType => (Type)SppTypeId;

    /// <summary>It is a film and needs no template.</summary>
    [IgnoreMember] public bool IsMovie => !string.IsNullOrEmpty(LiveFullMovie?.AssetCode);
}

/// <summary>
/// The list lies one level down: the response's "lyrics" is a map with a "lyrics" of its own.
/// </summary>
[MessagePackObject]
public sealed class LyricsTimelineData
{
    [Key("lyrics")] public List<LyricsSegment>? Lyrics;
}

[MessagePackObject]
public sealed class LyricsSegment
{
    /// <summary>
    /// Has to equal the rate in LiveSceneInformation, or lyrics and stage would drift apart.
    /// </summary>
    public const int ReferenceFramerate = 60;

    [Authored, Key("text")] public string? Text;
    [Authored, Key("start_frame")] public int StartFrame;
    [Authored, Key("end_frame")] public int EndFrame;

    /// <summary>
    /// Frame 150 gives 2.5; the cast keeps the half that a division of ints would drop.
    /// </summary>
    [IgnoreMember] public float StartSeconds => (float)StartFrame / ReferenceFramerate;

    [IgnoreMember] public float EndSeconds => (float)EndFrame / ReferenceFramerate;
}
