/*
 * Carries the player's login, state and settings as MessagePack maps, whose entries are found by
 * the text in each Key. Points in time travel as text. User parses two of them once, right after
 * reading, in OnAfterDeserialize, while UserSnapshot parses at each call; both go through Moment.
 * UserLiveCostumeSummary uses the same callback to turn its text keys into numbers. What the
 * callbacks derive is marked IgnoreMember, so it never goes out.
 */
using System.Globalization;
using MessagePack;

namespace DALU2;

// What a game server and the shared library tell each other about a player. The keys are the format.

/// <summary>Proves who the player is until it expires.</summary>
[MessagePackObject]
public sealed class AuthToken
{
    [Key("id")] public string? Id;
    [Key("user_id")] public long UserId;
    [Key("client_id")] public string? ClientId;
    [Key("expired_at")] public string? ExpiredAt;
    [Key("created_at")] public string? CreatedAt;
    [Key("updated_at")] public string? UpdatedAt;
}

[MessagePackObject]
public sealed class AuthTokenResponse : ServerResponse
{
    [Key("auth_token")] public AuthToken? AuthToken;
}

[MessagePackObject]
public sealed class UserShowResponse : ServerResponse
{
    [Key("user_name")] public string? UserName;
    [Key("user_level")] public int UserLevel;
}

/// <summary>
/// Play is the only positive value; the tutorial's steps are negative, so a test for below zero
/// finds them all. Ban is 0 and thus the default: a User read without game_status_id has the status
/// Ban.
/// </summary>
public enum UserGameStatus { Ban = 0, Play = 1, TutorialPrologue = -1, TutorialUserSetting = -2, TutorialGacha = -3, TutorialDescription = -4 }

/// <summary>The player himself.</summary>
[MessagePackObject]
public sealed class User : IMessagePackSerializationCallbackReceiver
{
    [Key("id")] public long Id;
    [Key("bp")] public int Bp;
    [Key("max_bp")] public int MaxBp;
    [Key("bp_updated_at")] public string? BpUpdatedAtString;
    [Key("default_use_bp")] public int DefaultUseBp;
    [Key("work_default_use_bp")] public int WorkDefaultUseBp;
    [Key("wp")] public int Wp;
    [Key("max_wp")] public int MaxWp;
    [Key("wp_updated_at")] public string? WpUpdatedAtString;
    [Key("game_status_id")] public UserGameStatus GameStatus;
    [Key("level")] public int Level;
    [Key("exp")] public int Exp;
    [Key("max_cards_count")] public int MaxCardsCount;
    [Key("next_level_exp")] public int NextLevelExp;
    [Key("created_at")] public string? CreatedAt;
    [Key("updated_at")] public string? UpdatedAt;
    [Key("nubrel")] public int Nubrel;
    [Key("last_readed_story_id")] public int LastReadedStoryId;
    [Key("snapshot")] public UserSnapshot? Snapshot;
    [Key("recovery_second_per_wp")] public int RecoverySecondPerWp;
    [Key("recover_bp_coins_count")] public int RecoverBpCoinsCount;
    [Key("recover_wp_coins_count")] public int RecoverWpCoinsCount;
    [Key("latest_info_readed_at")] public string? LatestInfoReadedAtString;

    [IgnoreMember] public DateTime BpUpdatedAt { get; private set; }

    [IgnoreMember] public DateTime WpUpdatedAt { get; private set; }

    void IMessagePackSerializationCallbackReceiver.OnBeforeSerialize() { }

    void IMessagePackSerializationCallbackReceiver.OnAfterDeserialize()
    {
        // The results of TryParse are dropped: a missing or unreadable text gives
        // DateTime.MinValue and doesn't stop the reading.
        Moment.TryParse(BpUpdatedAtString, out var bp);
        Moment.TryParse(WpUpdatedAtString, out var wp);
        (BpUpdatedAt, WpUpdatedAt) = (bp, wp);
    }
}

/// <summary>The player as others see him.</summary>
[MessagePackObject]
public sealed class UserSnapshot
{
    [Key("id")] public long Id;
    [Key("name")] public string? Name;
    [Key("bp")] public int Bp;
    [Key("max_bp")] public int MaxBp;
    [Key("bp_updated_at")] public string? BpUpdatedAt;
    [Key("wp")] public int Wp;
    [Key("max_wp")] public int MaxWp;
    [Key("wp_updated_at")] public string? WpUpdatedAt;
    /// <summary>
    /// The same key as in User, but as a plain number: -3 here is TutorialGacha there.
    /// </summary>
    [Key("game_status_id")] public int GameStatusId;
    [Key("level")] public int Level;
    [Key("exp")] public int Exp;
    [Key("next_level_exp")] public int NextLevelExp;
    [Key("nubrel")] public int Nubrel;

    /// <summary>
    /// Unlike User, it tells the caller by false that the text was missing or unreadable; moment is
    /// then DateTime.MinValue.
    /// </summary>
    public bool TryGetBpUpdateAt(out DateTime moment) => Moment.TryParse(BpUpdatedAt, out moment);

    public bool TryGetWpUpdateAt(out DateTime moment) => Moment.TryParse(WpUpdatedAt, out moment);
}

/// <summary>The settings that go with the player to his next device.</summary>
[MessagePackObject]
public sealed class UserGameSetting
{
    [Key("id")] public long Id;
    /// <summary>
    /// Flags and volumes have no initial value, so what the sender leaves out arrives as false or
    /// 0.
    /// </summary>
    [Key("notice_bp_enabled")] public bool NoticeBpEnabled;
    [Key("notice_wp_enabled")] public bool NoticeWpEnabled;
    [Key("notice_others_enabled")] public bool NoticeOthersEnabled;
    [Key("bgm_volume")] public int BgmVolume;
    [Key("bgm_enabled")] public bool BgmEnabled;
    [Key("se_volume")] public int SeVolume;
    [Key("se_enabled")] public bool SeEnabled;
    [Key("voice_volume")] public int VoiceVolume;
    [Key("voice_enabled")] public bool VoiceEnabled;
    [Key("story_text_speed_type_id")] public int StoryTextSpeedTypeId;
    [Key("story_page_forward_type_id")] public int StoryPageForwardTypeId;
    [Key("created_at")] public string? CreatedAt;
    [Key("updated_at")] public string? UpdatedAt;
}

/// <summary>Which costume each character wears on the stage.</summary>
[MessagePackObject]
public sealed class UserLiveCostumeSummary : IMessagePackSerializationCallbackReceiver
{
    [Key("id")] public long Id;
    /// <summary>The characters' ids as text, since keys on the way are texts.</summary>
    [Key("character_id_live_costume_id_map")] public Dictionary<string, int>? CharacterIdLiveCostumeIdMapOrigin;

    [IgnoreMember] public Dictionary<long, int> CharacterIdLiveCostumeIdMap { get; private set; } = [];

    void IMessagePackSerializationCallbackReceiver.OnBeforeSerialize() { }

    /// <summary>
    /// An entry "12": 305 becomes 12: 305. A missing map fails the whole reading, and so does a key
    /// that is no number, or two that mean the same one, such as "7" and "07"; an empty map is
    /// fine. The result is a copy that later changes to the origin don't reach.
    /// </summary>
    void IMessagePackSerializationCallbackReceiver.OnAfterDeserialize() => CharacterIdLiveCostumeIdMap =
        (CharacterIdLiveCostumeIdMapOrigin ?? throw new MessagePackSerializationException("The costumes are missing."))
        .ToDictionary(c => long.Parse(c.Key, CultureInfo.InvariantCulture), c => c.Value);
}

static class Moment
{
    /// <summary>
    /// The invariant culture reads a text alike whatever the machine's language, with the month
    /// first in 03/04. A text with an offset is converted to the machine's local time: 12:00Z
    /// becomes 21:00 where clocks are nine hours ahead.
    /// </summary>
    public static bool TryParse(string? text, out DateTime moment) => DateTime.TryParse(text, CultureInfo.InvariantCulture, out moment);
}
