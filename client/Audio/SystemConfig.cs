namespace DALU2;

/// <summary>
/// The shared library's own settings. The game has settings of its own under some of the same keys, with other defaults: never make both.
/// </summary>
public sealed class SystemConfig
{
    public const int DefaultBgmVolumeValue = 50, DefaultSeVolumeValue = 40, DefaultVoiceVolumeValue = 65;

    // By text speed: seconds a character appears, seconds a character is read, seconds that every page stays.
    static readonly float[] DisplayIntervals = [.06f, .03f, .02f, .01f, 0], ReadingTimes = [.06f, .06f, .06f, .03f, 0], PageTimes = [4.5f, 3.5f, 2, 1.5f, 1.5f];

    public enum TextSpeedType { Slow = 0, Normal = 1, LittleFast = 2, Fast = 3, Max = 4 }

    public Volume BgmVolume { get; private set; } = null!;

    public Volume SeVolume { get; private set; } = null!;

    public Volume VoiceVolume { get; private set; } = null!;

    public bool IsScreenRotate { get; set; }

    public bool IsNoticeBp { get; set; }

    public bool IsNoticeWp { get; set; }

    public bool IsNoticeOthers { get; set; }

    public bool ConfirmBpLack { get; set; } = true;

    public bool ConfirmBpEmpty { get; set; } = true;

    public string ConfirmBpDate { get; set; } = "";

    public TextSpeedType TextSpeedDisplay { get; set; }

    public TextSpeedType TextSpeedPage { get; set; }

    public SystemConfig() => SetDefault();

    public float SpeedDisplayInterval => At(DisplayIntervals, TextSpeedDisplay, nameof(TextSpeedDisplay));

    public float PageSpeedDelayPerMessageLength => At(ReadingTimes, TextSpeedPage, nameof(TextSpeedPage));

    public float PageSpeedDelayNormalBase => At(PageTimes, TextSpeedPage, nameof(TextSpeedPage));

    public void SetDefault()
    {
        (BgmVolume, SeVolume, VoiceVolume) = (new(DefaultBgmVolumeValue), new(DefaultSeVolumeValue), new(DefaultVoiceVolumeValue));
        IsScreenRotate = IsNoticeBp = IsNoticeWp = true;
    }

    /// <summary>Seconds that a page stays before the next one comes by itself.</summary>
    public float GetSpeedPageInterval(string message) => PageSpeedDelayNormalBase + PageSpeedDelayPerMessageLength * message.Length;

    public void Initialize() => LoadPreferences();

    /// <summary>The settings of this device, then those that came with the player.</summary>
    public void Initialize(UserGameSetting userGameSetting)
    {
        LoadPreferences();
        OverrideByUserGameSetting(userGameSetting);
    }

    public void SavePreferences(UserGameSetting userGameSetting)
    {
        OverrideByUserGameSetting(userGameSetting);
        SavePreferences();
    }

    public void OverrideByUserGameSetting(UserGameSetting from)
    {
        BgmVolume = new(from.BgmVolume, !from.BgmEnabled);
        SeVolume = new(from.SeVolume, !from.SeEnabled);
        VoiceVolume = new(from.VoiceVolume, !from.VoiceEnabled);
        (IsNoticeBp, IsNoticeWp, IsNoticeOthers) = (from.NoticeBpEnabled, from.NoticeWpEnabled, from.NoticeOthersEnabled);
        (TextSpeedDisplay, TextSpeedPage) = ((TextSpeedType)from.StoryTextSpeedTypeId, (TextSpeedType)from.StoryPageForwardTypeId);
    }

    /// <returns>The given record, or a new one.</returns>
    public UserGameSetting CopyUserGameSetting(UserGameSetting? to = null)
    {
        to ??= new();
        (to.BgmVolume, to.SeVolume, to.VoiceVolume) = (BgmVolume.Value, SeVolume.Value, VoiceVolume.Value);
        (to.BgmEnabled, to.SeEnabled, to.VoiceEnabled) = (!BgmVolume.IsMute, !SeVolume.IsMute, !VoiceVolume.IsMute);
        (to.NoticeBpEnabled, to.NoticeWpEnabled, to.NoticeOthersEnabled) = (IsNoticeBp, IsNoticeWp, IsNoticeOthers);
        (to.StoryTextSpeedTypeId, to.StoryPageForwardTypeId) = ((int)TextSpeedDisplay, (int)TextSpeedPage);
        return to;
    }

    public void LoadPreferences()
    {
        BgmVolume.Load("System-BgmVolume", "System-BgmMute");
        SeVolume.Load("System-SeVolume", "System-SeMute");
        VoiceVolume.Load("System-VoiceVolume", "System-VoiceMute");
        IsScreenRotate = Load("System-ScreenRotate", IsScreenRotate);
        IsNoticeBp = Load("System-NoticeBp", IsNoticeBp);
        IsNoticeWp = Load("System-NoticeWp", IsNoticeWp);
        IsNoticeOthers = Load("System-NoticeOthers", IsNoticeOthers);
        ConfirmBpLack = Load("System-ConfirmBpLack", ConfirmBpLack);
        ConfirmBpEmpty = Load("System-ConfirmBpEmpty", ConfirmBpEmpty);
        ConfirmBpDate = Preferences.Get("System-ConfirmBpDate", "");
        TextSpeedPage = (TextSpeedType)Preferences.Get("System-TextSpeedPage", (int)TextSpeedPage);
        TextSpeedDisplay = (TextSpeedType)Preferences.Get("System-TextSpeedDisplay", (int)TextSpeedDisplay);
    }

    public void SavePreferences()
    {
        BgmVolume.Save("System-BgmVolume", "System-BgmMute");
        SeVolume.Save("System-SeVolume", "System-SeMute");
        VoiceVolume.Save("System-VoiceVolume", "System-VoiceMute");
        Save("System-ScreenRotate", IsScreenRotate);
        Save("System-NoticeBp", IsNoticeBp);
        Save("System-NoticeWp", IsNoticeWp);
        Save("System-NoticeOthers", IsNoticeOthers);
        Save("System-ConfirmBpLack", ConfirmBpLack);
        Save("System-ConfirmBpEmpty", ConfirmBpEmpty);
        Preferences.Set("System-ConfirmBpDate", ConfirmBpDate);
        Preferences.Set("System-TextSpeedPage", (int)TextSpeedPage);
        Preferences.Set("System-TextSpeedDisplay", (int)TextSpeedDisplay);
    }

    static bool Load(string key, bool current) => Preferences.Get(key, current ? 1 : 0) == 1;

    static void Save(string key, bool value) => Preferences.Set(key, value ? 1 : 0);

    static float At(float[] table, TextSpeedType speed, string name) => (uint)speed < table.Length ? table[(int)speed]
        : throw new ArgumentOutOfRangeException(name, speed, null);
}
