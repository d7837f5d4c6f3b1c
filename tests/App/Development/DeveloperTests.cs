/*
 * Checks the developer's tools that change a player's record: added training days, awards made
 * due, and a record set aside and put back. The tests work on the shared Data through
 * GameDataUtil, DebugRecord and RecordAside. Where something has to outlast Restart, Data.Save
 * comes first.
 */
using Vemlo;

namespace Tests.App.Development;

/// <summary>What testers do to a record before they look at a screen.</summary>
public sealed class DeveloperTests : SmallGame
{
    [Fact]
    public void Added_days_end_today_go_over_to_the_next_card_and_leave_no_day_with_two_stamps()
    {
        GameDataUtil.AddStampCard(1);
        for (int ago = 7; ago >= 0; ago--) GameDataUtil.AddStampedDateTime(Now.AddDays(-ago));
        DebugRecord.AddDays(3, trainer: 2);
        var cards = Data.StampCardDatas;
        // Eight stamps and three more make eleven, one more than the first card takes, so the last
        // lands on a card of trainer 2. Eleven days in a row out of eleven stamps leave none for a
        // second stamp on one day.
        Assert.Equal((2, 2, 11, 11), (cards.Count, (int)cards[1].TrainerId, GameDataUtil.GetAllStampCount(), GameDataUtil.GetAllTrainingContinuedCount()));
        Assert.InRange(cards[0].SignNo, 1, 4);
        Assert.True(GameDataUtil.IsTrainingCompleteToday());
        Assert.Throws<ArgumentOutOfRangeException>(() => DebugRecord.AddDays(-1, 1));
    }

    [Fact]
    public void Days_can_be_added_after_every_award_was_made_due()
    {
        GameDataUtil.DebugAllAward();
        DebugRecord.AddDays(3, trainer: 2);
        Assert.Equal(3, GameDataUtil.GetAllTrainingContinuedCount());
    }

    [Fact]
    public async Task Awards_that_were_only_looked_at_are_due_again_after_a_restart()
    {
        var facts = Facts().ToImmutableBuilder();
        // With a threshold of 0 the award is due before anything was shared.
        facts.ReplaceAll<Award>([new(4, "Shared", TypeId: (int)AwardType.ShareCount, Value: 0)]);
        Ship(facts.Build());
        Data.Save();
        var look = DebugRecord.Rows.Single(row => row.Text == "Awards that are due");
        Assert.EndsWith("4: Shared", await look.RunWith(""));
        Restart();
        Assert.EndsWith("4: Shared", await look.RunWith(""));
    }

    [Fact]
    public void The_players_own_record_comes_back_whatever_was_tried_with_it()
    {
        (Data.Name, Data.MuscleCoin) = ("ひなた", 70);
        Data.Save();
        RecordAside.Keep();
        DebugRecord.AddDays(1, 1);
        Data.Name = "test";
        Data.Save();
        // The scene opens again, after a restart too.
        Restart();
        // The record is now the tried one, named "test"; this call must not put it in place of the
        // one kept before.
        RecordAside.Keep();
        Assert.True(RecordAside.PutBack());
        Assert.Equal(("ひなた", 70), (Data.Name, Data.MuscleCoin));

        // He goes on playing, and weeks later the scene opens once more.
        Data.MuscleCoin = 900;
        Data.Save();
        Restart();
        // PutBack has used up the earlier copy, so this call keeps the 900 coins. Otherwise the 70
        // would come back.
        RecordAside.Keep();
        Assert.True(RecordAside.PutBack());
        Assert.Equal(900, Data.MuscleCoin);
    }
}
