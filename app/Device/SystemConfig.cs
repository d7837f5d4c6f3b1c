/*
 * Holds six volumes and the daily reminder as plain fields and moves them to and from Preferences.
 * Load makes a new object with the defaults and reads what is stored over them; SavePreferences
 * writes the fields back together. Several objects can exist at once and don't follow each other,
 * so a change means loading, altering and saving: an object loaded earlier writes its old values
 * over whatever was saved since. DebugEnabled stands apart: it is static and goes straight to
 * Preferences.
 */
namespace Vemlo;

/// <summary>What the player has set for the whole game. It is loaded where it is needed, and never kept.</summary>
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

    /// <summary>When the player is reminded every day; null when he isn't.</summary>
    public string? ReminderTime => PushNotificationEnabled ? $"{PushNotificationHour}:{PushNotificationMinute}" : null;

    public static class PrefsKeys
    {
        /// <summary>
        /// Stored settings are found by these strings. If one is changed, the value under the old
        /// key is no longer read and the default applies.
        /// </summary>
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
        // Nothing stored counts as on.
        get => Preferences.Get(PrefsKeys.DebugFunctionsEnabled, 1) == 1;
        set
        {
            Preferences.Set(PrefsKeys.DebugFunctionsEnabled, value ? 1 : 0);
            // The switch asks for a flush at once; SavePreferences makes no such call itself.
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
        // Volumes pairs the present objects with their keys anew at each call. Load has to change
        // the very object that the field holds, so this relies on Volume being a reference type.
        foreach (var (volume, valueKey, muteKey) in Volumes) volume.Load(valueKey, muteKey);
        // The fallback is 0 and not the field, so with nothing stored this becomes false even if
        // it was true before.
        PushNotificationEnabled = Preferences.Get(PrefsKeys.PushNotificationEnabled, 0) == 1;
        // Here the field is its own fallback: a new object with nothing stored keeps "18" and
        // "00", and ReminderTime gives "18:00" once reminders are enabled.
        PushNotificationHour = Preferences.Get(PrefsKeys.PushNotificationHour, PushNotificationHour);
        PushNotificationMinute = Preferences.Get(PrefsKeys.PushNotificationMinute, PushNotificationMinute);
    }

    public void SavePreferences()
    {
        foreach (var (volume, valueKey, muteKey) in Volumes) volume.Save(valueKey, muteKey);
        Preferences.Set(PrefsKeys.PushNotificationEnabled, PushNotificationEnabled ? 1 : 0);
        Preferences.Set(PrefsKeys.PushNotificationHour, PushNotificationHour);
        Preferences.Set(PrefsKeys.PushNotificationMinute, PushNotificationMinute);
    }
}
