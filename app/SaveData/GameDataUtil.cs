using System.Diagnostics;
using System.Globalization;

namespace Vemlo;

/// <summary>
/// The rules of days, stamps and streaks over the player's record. A day of the game begins at 04:00. Nothing here saves.
/// </summary>
public static partial class GameDataUtil
{
    const string DateKeyForm = "yyyy-MM-dd";
    static readonly TimeSpan DayStart = TimeSpan.FromHours(4);

    static GameData Data => GameData.Instance;

    static List<StampCardData> Cards => Data.StampCardDatas;

    static string TodayKey => GetNormalizedDateKey(WallClock.Now);

    /// <summary>The day that a time belongs to, at midnight.</summary>
    public static DateTime NormalizeDateTime(DateTime dateTime) =>
        // The very first day has none before it.
        (dateTime.TimeOfDay < DayStart && dateTime.Date > DateTime.MinValue ? dateTime - DayStart : dateTime).Date;

    /// <summary>The name of a day: "2024-02-29".</summary>
    public static string GetNormalizedDateKey(DateTime dateTime) =>
        NormalizeDateTime(dateTime).ToString(DateKeyForm, CultureInfo.InvariantCulture);

    /// <returns>15:00 of that day.</returns>
    /// <exception cref="FormatException">This is no day's name.</exception>
    public static DateTime GetDateTimeFromDateKey(string dateKey) =>
        DateTime.ParseExact(dateKey, DateKeyForm, CultureInfo.InvariantCulture).AddHours(15);

    /// <summary>The stamps on the current card.</summary>
    public static int GetStampCount() => Cards.LastOrDefault()?.Stamps.Count() ?? 0;

    /// <summary>The stamps on all cards. Every card but the current one counts as full.</summary>
    public static int GetAllStampCount() => GetStampCount() + GameConsts.MaxStampsPerCard * Math.Max(Cards.Count - 1, 0);

    public static void AddStampCard(long trainerId) => Cards.Add(new() { TrainerId = trainerId });

    /// <summary>Stamps the next cell of the current card. Without a card, or when it is full, nothing happens.</summary>
    public static void AddStampedDateTime(DateTime dateTime)
    {
        if (Cards.LastOrDefault() is not { } card || Array.Find(card.StampDatas, stamp => !stamp.IsStamped) is not { } stamp) return;
        stamp.TrainingDateTime = dateTime;
        stamp.StampIcon = TrainingResultStampIconUtil.GetRandomStampIcon(card.TrainerId);
        if (card.IsCompleted) card.SignNo = Chance.Between(1, 4);
    }

    /// <param name="stampCardIndex">-1 is the current card, -2 the one before.</param>
    /// <returns>The last stamp on the card; none when it has none, or when there is no such card.</returns>
    public static StampData? GetLastStampData(int stampCardIndex) => CardAt(stampCardIndex)?.Stamps.LastOrDefault();

    /// <summary>The day within the current card, from 1 to 10. On the day that completed a card it stays 10.</summary>
    public static int GetTrainingDayCount() =>
        Cards.Count > 1 && GetStampCount() == 0 && IsTrainingCompleteToday() ? GameConsts.MaxStampsPerCard : GetTrainingDayCountForHome();

    /// <summary>The day within the current card, from 1 to 10. A new card begins with 1 at once.</summary>
    public static int GetTrainingDayCountForHome()
    {
        string today = TodayKey;
        int earlier = Cards.LastOrDefault()?.Stamps.Count(stamp => GetNormalizedDateKey(stamp.TrainingDateTime) != today) ?? 0;
        return Math.Min(earlier + 1, GameConsts.MaxStampsPerCard);
    }

    /// <summary>How many days in a row end with the last stamp of a card, on that card.</summary>
    /// <param name="baseDateTime">A day by which the streak must not be broken: the last stamp is from that day or the one before.</param>
    public static int GetTrainingContinuedCount(int cardIndex, DateTime? baseDateTime)
    {
        DateTime[] days = [.. CardAt(cardIndex)?.Stamps.Select(stamp => NormalizeDateTime(stamp.TrainingDateTime)) ?? []];
        if (days.Length == 0 || (baseDateTime is { } end && (NormalizeDateTime(end) - days[^1]).Days > 1)) return 0;
        int count = 1;
        while (count < days.Length && (days[^count] - days[^(count + 1)]).Days <= 1) count++;
        return count;
    }

    /// <summary>How many days in a row the player has trained until now, on all cards.</summary>
    public static int GetAllTrainingContinuedCount()
    {
        var end = WallClock.Now;
        int total = 0;
        for (int i = Cards.Count - 1; i >= 0; i--)
        {
            int count = GetTrainingContinuedCount(i, end);
            total += count;
            // The streak goes on before this card only when it fills the card; the current one may still be empty.
            if (count < (i == Cards.Count - 1 ? GetStampCount() : GameConsts.MaxStampsPerCard)) break;
            if (count > 0) end = Cards[i].Stamps.First().TrainingDateTime;
        }
        return total;
    }

    public static DateTime? GetLastTrainingDate() => Cards.SelectMany(card => card.Stamps).LastOrDefault()?.TrainingDateTime;

    public static string? GetLastTrainingDateKey() => GetLastTrainingDate() is { } date ? GetNormalizedDateKey(date) : null;

    public static bool IsTrainingCompleteToday() => GetLastTrainingDateKey() == TodayKey;

    /// <summary>Whether a new card, and with it perhaps a new trainer, waits for its first day.</summary>
    public static bool IsFirstDayOfTrainerChanged() =>
        GetLastTrainingDateKey() is { } last && last != TodayKey && GetTrainingDayCount() == 1;

    /// <summary>Tells the makers of the game how long the current card's streak is.</summary>
    [Conditional("DEBUG")]
    public static void OutputLog() => Log.Info($"トレーニング継続日数: {GetTrainingContinuedCount(-1, null)}");

    static StampCardData? CardAt(int index) => Cards.ElementAtOrDefault(index < 0 ? index + Cards.Count : index);
}
