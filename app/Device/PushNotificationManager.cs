using System.Globalization;

namespace Vemlo;

/// <summary>
/// Reminds the player of the day's training in the words of the current instructor, and once a week with an invitation. The desktop shows
/// reminders while the game runs.
/// </summary>
public sealed class PushNotificationManager : Component
{
    const int Invitations = 20;
    const string InvitationTitle = "トレーニングのお誘い", InvitationBody = "となりが空いています。ひと汗、いっしょにどうですか？";

    static readonly Dictionary<long, string> PushNotificationMessageMap = new()
    {
        [15] = "トレーニング中継のお時間です！　きみのとなり、空けてあるよ",
        [51] = "お時間です。急がず、まいりましょう。お茶は入れておきました",
        [9] = "時間。べつに待ってないけど、メニューはもうできてる",
        [24] = "相棒、時間だぞ。今日も一目ずつ、編んでいこう",
    };

    static PushNotificationManager? instance;
    List<Reminder> schedule = [];

    sealed record Reminder(string Title, string Body, DateTime Time, bool IsDaily);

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

    /// <summary>When reminders will come, the next one first.</summary>
    public IEnumerable<DateTime> Times => schedule.Select(r => r.Time).Order();

    /// <summary>Reminds as the player has set it, from what he has done until now.</summary>
    public static void Refresh() => Instance.RefreshNotifications(SystemConfig.Load(), GameDataUtil.IsTrainingCompleteToday());

    /// <summary>Replaces all reminders; when something about the new ones is wrong, the old ones stay.</summary>
    public void RefreshNotifications(SystemConfig systemConfig, bool todayTrainingFinished)
    {
        if (!systemConfig.PushNotificationEnabled)
        {
            schedule = [];
            return;
        }
        if (!int.TryParse(systemConfig.PushNotificationHour, CultureInfo.InvariantCulture, out int hour)
            || !int.TryParse(systemConfig.PushNotificationMinute, CultureInfo.InvariantCulture, out int minute))
        {
            Log.Warning($"Nobody can be reminded at \"{systemConfig.PushNotificationHour}:{systemConfig.PushNotificationMinute}\".");
            return;
        }
        var first = ComputeDeliveryTime(WallClock.Now, hour, minute, todayTrainingFinished);
        var gameData = GameData.Instance;
        gameData.LoadCharacter();
        var next = new List<Reminder>();
        if (gameData.CurrentCharacter is { } character)
            next.Add(new(character.Name ?? InvitationTitle, PushNotificationMessageMap.GetValueOrDefault(character.Id, InvitationBody), first, true));
        for (int week = 1; week <= Invitations; week++) next.Add(new(InvitationTitle, InvitationBody, first.AddDays(7 * week), false));
        schedule = next;
    }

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

    protected override void OnUpdate()
    {
        if (schedule.Count == 0) return;
        var now = WallClock.Now;
        for (int i = schedule.Count - 1; i >= 0; i--)
        {
            var reminder = schedule[i];
            if (reminder.Time > now) continue;
            Desktop.Notify(reminder.Title, reminder.Body);
            // After some days of sleep the computer reminds once, not once for each of them.
            if (reminder.IsDaily) schedule[i] = reminder with { Time = reminder.Time.AddDays(1 + (now - reminder.Time).Days) };
            else schedule.RemoveAt(i);
        }
    }
}
