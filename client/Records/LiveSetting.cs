/*
 * Lists the note designs and sound effects a player can pick, and describes sounds tied to a start
 * frame. Dates arrive as text and are parsed into private fields by OnAfterDeserialize, which the
 * serializer calls when an object is filled; DatedChoice does so for both its subclasses.
 * AprilJudgeLineAvailable then compares with the server's clock from GlobalDataManager.
 */
using MessagePack;

namespace DALU2;

/// <summary>What a player may choose for his performances.</summary>
[MessagePackObject]
public sealed class LiveSetting : IMessagePackSerializationCallbackReceiver
{
    DateTime aprilJudgeLineBeganAt;

    [Key("notes_design_types")] public List<LiveSettingNoteDesignType>? NotesDesignTypes;
    [Key("sound_effect_types")] public List<LiveSettingSoundEffectType>? SoundEffectTypes;
    [Key("april_judge_line_began_at")] public string? AprilJudgeLineBeganAtString;

    /// <summary>
    /// Worked out at each call, so it can turn true while the program runs. The moment of the
    /// beginning itself doesn't count yet. Without a readable text the field is DateTime.MinValue,
    /// and the line is available.
    /// </summary>
    [IgnoreMember] public bool AprilJudgeLineAvailable => aprilJudgeLineBeganAt < GlobalDataManager.Instance.CurrentTime;

    void IMessagePackSerializationCallbackReceiver.OnBeforeSerialize() { }

    void IMessagePackSerializationCallbackReceiver.OnAfterDeserialize() => Moment.TryParse(AprilJudgeLineBeganAtString, out aprilJudgeLineBeganAt);
}

/// <summary>A choice that is there from a moment on.</summary>
public abstract class DatedChoice : IMessagePackSerializationCallbackReceiver
{
    DateTime beganAt;

    [Key("id")] public int Id;
    [Key("name")] public string? Name;
    [Key("began_at")] public string? BeganAtString;

    [IgnoreMember] public DateTime BeganAt => beganAt;

    void IMessagePackSerializationCallbackReceiver.OnBeforeSerialize() { }

    void IMessagePackSerializationCallbackReceiver.OnAfterDeserialize() => Moment.TryParse(BeganAtString, out beganAt);
}

[MessagePackObject]
public sealed class LiveSettingNoteDesignType : DatedChoice;

[MessagePackObject]
public sealed class LiveSettingSoundEffectType : DatedChoice;

/// <summary>Where a cue may sound.</summary>
public enum LiveSoundEffectContextType { None = 0, MV = 1, Spp = 2 }

[MessagePackObject]
public sealed class LiveSoundEffect
{
    [Key("start_frame")] public int StartFrame;
    [Key("cue_name")] public string? CueName;
    [Key("context")] public LiveSoundEffectContextType Context;

    /// <summary>Under which its player is kept.</summary>
    [IgnoreMember] public string? CueHandlerKey => CueName;
}

[MessagePackObject]
public sealed class LiveVoiceEffect
{
    [Key("start_frame")] public int StartFrame;
    [Key("sound_name")] public string? SoundName;
    /// <summary>
    /// Sound a with cue b gives the key a__b, sound a alone gives a, and neither gives an empty
    /// text.
    /// </summary>
    [Key("cue_name")] public string? CueName;
    [Key("context")] public LiveSoundEffectContextType Context;

    /// <summary>Under which its player is kept.</summary>
    [IgnoreMember] public string CueHandlerKey => string.IsNullOrEmpty(CueName) ? SoundName ?? "" : $"{SoundName}__{CueName}";
}
