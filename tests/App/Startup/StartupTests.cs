/*
 * Checks reminders, the installation's id, sound volumes and the download texts without showing a
 * screen. The reminder tests set Now by hand and mostly replace Desktop.Run and Desktop.Ask with
 * one function that records each command and decides whether it succeeds. That result chooses the
 * path: if the scheduler's commands fail, the game reminds by itself while frames run; if they
 * succeed, it leaves reminding to the timer. Reminder.SayFrom stands for the start that the timer
 * makes, and works from the reminder file alone.
 */
using System.Globalization;
using Vemlo;

namespace Tests.App;

/// <summary>What is decided before the first screen.</summary>
public sealed class StartupTests : SmallGame
{
    /// <summary>
    /// A training day goes on past midnight: 02:00 on the 11th still belongs to the 10th. So a
    /// reminder for 01:30, set at 16:30 on the 10th, comes on the 11th if training is still open.
    /// If it is finished, that whole training day is left out and the 12th is next.
    /// </summary>
    [Theory]
    [InlineData("18:00", "10 17:59", false, "10 18:00")]
    [InlineData("18:00", "10 18:01", false, "11 18:00")]
    [InlineData("18:00", "10 17:59", true, "11 18:00")]
    // At two in the morning the player has finished yesterday's training.
    [InlineData("18:00", "11 02:00", true, "11 18:00")]
    [InlineData("01:30", "10 16:30", false, "11 01:30")]
    [InlineData("01:30", "10 16:30", true, "12 01:30")]
    public void A_reminder_comes_in_the_next_training_day_that_needs_one(string wanted, string now, bool isFinished, string due)
    {
        Data.UpdateTrainer(Facts().TrainerTable.All[0]);
        string[] time = wanted.Split(':');
        Now = Date(now);
        var config = new SystemConfig { PushNotificationEnabled = true, PushNotificationHour = time[0], PushNotificationMinute = time[1] };
        PushNotificationManager.Instance.RefreshNotifications(config, isFinished);
        Assert.Equal(Date(due), PushNotificationManager.Instance.Reminders[0].Time);

        static DateTime Date(string text) => DateTime.ParseExact("2024-01-" + text, "yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture);
    }

    [Fact]
    public void An_installation_keeps_the_id_that_tells_it_from_others()
    {
        // Read before the restart and compared with what the game gives afterwards. The length is
        // checked too, so that two empty ids wouldn't pass.
        string id = VemloApplication.TrackingId;
        Restart();
        Assert.Equal((36, id), (id.Length, VemloApplication.TrackingId));
    }

    /// <summary>While the game runs, on a desktop without a scheduler, and when the scheduler starts it to remind.</summary>
    [Fact]
    public void Each_day_has_one_reminder_and_each_week_an_invitation()
    {
        var said = new List<string>();
        // Only notify-send succeeds. The scheduler's commands fail, so the game has to remind by
        // itself. The first four characters of the last argument are enough to tell the reminder
        // from the invitation.
        Desktop.Run = Desktop.Ask = (program, words) =>
        {
            if (program == "notify-send") said.Add(words[^1][..4]);
            return program == "notify-send";
        };
        Data.UpdateTrainer(Facts().TrainerTable.All[0]);
        PushNotificationManager.Instance.RefreshNotifications(new() { PushNotificationEnabled = true }, todayTrainingFinished: true);
        // The days must rise, since each step goes on from the one before. From the 11th to the
        // 14th three reminders fall due but only one is said; the invitation joins on the 18th and
        // is gone again on the 19th.
        foreach (var (day, words) in new Dictionary<int, string[]>
        {
            // Today is done. After days of sleep the computer reminds once.
            [10] = [], [11] = ["トレーニ"], [14] = ["トレーニ"], [18] = ["トレーニ", "となりが"], [19] = ["トレーニ"],
        })
        {
            Now = new(2024, 1, day, 18, 0, 1);
            // Several frames at the same time would reveal a reminder that repeats itself.
            for (int i = 0; i < 5; i++) Loop.Step();
            Assert.Equal(words, said);
            said.Clear();
            // The same moment once more, as the scheduler's start would meet it: the file must
            // yield the same words although the running game has already said them.
            Reminder.SayFrom(Reminder.FilePath);
            Assert.Equal(words, said);
            said.Clear();
        }
    }

    /// <summary>What the desktop's scheduler is told. From then on the game itself keeps silent.</summary>
    [Fact]
    public void Reminders_are_left_to_the_desktop_until_they_are_switched_off()
    {
        // The variable belongs to the whole process, so it is put back in the finally block even
        // when a check fails.
        string? before = Environment.GetEnvironmentVariable("XDG_CONFIG_HOME");
        Environment.SetEnvironmentVariable("XDG_CONFIG_HOME", Folder);
        try
        {
            var orders = new List<string>();
            // Every command succeeds, which makes the game believe that the desktop has taken the
            // reminders over.
            Desktop.Run = Desktop.Ask = (program, words) =>
            {
                orders.Add($"{program} {string.Join(' ', words)}");
                return true;
            };
            Data.UpdateTrainer(Facts().TrainerTable.All[0]);
            PushNotificationManager.Instance.RefreshNotifications(
                new() { PushNotificationEnabled = true, PushNotificationHour = "07" }, todayTrainingFinished: false);
            // Handing over runs on as a task; before it ends, neither the orders nor the unit
            // files are complete.
            Loop.Wait(PushNotificationManager.Instance.HandingOver);
            Assert.Equal("systemctl --user restart vemlo-reminder.timer", orders[^1]);
            string units = Path.Combine(Folder, "systemd", "user", "vemlo-reminder");
            Assert.Contains("OnCalendar=*-*-* 07:00:00", File.ReadAllText($"{units}.timer"));
            Assert.EndsWith($"\"--remind\" \"{Reminder.FilePath}\"\n", File.ReadAllText($"{units}.service"));
            orders.Clear();
            // Whoever comes at once isn't reminded a second time.
            new SystemConfig { PushNotificationEnabled = true, PushNotificationHour = "07" }.SavePreferences();
            Now = new(2024, 1, 11, 7, 0, 20);
            PushNotificationManager.Refresh();
            Loop.Wait(PushNotificationManager.Instance.HandingOver);
            Assert.DoesNotContain(orders, order => order.StartsWith("notify-send", StringComparison.Ordinal));
            orders.Clear();
            // Two more reminder times pass while the game runs, and it must not run any command at
            // all.
            Now = Now.AddDays(2);
            for (int i = 0; i < 5; i++) Loop.Step();
            Assert.Empty(orders);

            // A new configuration has reminders switched off. That stops the timer with a single
            // command and removes both unit files, while their directory stays.
            PushNotificationManager.Instance.RefreshNotifications(new(), todayTrainingFinished: false);
            Loop.Wait(PushNotificationManager.Instance.HandingOver);
            Assert.Equal(["systemctl --user disable --now vemlo-reminder.timer"], orders);
            Assert.Empty(Directory.EnumerateFiles(Path.GetDirectoryName(units)!));
        }
        finally
        {
            Environment.SetEnvironmentVariable("XDG_CONFIG_HOME", before);
        }
    }

    /// <summary>The desktop would start the game in vain every day.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData("")]
    [InlineData("[{\"Title\":\"ト")]
    [InlineData("\0\0\0\0")]
    public void Reminders_that_are_gone_or_damaged_end_the_daily_start(string? left)
    {
        var orders = new List<string>();
        Desktop.Run = Desktop.Ask = (program, words) =>
        {
            // The second argument is the verb, as "--user" comes before it. A notify-send would be
            // recorded too and fail the check.
            orders.Add($"{program} {words[1]}");
            return true;
        };
        // Null stands for a file that was never written. The others are empty, cut off in the
        // middle or filled with zeros, and none may make SayFrom throw.
        if (left != null) File.WriteAllText(Reminder.FilePath, left);
        Reminder.SayFrom(Reminder.FilePath);
        Assert.Equal(["systemctl disable"], orders);
    }

    [Fact]
    public void Every_kind_of_sound_has_the_loudness_that_was_set_for_it()
    {
        var config = new SystemConfig();
        SoundUtility.ApplySystemConfig(config);
        SoundUtility.ApplyTrainingSystemConfig(config, isStretch: false);
        string[] categories = ["SystemBGM", "SystemSE", "SystemVoice", "MusicGameSong", "MusicGameSE", "MusicGameVoice"];
        Assert.Equal([.25f, .3f, .72f, .3f, .5f, 1.2f], categories.Select(c => MathF.Round(Sound.Category(c).Volume, 4)));
        // Stretching raises only the song's share, from 0.3 to 0.39.
        SoundUtility.ApplyTrainingSystemConfig(config, isStretch: true);
        Assert.Equal(.39f, Sound.Category("MusicGameSong").Volume, 4);
        config.BgmVolume.IsMute = true;
        SoundUtility.ApplySystemConfig(config);
        // Muting silences the category but leaves the chosen 50 in the settings, so it is still
        // there when the sound comes back.
        Assert.Equal((0, 50), (Sound.Category("SystemBGM").Volume, config.BgmVolume.Value));
    }

    /// <summary>
    /// The time assumes 5 MB a second and rounds to whole seconds from some point above 0.2: 599 MB
    /// take 119.8, shown as 2 minutes 0 seconds. Exactly 60 seconds aren't yet written as a minute,
    /// and exactly 1 MB is still given in KB.
    /// </summary>
    [Theory]
    [InlineData(0, "0.00KB", "0秒")]
    [InlineData(1 << 20, "1,024.00KB", "0.2秒")]
    [InlineData(300 << 20, "300.00MB", "60秒")]
    [InlineData(599 << 20, "599.00MB", "2分0秒")]
    [InlineData((1 << 30) + 1, "1.00GB", "3分25秒")]
    public void Before_a_download_the_player_reads_how_much_it_is_and_how_long_it_takes(long bytes, string size, string duration) =>
        Assert.Equal((size, duration), (DALU2.ByteSizeFormatter.ByteWithUnit(bytes), GlobalDialogPresenter.DurationOf(bytes)));
}
