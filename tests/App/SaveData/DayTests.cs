/*
 * Checks how stamped times become days, streaks and full cards. The tests add cards and stamps
 * through GameDataUtil, some of them by way of Fill, and read the counts back relative to the time
 * in Now. The journey test also lets go of the set clock and changes the time zone of the whole
 * process, so it has to bring the zone back at its end.
 */
using System.Globalization;
using Vemlo;

namespace Tests.App.SaveData;

public sealed class DayTests : SmallGame
{
    [Theory]
    [InlineData("2024-03-01 03:59", "2024-02-29")]
    [InlineData("2024-03-01 04:00", "2024-03-01")]
    [InlineData("2024-01-01 02:00", "2023-12-31")]
    [InlineData("0001-01-01 00:00", "0001-01-01")]
    public void A_day_begins_at_four(string time, string key)
    {
        var culture = CultureInfo.CurrentCulture;
        try
        {
            // The year 2567 in Bangkok.
            CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("th-TH");
            // The key needs the Gregorian year whatever the culture: 2024, not 2567. Going back
            // four hours from the first moment of year 1 would leave the range of DateTime, so
            // that day keeps its own key.
            Assert.Equal(key, GameDataUtil.GetNormalizedDateKey(DateTime.Parse(time, CultureInfo.InvariantCulture)));
            // The way back gives 15:00 of the day, not the time that went in.
            Assert.Equal(DateTime.Parse(key, CultureInfo.InvariantCulture).AddHours(15), GameDataUtil.GetDateTimeFromDateKey(key));
        }
        finally
        {
            CultureInfo.CurrentCulture = culture;
        }
    }

    /// <summary>Today is the 10th. Cards are separated by "|"; a card lists the days of its stamps.</summary>
    [Theory]
    [InlineData("", 1, 1, 0, 0, false)]
    [InlineData("|", 1, 1, 0, 0, false)]
    [InlineData("7 8 9", 4, 4, 3, 3, false)]
    [InlineData("7 8 9 10", 4, 4, 4, 4, false)]
    [InlineData("6 7 8", 4, 4, 0, 0, false)]
    [InlineData("4 5 8 9", 5, 5, 2, 2, false)]
    [InlineData("1 2 3 4 5 6 7 8 9 10", 10, 10, 10, 10, false)]
    [InlineData("1 2 3 4 5 6 7 8 9 10|", 10, 1, 0, 10, false)]
    [InlineData("0 1 2 3 4 5 6 7 8 9|", 1, 1, 0, 10, true)]
    [InlineData("-1 0 1 2 3 4 5 6 7 8|9 10", 2, 2, 2, 12, false)]
    [InlineData("-3 -1 0 1 2 3 4 5 6 7|8 9", 3, 3, 2, 11, false)]
    [InlineData("-2 -1 0 1 2 3 4 5 6 7|9 10", 2, 2, 2, 2, false)]
    [InlineData("-12 -11 -10 -9 -8 -7 -6 -5 -4 -3|-2 -1 0 1 2 3 4 5 6 7|8 9 10", 3, 3, 3, 23, false)]
    public void Stamps_tell_the_day_and_the_streak(string cards, int day, int dayAtHome, int streakOfCard, int streak, bool isFirstDay)
    {
        // Splitting an empty text still gives one part, so Fill would add an empty card. The first
        // row is about a player who has no card at all.
        if (cards != "") Fill(cards);
        // Until today is stamped the day is one more than the card's stamps: "7 8 9" and "7 8 9
        // 10" both give 4. When today's stamp has filled a card and the next one lies ready, the
        // first count stays at 10 while the one for home is already 1.
        Assert.Equal((day, dayAtHome), (GameDataUtil.GetTrainingDayCount(), GameDataUtil.GetTrainingDayCountForHome()));
        // With -1 the count covers the last card alone, so a fresh card gives 0 even in the middle
        // of a streak.
        Assert.Equal(streakOfCard, GameDataUtil.GetTrainingContinuedCount(-1, Now));
        // This count runs on across cards: "-3 -1 0 1 2 3 4 5 6 7|8 9" gives 11, from -1 to 9.
        // Today may still lack its stamp, but a missing yesterday ends the streak, as in "6 7 8".
        Assert.Equal(streak, GameDataUtil.GetAllTrainingContinuedCount());
        Assert.Equal(isFirstDay, GameDataUtil.IsFirstDayOfTrainerChanged());
    }

    [Fact]
    public void A_journey_around_the_world_breaks_no_streak()
    {
        string? home = Environment.GetEnvironmentVariable("TZ");
        try
        {
            Live("Asia/Tokyo");
            GameDataUtil.AddStampCard(1);
            // In turn in the morning and in the evening: in New York these would be other days.
            for (int i = 0; i < 5; i++) GameDataUtil.AddStampedDateTime(Now.Date.AddDays(i - 4).AddHours(i % 2 == 0 ? 9 : 22));
            Data.Save();
            Live("America/New_York");
            Restart();
            // Stamps must keep the clock time of the place where they were made. Converted to New
            // York, 9:00 in Tokyo would be 19:00 of the day before, and the days would have gaps.
            Assert.Equal(5, GameDataUtil.GetAllTrainingContinuedCount());

            // He flies on while the game runs, and his system's own file of the new zone is like none of those that .NET compares it with.
            WallClock.Set(null);
            // New York is 5 hours behind UTC in winter and 4 in summer; the range allows for both.
            // WallClock may take a while to follow the zone, hence the wait.
            Assert.True(SpinWait.SpinUntil(static () => (WallClock.Now - DateTime.UtcNow).TotalHours is > -5.1 and < -3.9, 10_000));
            string own = Path.Combine(Folder, "localtime");
            File.WriteAllBytes(own, [.. File.ReadAllBytes("/usr/share/zoneinfo/Asia/Tokyo"), (byte)'\n']);
            // Unlike Live, this clears no cached zone: WallClock has to notice the change by
            // itself.
            Environment.SetEnvironmentVariable("TZ", own);
            long before = GC.GetAllocatedBytesForCurrentThread();
            Assert.True(SpinWait.SpinUntil(static () => (WallClock.Now - DateTime.UtcNow).TotalHours > 8, 10_000));
            // To compare them all takes much memory, and longer than a frame: the game's own thread never does it.
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 100_000);
        }
        finally
        {
            Live(home);
            WallClock.Set(null);
            // Tests that run later would read a foreign time if the clock hadn't come home yet.
            SpinWait.SpinUntil(static () => (WallClock.Now - DateTime.Now).Duration().TotalMinutes < 1, 10_000);
        }

        static void Live(string? zone)
        {
            Environment.SetEnvironmentVariable("TZ", zone);
            // .NET keeps the local zone that it has once read, so a new TZ has no effect on it
            // until the cache is cleared.
            TimeZoneInfo.ClearCachedData();
        }
    }

    [Fact]
    public void A_card_takes_ten_stamps_and_then_a_sign()
    {
        // There is no card yet, so this stamp is lost. Of the 13 stamps in this test the total at
        // the end counts 11.
        GameDataUtil.AddStampedDateTime(Now);
        GameDataUtil.AddStampCard(3);
        for (int i = 0; i < 9; i++) GameDataUtil.AddStampedDateTime(Now.AddDays(i));
        Assert.Equal(0, Data.StampCardDatas[0].SignNo);
        GameDataUtil.AddStampedDateTime(Now.AddDays(9));
        // The card is full: the eleventh stamp is dropped, and the last training date stays that
        // of the tenth.
        GameDataUtil.AddStampedDateTime(Now.AddDays(10));
        Assert.InRange(Data.StampCardDatas[0].SignNo, 1, 4);
        Assert.Equal(Now.AddDays(9), GameDataUtil.GetLastTrainingDate());
        GameDataUtil.AddStampCard(1);
        GameDataUtil.AddStampedDateTime(Now.AddDays(10));
        Assert.Equal(11, GameDataUtil.GetAllStampCount());
    }

    [Theory]
    [InlineData(3, TrainingResultStampIcon.Rovin)]
    [InlineData(5, null)]
    public void One_stamp_in_ten_shows_the_trainer(long trainer, TrainingResultStampIcon? own)
    {
        var drawn = Enumerable.Range(0, 10_000)
            .CountBy(_ => TrainingResultStampIconUtil.GetRandomStampIcon(trainer)).ToDictionary();
        // A trainer's own icon takes about 1000 draws and leaves 9000 / 4 = 2250 for each of the
        // four others; without one each gets 10000 / 4 = 2500. The range has room for both.
        for (int i = 1; i <= 4; i++) Assert.InRange(drawn[(TrainingResultStampIcon)i], 2100, 2700);
        if (own != null) Assert.InRange(drawn[own.Value], 850, 1150);
        Assert.Equal(own == null ? 4 : 5, drawn.Count);
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(5, 5)]
    [InlineData(12, 10)]
    public void The_makers_can_go_to_any_day(int wanted, int day)
    {
        Fill("1 2 3 4 5 6 7 8 9 10|");
        // A card has ten days, so a wish for day 12 ends at 10.
        GameDataUtil.DebugSetDayCount(wanted);
        Assert.Equal(day, GameDataUtil.GetTrainingDayCount());
    }

    /// <summary>
    /// Day 1 is January 1st, 2024, and 0 or less falls in December. At 20:00 a stamp is far from
    /// the change of day at four. A card without days is still added, which is how "|" at the end
    /// makes a fresh one.
    /// </summary>
    static void Fill(string cards)
    {
        foreach (string card in cards.Split('|'))
        {
            GameDataUtil.AddStampCard(1);
            foreach (string day in card.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                GameDataUtil.AddStampedDateTime(new DateTime(2023, 12, 31, 20, 0, 0).AddDays(int.Parse(day)));
        }
    }
}
