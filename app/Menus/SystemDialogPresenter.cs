/*
 * Lets the player edit a loaded SystemConfig in memory, with changes of volume applied to the
 * sound at once. LoadAsync fills the view, Subscribe then ties its events to the config, and the
 * dialog ends in one of two ways. OnDecide saves the name and the settings and refreshes the
 * notifications; OnClose loads the stored settings again and applies them, which undoes what was
 * only tried out.
 */
using System.Globalization;
using System.Text;

namespace Vemlo;

/// <summary>The settings. Sounds follow them at once; only deciding keeps them.</summary>
public sealed class SystemDialogPresenter : DialogPresenter<SystemDialogView>
{
    /// <summary>The tab with the training's sounds.</summary>
    const int TrainingTab = 2;

    readonly SystemConfig systemConfig = SystemConfig.Load();
    readonly GameData gameData;
    readonly bool isStretch;
    /// <summary>
    /// Null until the name field changes, so deciding without touching it leaves the stored name.
    /// </summary>
    string? userName;

    SystemDialogPresenter(GameData gameData, bool isStretch) => (this.gameData, this.isStretch) = (gameData, isStretch);

    /// <param name="trainingOnly">Shows the first tab alone.</param>
    /// <param name="isStretch">The song that plays is for stretching.</param>
    public static async Task<SystemDialogPresenter> LoadAsync(GameData gameData, int initialTabIndex, bool trainingOnly, bool isStretch)
    {
        var dialog = new SystemDialogPresenter(gameData, isStretch);
        await dialog.LoadViewAsync();
        // Must come before Subscribe: filling the sliders can raise their events, which would play
        // sounds and write to the config as if the player had moved them.
        dialog.View.Initialize(gameData, dialog.systemConfig, initialTabIndex, trainingOnly);
        dialog.Subscribe();
        return dialog;
    }

    /// <summary>The sounds of a training alone.</summary>
    public static Task ShowTrainingAsync(bool isStretch)
    {
        CommonSeManager.Instance.PlayOpenEffect();
        return ShowAndDisposeAsync(LoadAsync(GameData.Instance, TrainingTab, trainingOnly: true, isStretch));
    }

    void Subscribe()
    {
        SubscribeEventToTask(View.CancelEvent, _ => OnClose());
        SubscribeEventToTask(View.DecideEvent, _ => OnDecide());
        SubscribeEventToTask(View.UserNameChangedEvent, name =>
        {
            userName = name;
            // An empty or blank name locks the decide button until something else is typed.
            View.SetDecideButtonInteractable(!string.IsNullOrWhiteSpace(name));
        });
        (VolumeSlider, Volume, Action)[] rows =
        [
            (View.Bgm, systemConfig.BgmVolume, ApplySystem), (View.Se, systemConfig.SeVolume, ApplySystem),
            (View.Voice, systemConfig.VoiceVolume, ApplySystem),
            (View.TrainingBgm, systemConfig.TrainingBgmVolume, ApplyTraining), (View.TrainingSe, systemConfig.TrainingSeVolume, ApplyTraining),
            (View.TrainingVoice, systemConfig.TrainingVoiceVolume, ApplyTraining),
        ];
        // Each round has its own row, volume and apply, which the handlers keep. Dragging a heard
        // row to 0 raises two events, the value and then the mute, so the mute sound plays as
        // well.
        foreach (var (row, volume, apply) in rows)
        {
            SubscribeEventToTask(row.OnValueChanged, value =>
            {
                volume.Value = value;
                apply();
            });
            SubscribeEventToTask(row.OnSliderEffect, _ => CommonSeManager.Instance.PlaySliderEffect());
            SubscribeEventToTask(row.OnMuteChanged, isMute =>
            {
                CommonSeManager.Instance.PlayOk3Effect();
                volume.IsMute = isMute;
                apply();
            });
        }
        SubscribeEventToTask(View.TrainingNotificationObservable, isOn =>
        {
            CommonSeManager.Instance.PlayOk3Effect();
            systemConfig.PushNotificationEnabled = isOn;
        });
        SubscribeEventToTask(View.TrainingNotificationHourChangedEvent, text => SetTime(ref systemConfig.PushNotificationHour, text, 23));
        SubscribeEventToTask(View.TrainingNotificationMinuteChangedEvent, text => SetTime(ref systemConfig.PushNotificationMinute, text, 59));
        SubscribeEventToTask(View.SwitchTabEvent, index =>
        {
            CommonSeManager.Instance.PlayOk3Effect();
            View.SwitchTab(index);
        });
    }

    /// <summary>
    /// Turns the text into a two-digit number from 0 to largest and writes it back to the field:
    /// "７" becomes "07", and "75" minutes become "59". Empty text, or text that is no int, leaves
    /// the part as it was.
    /// </summary>
    void SetTime(ref string part, string text, int largest)
    {
        // Japanese input writes full-width digits.
        if (!int.TryParse(text.Normalize(NormalizationForm.FormKC), CultureInfo.InvariantCulture, out int number)) return;
        part = Math.Clamp(number, 0, largest).ToString("D2", CultureInfo.InvariantCulture);
        View.SetPushNotificationTime(systemConfig.PushNotificationHour, systemConfig.PushNotificationMinute);
    }

    void ApplySystem() => SoundUtility.ApplySystemConfig(systemConfig);

    void ApplyTraining() => SoundUtility.ApplyTrainingSystemConfig(systemConfig, isStretch);

    void OnDecide()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        if (!string.IsNullOrWhiteSpace(userName))
        {
            gameData.Name = userName.Trim();
            gameData.Save();
        }
        // Compared before saving, since afterwards the stored time would equal the edited one and
        // no change would be seen.
        bool isNewTime = systemConfig.ReminderTime != SystemConfig.Load().ReminderTime;
        systemConfig.SavePreferences();
        PushNotificationManager.Refresh(isNewTime);
        Close();
    }

    /// <summary>
    /// The edited config is dropped. Both groups of sounds are set again, as either may have been
    /// tried out.
    /// </summary>
    protected override Task OnClose()
    {
        CommonSeManager.Instance.PlayBackEffect();
        Close();
        var stored = SystemConfig.Load();
        SoundUtility.ApplySystemConfig(stored);
        SoundUtility.ApplyTrainingSystemConfig(stored, isStretch);
        return Task.CompletedTask;
    }
}
