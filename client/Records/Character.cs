/*
 * Describes characters, units and who belongs to which as a game server sends them; each entry is
 * found by the text in its Key, so that text must stay even if a field is renamed. UnitToCharacter
 * links the other two: its UnitId matches IdolUnit.Id and its CharacterId matches Character.Id.
 * Nothing is computed or checked here: dates stay texts, and what a message leaves out is null, 0
 * or false.
 */
using MessagePack;

namespace DALU2;

/// <summary>A character as a game server describes him.</summary>
[MessagePackObject]
public sealed class Character
{
    [Key("id")] public long Id;
    [Key("name")] public string? Name;
    [Key("first_name")] public string? FirstName;
    [Key("last_name")] public string? LastName;
    [Key("kana_name")] public string? KanaName;
    [Key("english_name")] public string? EnglishName;
    [Key("english_short_name")] public string? EnglishShortName;
    [Key("english_caps_name")] public string? EnglishCapsName;
    [Key("order_num")] public int OrderNum;
    [Key("personal_color_code")] public string? PersonalColorCode;
    [Key("catch_phrase")] public string? CatchPhrase;
    /// <summary>The actor who speaks him.</summary>
    [Key("cv")] public string? Cv;
    [Key("height")] public int Height;
    [Key("weight")] public int Weight;
    [Key("blood_type_name")] public string? BloodTypeName;
    [Key("birthday")] public string? Birthday;
    [Key("hobby")] public string? Hobby;
    [Key("ability")] public string? Ability;
    [Key("description")] public string? Description;
    /// <summary>In small letters it names the folder of his voice.</summary>
    [Key("english_first_name_upper_case")] public string? EnglishFirstNameUpperCase;
    [Key("english_last_name_upper_case")] public string? EnglishLastNameUpperCase;
    /// <summary>
    /// Null when the message has no list, so test for that before going through it; an empty list
    /// is a different answer.
    /// </summary>
    [Key("introduction_voice_ids")] public List<int>? IntroductionVoiceIds;
    [Key("family")] public string? Family;
    [Key("began_at")] public string? BeganAt;
    [Key("ended_at")] public string? EndedAt;
    [Key("mini_character_enabled")] public bool MiniCharacterEnabled;
    [Key("created_at")] public string? CreatedAt;
    [Key("updated_at")] public string? UpdatedAt;
}

/// <summary>Characters who appear together.</summary>
[MessagePackObject]
public sealed class IdolUnit
{
    [Key("id")] public int Id;
    [Key("name")] public string? Name;
    [Key("kana_name")] public string? KanaName;
    [Key("catch_phrase")] public string? CatchPhrase;
    /// <summary>
    /// An int, while Character.Id is a long. It widens by itself as a key for
    /// GlobalDataManager.Characters, but boxed as objects the two are never equal.
    /// </summary>
    [Key("leader_character_id")] public int LeaderCharacterId;
    [Key("sub_leader_character_id")] public int SubLeaderCharacterId;
    [Key("description")] public string? Description;
    [Key("order_num")] public int OrderNum;
    [Key("short_description")] public string? ShortDescription;
    [Key("agency_id")] public long AgencyId;
    [Key("began_at")] public string? BeganAt;
    [Key("ended_at")] public string? EndedAt;
    [Key("created_at")] public string? CreatedAt;
    [Key("updated_at")] public string? UpdatedAt;
}

/// <summary>One character's place in a unit.</summary>
[MessagePackObject]
public sealed class UnitToCharacter
{
    [Key("id")] public long Id;
    /// <summary>
    /// A unit 3 with the characters 10 and 11 takes two of these records, both with UnitId 3.
    /// </summary>
    [Key("unit_id")] public long UnitId;
    [Key("character_id")] public long CharacterId;
    [Key("order_num_in_unit")] public int OrderNumInUnit;
    [Key("order_num_in_unit_as_list")] public int OrderNumInUnitAsList;
    [Key("created_at")] public string? CreatedAt;
    [Key("updated_at")] public string? UpdatedAt;
}
