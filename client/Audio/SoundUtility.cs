namespace DALU2;

/// <summary>The volumes of the shared library's own settings.</summary>
public static class SoundUtility
{
    public const float BgmVolumeRate = .5f;

    public static class Category
    {
        public const string SystemBGM = "SystemBGM", SystemSE = "SystemSE", SystemVoice = "SystemVoice",
            MusicGameSong = "MusicGameSong", MusicGameSE = "MusicGameSE", MusicGameVoice = "MusicGameVoice", LiveSoundEffect = "LiveSoundEffect";
    }

    /// <summary>Opens the way to the speakers; without any, everything runs on silently.</summary>
    public static void PrepareSoundComponent()
    {
        if (Resources.Load<SoundSetup>(AudioResourceManager.SCFFilePath) is { } setup) Sound.SetUp(setup);
        Sound.Open();
    }

    public static void ApplySystemConfig(SystemConfig config)
    {
        Set(Category.SystemBGM, config.BgmVolume, BgmVolumeRate);
        Set(Category.SystemSE, config.SeVolume);
        Set(Category.SystemVoice, config.VoiceVolume);
    }

    public static void LoadMusicGamePlayConfig()
    {
        var config = new MusicGamePlayConfig();
        config.LoadPreferences();
        ApplyMusicGamePlayConfig(config);
    }

    public static void ApplyMusicGamePlayConfig(MusicGamePlayConfig config)
    {
        Set(Category.MusicGameSong, config.BgmVolume, BgmVolumeRate);
        Set(Category.MusicGameSE, config.SeVolume);
        Set(Category.MusicGameVoice, config.VoiceVolume);
        Set(Category.LiveSoundEffect, config.BgmVolume, BgmVolumeRate);
    }

    static void Set(string category, Volume volume, float rate = 1) =>
        Sound.Category(category).Volume = volume.IsMute ? 0 : volume.GetValueRate() * rate;
}
