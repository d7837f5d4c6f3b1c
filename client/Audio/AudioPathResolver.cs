namespace DALU2;

/// <summary>Where the sounds of the shared library lie.</summary>
public static class AudioPathResolver
{
    /// <summary>The voices of a line lie in a folder named by the line's second part.</summary>
    public static AudioEntity Voice(string soundName) =>
        Remote($"{(soundName.Contains("substory") ? "special_voice/substory" : "voice")}/{soundName.Split('_')[1]}/{soundName}");

    public static AudioEntity StorySe(string soundName) => Remote($"story_se/{soundName}");

    public static AudioEntity TitleCall(string assetCode) => Remote(assetCode);

    public static AudioEntity MyPageVoice(Character character, string assetCode) => Remote($"voice/{NameOf(character)}/{assetCode}");

    /// <summary>One of two lines, by chance.</summary>
    public static AudioEntity LiveStart(Character character) => OwnVoice(character, $"kx_live_start{Chance.Between(1, 2)}");

    public static AudioEntity WorkStartFinish(Character character, string type, int number) => OwnVoice(character, $"kx_garden_job_{type}_{number}");

    /// <returns>Null when no character has this id.</returns>
    public static AudioEntity? CharacterVoice(long characterId, string assetCode) =>
        GlobalDataManager.Instance.Characters.TryGetValue(characterId, out var character) ? OwnVoice(character, assetCode) : null;

    /// <summary>Two names are for pieces that ship with a game, and this one ships "bgm_title"; all others are downloaded.</summary>
    public static AudioEntity Bgm(string name) => name is "bgm_title" or "bgm_story2_live"
        ? new($"SystemBGM/{name}", isRemoteResource: false, useSwb: true) : new($"system_bgm/{name}", isRemoteResource: true, useSwb: true);

    static AudioEntity OwnVoice(Character character, string line) => MyPageVoice(character, $"vo_{NameOf(character)}_{line}");

    static string NameOf(Character character) => character.EnglishFirstNameUpperCase!.ToLowerInvariant();

    static AudioEntity Remote(string name) => new(name, isRemoteResource: true, useSwb: false);
}
