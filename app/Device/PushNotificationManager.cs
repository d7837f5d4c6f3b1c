using System.Globalization;
using System.Text.Json;

namespace Vemlo;

/// <summary>
/// Reminds the player of the day's training in the words of the current instructor, and once a week with an invitation. The desktop's own
/// scheduler sees to it that they also come while the game is closed; where there is none, they come while it runs.
/// </summary>
public sealed class PushNotificationManager : Component
{
    /// <summary>The entry in the desktop's scheduler.</summary>
    public const string ChannelId = "vemlo-reminder";

    /// <summary>Starts the game only to say what is due. The file with the reminders follows.</summary>
    public const string Argument = "--remind";

    const int Invitations = 20;
    const string InvitationTitle = "トレーニングのお誘い", InvitationBody = "となりが空いています。ひと汗、いっしょにどうですか？";

    static readonly Dictionary<long, string> PushNotificationMessageMap = new()
    {
        [15] = "トレーニング中継のお時間です！　きみのとなり、空けてあるよ",
        [51] = "お時間です。急がず、まいりましょう。お茶は入れておきました",
        [9] = "時間。べつに待ってないけど、メニューはもうできてる",
        [24] = "相棒、時間だぞ。今日も一目ずつ、編んでいこう",
    };

    static readonly Lock Entering = new();
    static PushNotificationManager? instance;
    readonly List<Reminder> reminders = [];
    /// <summary>When the game reminds by itself; never where the desktop does.</summary>
    DateTime next = DateTime.MaxValue;

    /// <summary>Made on first use.</summary>
    public static PushNotificationManager Instance
    {
        get
        {
            Initialize();
            return instance!;
        }
    }

    public static void Initialize()
    {
        if (instance.Alive() != null) return;
        instance = new SceneObject("PushNotificationManager").Add<PushNotificationManager>();
        instance.Object.Keep();
    }

    public IReadOnlyList<Reminder> Reminders => reminders;

    /// <summary>Ends when the desktop has taken the reminders, refused them or forgotten them.</summary>
    public Task HandingOver { get; private set; } = Task.CompletedTask;

    /// <summary>Reminds as the player has set it, from what was done until now.</summary>
    /// <param name="isNew">He has set it just now.</param>
    public static void Refresh(bool isNew = false) =>
        Instance.RefreshNotifications(SystemConfig.Load(), GameDataUtil.IsTrainingCompleteToday(), isNew);

    /// <summary>Replaces all reminders. Without a companion there are none.</summary>
    /// <param name="isNew">What is due in this very minute is said, too. Otherwise that has happened, and has brought the player here.</param>
    public void RefreshNotifications(SystemConfig systemConfig, bool todayTrainingFinished, bool isNew = false)
    {
        bool hadReminders = File.Exists(Reminder.FilePath);
        CancelAllNotifications();
        var data = GameData.Instance;
        if (systemConfig.ReminderTime is not { } wanted || !data.LoadCharacter())
        {
            if (hadReminders) TakeBack();
            return;
        }
        if (!TimeOnly.TryParse(wanted, CultureInfo.InvariantCulture, out var time))
        {
            Log.Warning($"Nobody can be reminded at \"{wanted}\".");
            return;
        }
        var first = ComputeDeliveryTime(WallClock.Now, time.Hour, time.Minute, todayTrainingFinished);
        var character = data.CurrentCharacter!;
        CreateNotification(character.Name ?? "", PushNotificationMessageMap.GetValueOrDefault(character.Id, InvitationBody), first, isDaily: true);
        for (int week = 1; week <= Invitations; week++) CreateNotification(InvitationTitle, InvitationBody, first.AddDays(7 * week), isDaily: false);
        next = isNew || first > WallClock.Now ? first : first.AddDays(1);
        // What is due in this very minute comes too late for the desktop.
        OnUpdate();
        HandingOver = HandOver(time);
        HandingOver.Forget();
    }

    public void CancelAllNotifications()
    {
        reminders.Clear();
        next = DateTime.MaxValue;
        SafeFile.TryDelete(Reminder.FilePath);
    }

    /// <param name="isDaily">It comes again every day.</param>
    public void CreateNotification(string title, string body, DateTime deliveryTime, bool isDaily) =>
        reminders.Add(new(title, body, DateTime.SpecifyKind(deliveryTime, DateTimeKind.Unspecified), isDaily));

    /// <summary>A day begins at four in the morning, so an hour before that belongs to the training day that began the day before.</summary>
    public static DateTime ComputeDeliveryTime(DateTime now, int pushNotificationHour, int pushNotificationMinute, bool todayTrainingFinished)
    {
        bool isNightReminder = pushNotificationHour < 4, isNight = now.Hour < 4;
        bool hasPassed = (pushNotificationHour, pushNotificationMinute).CompareTo((now.Hour, now.Minute)) < 0;
        int days = (isNightReminder, isNight) switch
        {
            (false, true) => 0,
            (true, false) => todayTrainingFinished ? 2 : 1,
            _ => todayTrainingFinished || hasPassed ? 1 : 0,
        };
        return now.Date.AddDays(days).AddHours(pushNotificationHour).AddMinutes(pushNotificationMinute);
    }

    /// <summary>Leaves the reminders to the desktop, if it takes them.</summary>
    async Task HandOver(TimeOnly time)
    {
        SafeFile.Write(Reminder.FilePath, JsonSerializer.SerializeToUtf8Bytes(reminders));
        var entry = new DailyStart(ChannelId, time, DailyStart.ThisProgram(Argument, Reminder.FilePath));
        bool isTaken = await Task.Run(() =>
        {
            lock (Entering) return entry.Enter();
        });
        if (isTaken) next = DateTime.MaxValue;
    }

    /// <summary>The desktop forgets them at once: the game may be gone by the time of the next one.</summary>
    void TakeBack()
    {
        HandingOver = Task.Run(static () =>
        {
            lock (Entering) DailyStart.Remove(ChannelId);
        });
        HandingOver.Forget();
    }

    protected override void OnUpdate()
    {
        var now = WallClock.Now;
        if (now < next) return;
        Reminder.SayAll(reminders);
        // After some days of sleep the computer reminds once, not once for each of them.
        next = next.AddDays(1 + (now - next).Days);
    }
}
