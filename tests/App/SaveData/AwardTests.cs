/*
 * Checks when an award is due and how earned ones are kept. The first test builds one history of
 * training and asks IsAchieved about a single award; the second ships a small award table and
 * takes it through CheckAllNewAchievement, a save and a restart. Both write their numbers straight
 * into the record in Data, so no program has to be played.
 */
using Vemlo;

namespace Tests.App.SaveData;

public sealed class AwardTests : SmallGame
{
    /// <summary>The player trained 1.5 hours on twelve days in a row, legs 7 times, always with instructor 15, and shared twice.</summary>
    [Theory]
    [InlineData(AwardType.TrainingDays, null, 12, true)]
    [InlineData(AwardType.TrainingDays, null, 13, false)]
    [InlineData(AwardType.TrainingDays, null, null, false)]
    [InlineData(AwardType.TrainingContinuous, null, 12, true)]
    [InlineData(AwardType.TrainingContinuous, null, 13, false)]
    [InlineData(AwardType.TrainingTime, null, 1, true)]
    [InlineData(AwardType.TrainingTime, null, 2, false)]
    [InlineData(AwardType.InstructorComplete, null, null, false)]
    [InlineData(AwardType.SongComplete, null, null, true)]
    [InlineData(AwardType.TrainerStampCardCount, 1, 1, true)]
    [InlineData(AwardType.TrainerStampCardCount, 1, 2, false)]
    [InlineData(AwardType.TrainerStampCardCount, 2, 1, false)]
    [InlineData(AwardType.TrainerStampCardCount, null, 1, false)]
    [InlineData(AwardType.BodyPartTrainingCount, 2, 7, true)]
    [InlineData(AwardType.BodyPartTrainingCount, 2, 8, false)]
    [InlineData(AwardType.BodyPartTrainingCount, 99, 0, false)]
    [InlineData(AwardType.ShareCount, null, 2, true)]
    [InlineData(AwardType.ShareCount, null, 3, false)]
    [InlineData(AwardType.InstructorTrainingCount, 15, 30, true)]
    [InlineData(AwardType.InstructorTrainingCount, 9, 1, false)]
    [InlineData(AwardType.InstructorTrainingCount, null, 0, false)]
    [InlineData((AwardType)10, null, 0, false)]
    public void Awards_are_due_when_their_condition_holds(AwardType type, int? target, int? value, bool isDue)
    {
        // Twelve stamps, the oldest first and the last one today. The first card takes the ten
        // from i = 11 to i = 2, the second only two. An award for one card is due and one for two
        // isn't, so a card counts only when it is full.
        for (int i = 11; i >= 0; i--)
        {
            if (i is 11 or 1) GameDataUtil.AddStampCard(1);
            GameDataUtil.AddStampedDateTime(Now.AddDays(-i));
        }
        var counts = Data.TrainingData;
        // In seconds: 5400 / 3600 = 1.5 hours, enough for an award of 1 hour but not for one of 2.
        counts.TrainingTime = 5400;
        counts.BodyPartsTrainingCount[2] = 7;
        counts.InstructorTrainingCount[15] = 30;
        // With a count for each song in the record SongComplete holds, while InstructorComplete
        // fails because only instructor 15 was given one. The keys are copied first, since the
        // loop writes to the collection they come from.
        foreach (long song in counts.MusicTrainingCount.Keys.ToArray()) counts.MusicTrainingCount[song] = 1;
        Data.ShareCount = 2;
        Assert.Equal(isDue, Data.AwardModel.IsAchieved(new(1, TypeId: (int)type, TargetId: target, Value: value)));
    }

    [Fact]
    public void Awards_are_earned_once_in_the_order_of_their_ids_and_kept()
    {
        var facts = Facts().ToImmutableBuilder();
        // The second one is of a kind that this game doesn't know. It must not keep the others from being announced.
        facts.ReplaceAll<Award>(
        [
            new(4, TypeId: 1, Value: 0), new(3, TypeId: 77, Value: 0), new(2, TypeId: 8, Value: 0, OrderNum: 9), new(5, TypeId: 8, Value: 1),
        ]);
        Ship(facts.Build());
        var model = Data.AwardModel;
        // Asking with isApply false must book nothing, or the next call wouldn't find the same two
        // again. Award 2 comes first although its OrderNum is 9.
        Assert.Equal([2, 4], model.CheckAllNewAchievement(isApply: false).Select(a => a.Id));
        Assert.Equal([2, 4], model.CheckAllNewAchievement(isApply: true).Select(a => a.Id));
        Data.Save();
        Restart();
        Assert.Equal([2, 4], Data.AwardModel.AcquiredAwardIds);
        Assert.Equal(Now, Data.AwardModel.AcquiredAwardTimes[2]);
        Data.ShareCount++;
        // Award 5 needs one share. Awards 2 and 4 still hold but were acquired before, so they
        // aren't reported again.
        Assert.Equal([5], Data.AwardModel.CheckAllNewAchievement(isApply: true).Select(a => a.Id));
    }
}
