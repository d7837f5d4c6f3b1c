namespace Vemlo;

/// <summary>A loudness from 0 to 100 that can be silenced without being forgotten.</summary>
public sealed class Volume(int value, bool isMute)
{
    public const int MinValue = 0, MaxValue = 100;

    public int Value = GetValue(value);
    public bool IsMute = isMute;

    public Volume() : this(0, false) { }

    public static int GetValue(int value) => Math.Clamp(value, MinValue, MaxValue);

    public float GetValueRate() => Value / 100f;

    public int GetIntIsMute() => IsMute ? 1 : 0;
}

/// <summary>What the player has set for the whole game. Whoever needs it loads it; nobody keeps one.</summary>
public sealed class SystemConfig
{
    public const int DefaultBgmVolumeValue = 50, DefaultSeVolumeValue = 30, DefaultVoiceVolumeValue = 60,
        DefaultTrainingBgmVolumeValue = 30, DefaultTrainingSeVolumeValue = 50, DefaultTrainingVoiceVolumeValue = 100;
    public const bool DefaultIsMute = false;

    public Volume BgmVolume = new(DefaultBgmVolumeValue, DefaultIsMute);
    public Volume SeVolume = new(DefaultSeVolumeValue, DefaultIsMute);
    public Volume VoiceVolume = new(DefaultVoiceVolumeValue, DefaultIsMute);
    public Volume TrainingBgmVolume = new(DefaultTrainingBgmVolumeValue, DefaultIsMute);
    public Volume TrainingSeVolume = new(DefaultTrainingSeVolumeValue, DefaultIsMute);
    public Volume TrainingVoiceVolume = new(DefaultTrainingVoiceVolumeValue, DefaultIsMute);
    public bool PushNotificationEnabled;
    /// <summary>Two digits each.</summary>
    public string PushNotificationHour = "18", PushNotificationMinute = "00";

    public static class PrefsKeys
    {
        public const string BgmVolume = "System-BgmVolume", BgmMute = "System-BgmMute", SeVolume = "System-SeVolume", SeMute = "System-SeMute",
            VoiceVolume = "System-VoiceVolume", VoiceMute = "System-VoiceMute", PushNotificationEnabled = "System-PushNotificationEnabled",
            PushNotificationHour = "System-PushNotificationHour", PushNotificationMinute = "System-PushNotificationMinute",
            TrainingBgmVolume = "System-TrainingBgmVolume", TrainingBgmMute = "System-TrainingBgmMute",
            TrainingSeVolume = "System-TrainingSeVolume", TrainingSeMute = "System-TrainingSeMute",
            TrainingVoiceVolume = "System-TrainingVoiceVolume", TrainingVoiceMute = "System-TrainingVoiceMute",
            DebugFunctionsEnabled = "System-DebugFunctionsEnabled";
    }

    (Volume Volume, string ValueKey, string MuteKey)[] Volumes =>
    [
        (BgmVolume, PrefsKeys.BgmVolume, PrefsKeys.BgmMute),
        (SeVolume, PrefsKeys.SeVolume, PrefsKeys.SeMute),
        (VoiceVolume, PrefsKeys.VoiceVolume, PrefsKeys.VoiceMute),
        (TrainingBgmVolume, PrefsKeys.TrainingBgmVolume, PrefsKeys.TrainingBgmMute),
        (TrainingSeVolume, PrefsKeys.TrainingSeVolume, PrefsKeys.TrainingSeMute),
        (TrainingVoiceVolume, PrefsKeys.TrainingVoiceVolume, PrefsKeys.TrainingVoiceMute),
    ];

    public static bool DebugEnabled
    {
        get => Preferences.Get(PrefsKeys.DebugFunctionsEnabled, 1) == 1;
        set
        {
            Preferences.Set(PrefsKeys.DebugFunctionsEnabled, value ? 1 : 0);
            Preferences.TryFlush();
        }
    }

    /// <summary>As the player has set it.</summary>
    public static SystemConfig Load()
    {
        var config = new SystemConfig();
        config.LoadPreferences();
        return config;
    }

    /// <summary>What was never set keeps its present value.</summary>
    public void LoadPreferences()
    {
        foreach (var (volume, valueKey, muteKey) in Volumes)
        {
            volume.Value = Preferences.Get(valueKey, volume.Value);
            volume.IsMute = Preferences.Get(muteKey, volume.GetIntIsMute()) == 1;
        }
        PushNotificationEnabled = Preferences.Get(PrefsKeys.PushNotificationEnabled, 0) == 1;
        PushNotificationHour = Preferences.Get(PrefsKeys.PushNotificationHour, PushNotificationHour);
        PushNotificationMinute = Preferences.Get(PrefsKeys.PushNotificationMinute, PushNotificationMinute);
    }

    public void SavePreferences()
    {
        foreach (var (volume, valueKey, muteKey) in Volumes)
        {
            Preferences.Set(valueKey, volume.Value);
            Preferences.Set(muteKey, volume.GetIntIsMute());
        }
        Preferences.Set(PrefsKeys.PushNotificationEnabled, PushNotificationEnabled ? 1 : 0);
        Preferences.Set(PrefsKeys.PushNotificationHour, PushNotificationHour);
        Preferences.Set(PrefsKeys.PushNotificationMinute, PushNotificationMinute);
    }
}
