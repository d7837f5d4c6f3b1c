/*
 * What a finished program adds to the player's record is checked here: experience, coins,
 * repetitions, times and counters. Most tests set the old values in Data, let Book draw a menu and
 * finish one program, and compare the result model with Data. A menu has to be generated before
 * Data.TrainingMenu can be used. The two later tests put their own exercises or times into the
 * menu, so that the sums can be worked out by hand.
 */
using Vemlo;

namespace Tests.App.Training;

public sealed class BookingTests : SmallGame
{
    /// <summary>Ranks begin at 0, 100 and 300 points. A step is rank:before→after/required.</summary>
    [Theory]
    [InlineData(0, 50, "1:0→50/100", .5f)]
    [InlineData(80, 130, "1:80→100/100 2:0→30/200", .15f)]
    [InlineData(280, 330, "2:180→200/200 3:200→200/0", 1)]
    [InlineData(330, 330, "3:200→200/0", 1)]
    public void Experience_moves_the_rank_until_the_last_one(int before, int after, string steps, float gauge)
    {
        // A program brings 50 points. From 80, the first 20 fill rank 1 and the other 30 begin
        // rank 2, which is 30 of 200 or .15. At 330 nothing more is added, and the last rank is
        // shown full with 0 required.
        Data.MuscleExp = before;
        var result = Book();
        Assert.Equal(after, Data.MuscleExp);
        var shown = result.RankProgresses.Select(s => $"{s.Rank}:{s.BeforeValue}→{s.AfterValue}/{s.RequiredValueForRankUp}");
        Assert.Equal(steps, string.Join(' ', shown));
        // At the last rank the progress only has to reach 1, so anything above is cut off.
        Assert.Equal(gauge, Math.Min(new MuscleRankModel(Data).NextRankProgress, 1), 1e-5f);
    }

    [Theory]
    [InlineData(0, 10)]
    [InlineData(9995, 4)]
    [InlineData(9999, 0)]
    public void The_purse_holds_9999_coins(int before, int gained)
    {
        // Of the usual 10 coins only 4 fit on top of 9995, and the result names what went into the
        // purse, not what was earned.
        Data.MuscleCoin = before;
        Assert.Equal(gained, Book().GetMuscleCoinValue);
        Assert.Equal(before + gained, Data.MuscleCoin);
    }

    /// <summary>Each of the three exercises has 28 keys after its demonstration: room for seven repetitions of two seconds.</summary>
    [Fact]
    public void What_was_done_is_counted_as_the_exercise_says()
    {
        TrainingAnimation[] rows =
        [
            new(201, 1, Leg: true, Abs: true, TrainingRecordType: TrainingRecordType.Count, RecordCountPerLoop: 2),
            new(202, 2, TrainingRecordType: TrainingRecordType.Time), new(203, 1, Leg: true),
        ];
        ExerciseClips[] exercises = [.. rows.Select(row => LayoutTests.Model(2, 2, 1.25f, 4, row: row))];
        Data.GenerateTrainingMenu();
        // The song 17 and the instructor 9 are fixed, so that their counters can be looked up
        // below.
        Data.TrainingMenu!.GenerateForDebug(17, 9, 1);
        var program = Data.TrainingMenu.CurrentProgram;
        program.SetTrainingModels([.. exercises.Select(exercise => exercise.Model)]);
        Booking.BookProgram(Data, program.BeatKeyAsset.CalculateActualKeySeconds(exercises));

        // Seven repetitions with two counts each make 14. The second exercise is measured in
        // seconds and gives 12, and the third has no way of recording and gives 0.
        Assert.Equal([14, 12, 0], program.ResultModel!.TrainingRecords.Select(record => record.TrainingProgressCount));
        Assert.Equal([12f, 12, 12], program.ResultModel.TrainingRecords.Select(record => record.TrainingSeconds));
        var counts = Data.TrainingData;
        Assert.Equal(36, counts.TrainingTime);
        // Two exercises work the legs and one of them the belly as well; the one that names no
        // part is counted under 6.
        Assert.Equal((2, 1, 1), (counts.BodyPartsTrainingCount[2], counts.BodyPartsTrainingCount[3], counts.BodyPartsTrainingCount[6]));
        Assert.Equal((1, 1, 14), (counts.InstructorTrainingCount[9], counts.MusicTrainingCount[17], counts.TrainingAnimationCount[201]));
    }

    [Fact]
    public void The_day_names_the_three_exercises_that_took_longest()
    {
        Data.GenerateTrainingMenu();
        var menu = Data.TrainingMenu!;
        FinishAllPrograms();
        // The first and the last program are stretches and are left out.
        var records = menu.Programs.Skip(1).SkipLast(1).SelectMany(program => program.ResultModel!.TrainingRecords).ToArray();
        // The ids run 1, 2, 3, 4 with 10, 11, 1 and 13 seconds. Exercise 3 comes to only 2 seconds
        // and is the one left out of the three longest.
        for (int i = 0; i < records.Length; i++)
            (records[i].TrainingAnimationId, records[i].TrainingSeconds) = (i % 4 + 1, i % 4 == 2 ? 1 : i % 4 + 10);
        var result = Data.GenerateTrainingResultModel();
        // Nine records: exercise 1 came three times, the others twice.
        Assert.Equal([(1, 30), (4, 26), (2, 22)], result.CalculateTrainingTimeMapUntilThird());
        // Five programs at 50 points each, so the stretches count as well.
        Assert.Equal(250, result.GetMuscleExp);
        var last = menu.Programs[3].TrainingModels[0].TrainingAnimation.Id;
        Assert.Equal(last, result.FindTrainingModel(last).Model!.TrainingAnimation.Id);
        Assert.Null(result.FindTrainingModel(999).Program);
    }

    static TrainingProgramResultModel Book()
    {
        Data.GenerateTrainingMenu();
        return FinishProgram();
    }
}
