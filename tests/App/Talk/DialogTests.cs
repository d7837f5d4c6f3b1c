/*
 * Real dialogs are opened one at a time, driven by simulated touches, keys and text, and then
 * checked by whether they closed, what they hold and what was stored. Open shows the dialog and
 * lets a second pass by default, so that it stands before any input reaches it; tests about a
 * dialog still in motion ask for less time. Tap, Press and Write let another second pass, while
 * Touch only steps through the press itself, so Pass has to follow before a closing can be seen.
 * Sound volumes, preferences and the player's Data are shared with the dialogs, so tests set them
 * up before opening.
 */
using R3;
using Vemlo;

namespace Tests.App.Talks;

/// <summary>The real dialogs, written into and tapped.</summary>
public sealed class DialogTests : TappedGame
{
    [Fact]
    public void A_player_has_a_name()
    {
        var dialog = Open(TutorialDialogPresenter.LoadAsync(TutorialDialogMode.EnterName));
        // Nothing is written yet, so this Return must leave the dialog open. The check of IsClosed
        // further down covers it together with the later Return on the emptied field and with
        // Escape.
        Press("Return");
        Write("<けん>");
        // A click beside the field doesn't take it from the keyboard.
        Touch(new Vector2(20, 20));
        Write("123456789");
        // The angle brackets come back full width, and the name ends at ten characters: four from
        // the first text and six of the nine digits.
        Assert.Equal("＜けん＞123456", dialog.UserName);
        // One Backspace for each of the ten characters, so the field is empty again when Return
        // comes.
        for (int i = 0; i < 10; i++) Press("Backspace");
        Press("Return");
        Press("Escape");
        Assert.False(IsClosed);
        Write("けん");
        Press("Return");
        Assert.True(IsClosed);
        Assert.Equal("けん", dialog.UserName);
    }

    /// <summary>It ends with the browser, which a stray click must not open.</summary>
    [Fact]
    public void A_click_beside_the_notice_of_a_newer_game_leaves_it_there()
    {
        // This notice isn't shown through Open, so IsClosed knows nothing of it and the returned
        // task is watched instead.
        var notice = GlobalDialogPresenter.ShowUpdateModal();
        Pass();
        Touch(new Vector2(20, 20));
        Pass();
        Assert.False(notice.IsCompleted);
        Tap("OK");
        Assert.True(notice.IsCompletedSuccessfully);
    }

    [Fact]
    public void The_page_below_the_menu_hears_of_the_settings_until_the_menu_is_closed()
    {
        var heard = new List<string>();
        // The second callback runs when the stream completes, so "end" shows that the menu's
        // closing also ends the event for its listeners.
        using var hearing = Open(GlobalMenuPresenter.LoadAsync()).ChangeSettingEvent.Subscribe(_ => heard.Add("settings"), _ => heard.Add("end"));
        // Leaving the settings either way is reported once, which makes two entries before the
        // end.
        foreach (string end in new[] { "Cancel", "Decide" })
        {
            Tap("設定");
            Tap(end);
        }
        Touch(new Vector2(20, 20));
        Pass();
        Assert.True(IsClosed);
        Assert.Equal(["settings", "settings", "end"], heard);
    }

    [Fact]
    public void A_click_beside_the_menu_counts_once_the_menu_stands()
    {
        int clicks = 0;
        // With no seconds to pass, Open only waits until the loading display is gone, so the first
        // touch meets a menu that doesn't stand yet.
        using var counting = Open(GlobalMenuPresenter.LoadAsync(), seconds: 0).View.CloseEvent.Subscribe(_ => clicks++);
        Touch(new Vector2(20, 20));
        // The early touch is neither reported nor remembered; only the one after a full second
        // closes the menu.
        Assert.Equal((0, false), (clicks, IsClosed));
        Pass();
        Touch(new Vector2(20, 20));
        Pass();
        Assert.Equal((1, true), (clicks, IsClosed));
    }

    /// <summary>
    /// At 40 of 100 the music plays at .2, because the system music is scaled by half. Cancel goes
    /// back to the .25 of a new config, which is 50 of 100.
    /// </summary>
    [Theory]
    [InlineData("Decide", .2f, .2f)]
    [InlineData("Cancel", .2f, .25f)]
    public void Music_follows_its_slider_and_stays_so_when_decided(string end, float during, float after)
    {
        // The volume starts from a new config's value, so that the Cancel case has a known level
        // to return to.
        SoundUtility.ApplySystemConfig(new());
        var music = Sound.Category(SoundUtility.Category.SystemBGM);
        var dialog = Open(SystemDialogPresenter.LoadAsync(Data, 0, trainingOnly: false, isStretch: false));
        var row = dialog.View.Bgm;
        var slider = row.Object.Find<Slider>()!;
        // Zero also marks the row as mute, and moving the slider is heard at once, before anything
        // is decided.
        slider.Value = 0;
        Assert.Equal(0, music.Volume);
        Assert.True(row.IsMute);
        slider.Value = 40;
        Assert.Equal(during, music.Volume, .001f);
        Tap(end);
        Assert.True(IsClosed);
        Assert.Equal(after, music.Volume, .001f);
        // A second config read from the preferences shows what was really stored, not what the
        // dialog still holds.
        var stored = new SystemConfig();
        stored.LoadPreferences();
        Assert.Equal(after, stored.BgmVolume.GetValueRate() * SoundUtility.SystemBgmVolumeRate, .001f);
    }

    [Fact]
    public void Each_slider_turns_a_sound_of_its_own_and_so_it_is_at_the_next_start()
    {
        // The order matches the rows below, since both are paired by index.
        string[] sounds = ["SystemBGM", "SystemSE", "SystemVoice", "MusicGameSong", "MusicGameSE", "MusicGameVoice"];
        var dialog = Open(SystemDialogPresenter.LoadAsync(Data, 0, trainingOnly: false, isStretch: false));
        VolumeSlider[] rows = [dialog.View.Bgm, dialog.View.Se, dialog.View.Voice, dialog.View.TrainingBgm, dialog.View.TrainingSe, dialog.View.TrainingVoice];
        // The values 11, 21 and so on to 61 all differ, so a slider that turned another's sound
        // would be noticed. Inactive sliders are searched too, because not all rows need be
        // showing.
        for (int i = 0; i < rows.Length; i++) rows[i].Object.FindAll<Slider>(inactive: true).Single().Value = 10 * i + 11;
        float[] chosen = [.. sounds.Select(sound => MathF.Round(Sound.Category(sound).Volume, 3))];
        // System music is halved (.11 to .055) and both voices are raised by a fifth (.31 to .372,
        // .61 to .732); the others are the slider's value divided by 100.
        Assert.Equal([.055f, .21f, .372f, .41f, .51f, .732f], chosen);
        Tap("Decide");
        // The defaults are applied after the decision, so the chosen volumes can only come back
        // from the stored config and not from what was still set.
        SoundUtility.ApplySystemConfig(new());
        SoundUtility.ApplyTrainingSystemConfig(new(), isStretch: false);
        Preferences.Flush();
        Restart();
        SoundUtility.ApplySystemConfig(SystemConfig.Load());
        SoundUtility.ApplyTrainingSystemConfig(SystemConfig.Load(), isStretch: false);
        Assert.Equal(chosen, sounds.Select(sound => MathF.Round(Sound.Category(sound).Volume, 3)));
    }

    /// <summary>
    /// Numbers are held within the day, so 75 minutes become 59, 99 hours become 23 and -3 becomes
    /// 0. An empty or unreadable minute counts as 00, and full-width digits are read like plain
    /// ones.
    /// </summary>
    [Theory]
    [InlineData("7", "75", "07:59")]
    [InlineData("99", "", "23:00")]
    [InlineData("-3", "x", "00:00")]
    [InlineData("２０", "３０", "20:30")]
    public void Reminders_come_at_a_time_of_day(string hour, string minute, string expected)
    {
        Data.UpdateTrainer(Facts().TrainerTable.All[0]);
        var dialog = Open(SystemDialogPresenter.LoadAsync(Data, 3, trainingOnly: false, isStretch: false));
        var fields = dialog.View.Object.FindAll<TextField>().ToArray();
        Assert.All(fields, field => Assert.False(field.IsInteractable));
        // The fields take no input until the reminder is switched on, so this has to come before
        // they are filled.
        dialog.View.Object.Find<Toggle>()!.IsOn = true;
        // The first field is the hour and the second the minute.
        foreach (var (field, text) in fields.Zip([hour, minute])) Fill(field, text);
        Tap("Decide");
        var stored = new SystemConfig();
        stored.LoadPreferences();
        Assert.Equal(expected, $"{stored.PushNotificationHour}:{stored.PushNotificationMinute}");
        Assert.True(stored.PushNotificationEnabled && IsClosed);
        Assert.Equal(expected, $"{PushNotificationManager.Instance.Reminders[0].Time:HH:mm}");
    }

    /// <summary>
    /// Sets the text directly, then gives the field the focus and takes it away again, so that it
    /// goes through the end of an edit as it would with a player.
    /// </summary>
    static void Fill(TextField field, string text)
    {
        field.Value = text;
        Focus.Current = field;
        Focus.Current = null;
    }

    /// <summary>The desktop has reminded him half a minute ago.</summary>
    [Theory]
    [InlineData("18", 0)]
    [InlineData("17", 1)]
    public void Only_a_time_that_is_new_is_said_in_its_own_minute(string before, int said)
    {
        int notes = 0;
        // Counts each call of notify-send and reports success, as the count is never below 0.
        // Other programs are answered with false and not counted, because the second half isn't
        // evaluated for them.
        Desktop.Run = Desktop.Ask = (program, _) => program == "notify-send" && notes++ >= 0;
        Data.UpdateTrainer(Facts().TrainerTable.All[0]);
        new SystemConfig { PushNotificationEnabled = true, PushNotificationHour = before }.SavePreferences();
        // The clock stands within the minute that is about to be chosen. Going from 17 to 18 is
        // new and gives one note, while deciding on 18 again gives none.
        Now = new(2024, 1, 10, 18, 0, 30);
        var dialog = Open(SystemDialogPresenter.LoadAsync(Data, 3, trainingOnly: false, isStretch: false));
        Fill(dialog.View.Object.Find<TextField>()!, "18");
        Tap("Decide");
        Assert.Equal(said, notes);
    }

    [Theory]
    [InlineData("Decide", "毎日10分")]
    [InlineData("Cancel", null)]
    public void A_goal_is_only_taken_over_when_it_is_decided(string end, string? goal)
    {
        var dialog = Open(GoalSettingDialogPresenter.LoadAsync("走る"));
        // Nothing is tapped first, because the field has the keyboard once the dialog is open.
        Write("毎日10分");
        Tap(end);
        Assert.Equal((true, goal), (IsClosed, dialog.GoalText));
    }

    /// <param name="held">Seconds from the press to its end.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_dialog_that_still_slides_in_can_be_written_into_but_not_pressed(double held)
    {
        var dialog = Open(GoalSettingDialogPresenter.LoadAsync("走る"), seconds: .2);
        // The text is queued by hand and given a single step, since Write would let a second pass
        // and the dialog would come to rest.
        Input.Add(new(InputKind.Text, Text: "毎日"));
        Loop.Step();
        // When held for a second, the press begins while the dialog moves and ends when it stands;
        // that must not count as a tap either.
        Touch("Cancel", held: held);
        Pass();
        Assert.False(IsClosed);
        Tap("Decide");
        Assert.Equal((true, "毎日"), (IsClosed, dialog.GoalText));
    }

    /// <summary>Everything on it is turned: the level, how often the heart gets going, the trunk and the size of the room.</summary>
    [Theory]
    [InlineData("Decide", TrainingDifficulty.Hard, ExerciseFrequency.All, TrainingPartDifficulty.Hard, TrainingChartSmallRoomMode.On)]
    [InlineData("Cancel", TrainingDifficulty.Normal, ExerciseFrequency.Middle, TrainingPartDifficulty.Normal, TrainingChartSmallRoomMode.Off)]
    public void A_chart_is_kept_when_it_is_decided_and_else_it_stays(
        string end, TrainingDifficulty level, ExerciseFrequency frequency, TrainingPartDifficulty trunk, TrainingChartSmallRoomMode room)
    {
        // Saved before the dialog opens, so that after Cancel the restart finds the state from
        // before anything was turned.
        Data.Save();
        var dialog = Open(TrainingMenuDialogPresenter.LoadAsync(Data));
        // The strips of tabs: the dialog's pages, the level, and the parts of the body.
        TabBar[] strips = [.. dialog.View.Object.FindAll<TabBar>(inactive: true)];
        // The handler is called with the enum's number as the tab's index, without a touch, so the
        // strip's page needn't be showing.
        strips[1].OnClickTabBarItem((int)TrainingDifficulty.Hard);
        strips[^1].OnClickTabBarItem((int)TrainingPartDifficulty.Hard);
        // Its left end.
        dialog.View.Object.FindAll<Slider>(inactive: true).Single().Value = 0;
        dialog.View.Object.FindAll<Toggle>(inactive: true).Single().IsOn = true;
        Tap(end);
        Restart();
        // Read after a restart, so a choice that was only held in memory wouldn't pass. The
        // slider's 0 comes back as ExerciseFrequency.All.
        Assert.Equal((level, frequency, trunk, room), (Data.TrainingDifficulty, Data.ExerciseFrequency, Data.TrunkDifficulty, Data.SmallRoomMode));
    }

    /// <summary>The chart can't be decided while it leaves nothing to train.</summary>
    [Theory]
    [InlineData(ExerciseFrequency.None, TrainingPartDifficulty.None, false)]
    [InlineData(ExerciseFrequency.All, TrainingPartDifficulty.None, true)]
    [InlineData(ExerciseFrequency.Middle, TrainingPartDifficulty.None, false)]
    [InlineData(ExerciseFrequency.None, TrainingPartDifficulty.Easy, true)]
    public void A_chart_leaves_something_to_train(ExerciseFrequency frequency, TrainingPartDifficulty all, bool isPossible)
    {
        Data.ExerciseFrequency = frequency;
        // Relies on the parts being numbered without a gap from Arm to Trunk.
        for (var part = TrainingProgramBodyParts.Arm; part <= TrainingProgramBodyParts.Trunk; part++) Data.SetBodyPartsDifficulty(part, all);
        var dialog = Open(TrainingMenuDialogPresenter.LoadAsync(Data));
        // With every part left out, only All is enough, as it fills each place with an exercise
        // for the heart. Middle still leaves places for training, and nothing could fill them.
        Assert.Equal(isPossible, dialog.View.Find("Decide").IsInteractable);
    }
}
