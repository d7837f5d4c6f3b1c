using System.Text.Json;

namespace Vemlo;

/// <summary>Something that the player is told once, or every day from a certain time on.</summary>
public sealed record Reminder(string Title, string Body, DateTime Time, bool IsDaily)
{
    /// <summary>Kept outside of the preferences: what is said while the game is closed must not touch the player's record.</summary>
    public static string FilePath => Path.Combine(DataFolder.Persistent, "reminders.json");

    /// <summary>Reminders are said once a day, at the time at which they are due.</summary>
    public bool IsSaidAt(DateTime now) => now >= Time && (IsDaily || now < Time.AddDays(1));

    public static void SayAll(IEnumerable<Reminder> reminders)
    {
        foreach (var reminder in reminders.Where(reminder => reminder.IsSaidAt(WallClock.Now)))
            if (!Desktop.Notify(reminder.Title, reminder.Body)) Log.Warning("The desktop shows no reminders.");
    }

    /// <summary>All that the game does when the desktop has only started it to remind.</summary>
    /// <param name="path">What the game has left to be said. Without it the desktop forgets the game, until that enters itself anew.</param>
    public static void SayFrom(string path)
    {
        // The desktop's scheduler ends whatever still runs when the game has ended, so each note is waited for.
        Desktop.Run = Desktop.Ask;
        if (Read(path) is { } reminders) SayAll(reminders);
        else DailyStart.Remove(PushNotificationManager.ChannelId);
    }

    /// <returns>Null when they are gone or damaged.</returns>
    static Reminder[]? Read(string path)
    {
        try
        {
            return JsonSerializer.Deserialize<Reminder[]>(File.ReadAllBytes(path));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            return null;
        }
    }
}
