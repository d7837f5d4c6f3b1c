namespace Vemlo;

/// <summary>Turns the player's settings into the loudness of six kinds of sound: three for the training, three for everything else.</summary>
public static class SoundUtility
{
    public const float SystemBgmVolumeRate = .5f, VoiceVolumeRate = 1.2f;

    /// <summary>Stretching goes with soft songs, which are played louder.</summary>
    const float StretchSongRate = 1.3f;

    public static class Category
    {
        public const string SystemBGM = "SystemBGM", SystemSE = "SystemSE", SystemVoice = "SystemVoice",
            MusicGameSong = "MusicGameSong", MusicGameSE = "MusicGameSE", MusicGameVoice = "MusicGameVoice";
    }

    /// <summary>Opens the way to the speakers; without any, everything runs on silently.</summary>
    public static void PrepareSoundComponent() => DALU2.SoundUtility.PrepareSoundComponent();

    public static void ApplySystemConfig(SystemConfig systemConfig)
    {
        Set(Category.SystemBGM, systemConfig.BgmVolume, SystemBgmVolumeRate);
        Set(Category.SystemSE, systemConfig.SeVolume, 1);
        Set(Category.SystemVoice, systemConfig.VoiceVolume, VoiceVolumeRate);
    }

    public static void ApplyTrainingSystemConfig(SystemConfig systemConfig, bool isStretch)
    {
        Set(Category.MusicGameSong, systemConfig.TrainingBgmVolume, isStretch ? StretchSongRate : 1);
        Set(Category.MusicGameSE, systemConfig.TrainingSeVolume, 1);
        Set(Category.MusicGameVoice, systemConfig.TrainingVoiceVolume, VoiceVolumeRate);
    }

    static void Set(string category, Volume volume, float rate) =>
        Sound.Category(category).Volume = volume.IsMute ? 0 : volume.GetValueRate() * rate;
}
