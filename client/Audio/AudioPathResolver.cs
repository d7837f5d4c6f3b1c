namespace DALU2;

/// <summary>Where the sounds of the shared library lie.</summary>
public static class AudioPathResolver
{
    /// <summary>The voices of a line lie in a folder named by the line's second part.</summary>
    public static AudioEntity Voice(string soundName) =>
        Remote($"{(soundName.Contains("substory") ? "special_voice/substory" : "voice")}/{soundName.Split('_')[1]}/{soundName}");

    public static AudioEntity StorySe(string soundName) => Remote($"story_se/{soundName}");

    public static AudioEntity TitleCall(string assetCode) => Remote(assetCode);

    /// <summary>Two pieces ship with the game, all others are downloaded.</summary>
    public static AudioEntity Bgm(string name) => name is "bgm_title" or "bgm_story2_live"
        ? new($"SystemBGM/{name}", false, true) : new($"system_bgm/{name}", true, true);

    static AudioEntity Remote(string name) => new(name, true, false);
}
