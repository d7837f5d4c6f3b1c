/*
 * Holds the fields of the settings dialog and fills them from a SystemConfig. Initialize is to be
 * called once, since it adds handlers that a second call would double; it ends in UpdateView,
 * which puts the config's values on screen. Input goes out through the sliders themselves and
 * through subjects for the name, the notification switch and its time. The view doesn't write to
 * the config: its presenter does, and calls back to correct the time, lock the decide button or
 * change the tab.
 */
namespace Vemlo;

[TemplatePath("UI/Templates/System/SystemDialogView")]
public sealed class SystemDialogView : DialogView
{
    [Authored] ButtonView _decideButton = null!;
    [Authored] ButtonView _cancelButton = null!;
    [Authored] TextField _userNameInputField = null!;
    [Authored] VolumeSlider _bgmVolumeSlider = null!;
    [Authored] VolumeSlider _seVolumeSlider = null!;
    [Authored] VolumeSlider _voiceVolumeSlider = null!;
    [Authored] VolumeSlider _trainingBgmVolumeSlider = null!;
    [Authored] VolumeSlider _trainingSeVolumeSlider = null!;
    [Authored] VolumeSlider _trainingVoiceVolumeSlider = null!;
    [Authored] Toggle _trainingNotificationToggle = null!;
    [Authored] TextField _trainingNotificationHourInputField = null!;
    [Authored] TextField _trainingNotificationMinuteInputField = null!;
    [Authored] TabBar _tabBar = null!;
    [Authored] List<TabBar.Content> _tabBarContents = [];
    /// <summary>
    /// These subjects don't replay: what is raised before the presenter subscribes doesn't reach
    /// it.
    /// </summary>
    readonly Subject<string> userNameSubject = new(), hourSubject = new(), minuteSubject = new();
    readonly Subject<bool> trainingNotificationSubject = new();

    public VolumeSlider Bgm => _bgmVolumeSlider;
    public VolumeSlider Se => _seVolumeSlider;
    public VolumeSlider Voice => _voiceVolumeSlider;
    public VolumeSlider TrainingBgm => _trainingBgmVolumeSlider;
    public VolumeSlider TrainingSe => _trainingSeVolumeSlider;
    public VolumeSlider TrainingVoice => _trainingVoiceVolumeSlider;
    public Observable<Unit> DecideEvent => _decideButton.OnClickObservable;
    public Observable<Unit> CancelEvent => _cancelButton.OnClickObservable;
    public Observable<string> UserNameChangedEvent => userNameSubject;
    public Observable<bool> TrainingNotificationObservable => trainingNotificationSubject;
    public Observable<string> TrainingNotificationHourChangedEvent => hourSubject;
    public Observable<string> TrainingNotificationMinuteChangedEvent => minuteSubject;
    /// <summary>
    /// A tap only reports the index; the page changes when SwitchTab is called.
    /// </summary>
    public Observable<int> SwitchTabEvent => _tabBar.OnClickObservable;

    public void Initialize(GameData gameData, SystemConfig systemConfig, int initialTabIndex, bool trainingOnly)
    {
        _tabBar.Initialize(_tabBarContents, initialTabIndex);
        // The tab was chosen by the line above; without the bar the player cannot tap another.
        _tabBar.Object.Active = !trainingOnly;
        _userNameInputField.SetSilently(gameData.Name ?? "");
        // KeepPlain's result is sent, not the typed text: "a<b" goes out as "a＜b".
        _userNameInputField.Changed += text => userNameSubject.OnNext(_userNameInputField.KeepPlain(text));
        // The sliders need their defaults before UpdateView shows a value, because unmuting a row
        // while showing it falls back on the default.
        _bgmVolumeSlider.Initialize(SystemConfig.DefaultBgmVolumeValue);
        _seVolumeSlider.Initialize(SystemConfig.DefaultSeVolumeValue);
        _voiceVolumeSlider.Initialize(SystemConfig.DefaultVoiceVolumeValue);
        _trainingBgmVolumeSlider.Initialize(SystemConfig.DefaultTrainingBgmVolumeValue);
        _trainingSeVolumeSlider.Initialize(SystemConfig.DefaultTrainingSeVolumeValue);
        _trainingVoiceVolumeSlider.Initialize(SystemConfig.DefaultTrainingVoiceVolumeValue);
        _trainingNotificationToggle.Changed += isOn =>
        {
            // The time fields follow the switch here, as the presenter only stores it.
            ShowNotificationTime(isOn);
            trainingNotificationSubject.OnNext(isOn);
        };
        // Ended rather than Changed, as the answer rewrites the field: a "1" turned into "01" at
        // once would disturb the typing of "12".
        _trainingNotificationHourInputField.Ended += hourSubject.OnNext;
        _trainingNotificationMinuteInputField.Ended += minuteSubject.OnNext;
        UpdateView(systemConfig);
    }

    public void UpdateView(SystemConfig systemConfig)
    {
        _bgmVolumeSlider.Show(systemConfig.BgmVolume);
        _seVolumeSlider.Show(systemConfig.SeVolume);
        _voiceVolumeSlider.Show(systemConfig.VoiceVolume);
        _trainingNotificationToggle.SetSilently(systemConfig.PushNotificationEnabled);
        // Needed here because the silent setting above doesn't run the Changed handler.
        ShowNotificationTime(systemConfig.PushNotificationEnabled);
        SetPushNotificationTime(systemConfig.PushNotificationHour, systemConfig.PushNotificationMinute);
        _trainingBgmVolumeSlider.Show(systemConfig.TrainingBgmVolume);
        _trainingSeVolumeSlider.Show(systemConfig.TrainingSeVolume);
        _trainingVoiceVolumeSlider.Show(systemConfig.TrainingVoiceVolume);
    }

    void ShowNotificationTime(bool isOn) =>
        _trainingNotificationHourInputField.IsInteractable = _trainingNotificationMinuteInputField.IsInteractable = isOn;

    /// <summary>
    /// Puts both parts in as they are, so the caller formats them first, such as "07" and "30".
    /// </summary>
    public void SetPushNotificationTime(string hour, string minute)
    {
        _trainingNotificationHourInputField.SetSilently(hour);
        _trainingNotificationMinuteInputField.SetSilently(minute);
    }

    public void SetDecideButtonInteractable(bool isEnabled) => _decideButton.IsInteractable = isEnabled;

    public void SwitchTab(int index) => _tabBar.ChangeFocus(index);
}
