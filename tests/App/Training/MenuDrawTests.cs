/*
 * The drawing of a day's menu is tested, from the weights of single exercises to whole menus and
 * the player's settings. Menus generates one menu after another and Drawn takes the exercises from
 * the programs between the two stretches. Draws are random, so rules are checked on many menus
 * instead of comparing one with a fixed result. Settings are read at each draw and must be in Data
 * before the menus are enumerated, since Menus draws only when the next one is asked for.
 */
using Vemlo;

namespace Tests.App.Training;

public sealed class MenuDrawTests : SmallGame
{
    /// <summary>The expected weights were worked out apart from the game.</summary>
    [Fact]
    public void Weights_follow_the_chart_and_the_settings()
    {
        TrainingAnimation[] rows =
        [
            new(101, Arm: true, SelectionWeight: 1), new(102, Arm: true, Trunk: true, SelectionWeight: 1),
            new(103, Leg: true, SelectionWeight: 2), new(104, Abs: true, SelectionWeight: 1),
            new(105, Abs: true, Trunk: true, SelectionWeight: 1), new(106, Arm: true, SelectionWeight: 1),
        ];
        Data.ArmDifficulty = TrainingPartDifficulty.Hard;
        Data.LegDifficulty = TrainingPartDifficulty.Easy;
        Data.SpineDifficulty = TrainingPartDifficulty.None;
        // The factors are given here and not taken from the game's data, so the expected weights
        // hold whatever the game is set to.
        var weights = new ExerciseWeights(rows, Data, new()
        {
            TrainingPartsAnimationVarietyFactor = .5f, TrainingAnimationProbabilityAverageFactor = .5f, TrainingLegWeightMultiplier = 1.5f,
            TrainingAbsWeightMultiplier = .5f, TrainingAnimationHateFactor = 1,
        });
        var parts = weights.Parts.ToDictionary(part => part.Value, part => part.Weight);
        // The back is set to None and no row works it, so it gets no entry at all.
        Assert.Equal(4, parts.Count);
        Assert.Equal(.5f, parts[TrainingProgramBodyParts.Abs], 1e-5f);
        // The numbers agree with this reckoning: three arm exercises against two per part on
        // average give 1.5, the variety factor of .5 brings that to 1.25, and the hard level
        // multiplies it by 1.5. For the legs it is .75, times 1.5 for their multiplier, times .5
        // for the easy level.
        Assert.Equal(1.875f, parts[TrainingProgramBodyParts.Arm], 1e-5f);
        Assert.Equal(.5625f, parts[TrainingProgramBodyParts.Leg], 1e-5f);
        Assert.Equal(1, parts[TrainingProgramBodyParts.Trunk], 1e-5f);
        // The first and the last row differ in nothing but their id and therefore weigh the same.
        float[] expected = [1.275f, .852273f, .787037f, 1.791667f, .930556f, 1.275f];
        Assert.All(weights.Trainings.Zip(expected), pair => Assert.Equal(pair.Second, pair.First.Weight, 1e-5f));
    }

    /// <summary>Multipliers of 0 and parts without exercises leave nothing to divide by.</summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 0)]
    public void Weights_are_always_numbers(float leg, float abs)
    {
        TrainingAnimation[] rows = [new(1, Leg: true, SelectionWeight: 1), new(2, Abs: true, SelectionWeight: 1), new(3)];
        var weights = new ExerciseWeights(rows, Data, new()
        {
            TrainingLegWeightMultiplier = leg, TrainingAbsWeightMultiplier = abs, TrainingAnimationProbabilityAverageFactor = 1,
        });
        // A weight may be 0 here; what must not come out is NaN or infinity from a division by
        // zero.
        Assert.All(weights.Parts, part => Assert.True(float.IsFinite(part.Weight)));
        Assert.All(weights.Trainings, training => Assert.True(float.IsFinite(training.Weight)));
    }

    [Theory]
    [InlineData(TrainingDifficulty.Easy, new[] { 4 })]
    [InlineData(TrainingDifficulty.Normal, new[] { 5 })]
    [InlineData(TrainingDifficulty.Hard, new[] { 6, 7, 8 })]
    public void A_day_has_its_number_of_programs_between_two_stretches(TrainingDifficulty difficulty, int[] counts)
    {
        // The counts include both stretches, so a normal day has three programs of training. A
        // hard day varies, and sixty menus are drawn so that each of its lengths turns up.
        Data.TrainingDifficulty = difficulty;
        var met = new HashSet<int>();
        foreach (var menu in Menus(60))
        {
            met.Add(menu.Programs.Count);
            Assert.Equal((1001, 1002), (menu.Programs[0].MusicId, menu.Programs[^1].MusicId));
            Assert.All(menu.Programs.Skip(1).SkipLast(1), program => Assert.Equal(3, program.TrainingModels.Length));
            // No instructor leads twice before all five had their turn, and the same goes for the four songs.
            var instructors = menu.Programs.Take(5).Select(p => p.CharacterId).ToArray();
            // Distinct keeps the order, so both lists are equal only when nobody comes twice.
            Assert.Equal(instructors, instructors.Distinct());
            // A shorter day has fewer than four songs between the stretches, and Take then gives
            // just those.
            var songs = menu.Programs.Skip(1).SkipLast(1).Take(4).Select(p => p.MusicId).ToArray();
            Assert.Equal(songs, songs.Distinct());
            Assert.DoesNotContain(menu.Programs, program => program.MusicId == 99);
        }
        // Each expected length must have come up, and no other.
        Assert.Equal(counts, met.Order());
    }

    /// <summary>The songs ask for training, an exercise for the heart, and training again.</summary>
    [Theory]
    [InlineData(ExerciseFrequency.None, 0)]
    [InlineData(ExerciseFrequency.Low, 2)]
    [InlineData(ExerciseFrequency.Middle, 3)]
    [InlineData(ExerciseFrequency.High, 5)]
    [InlineData(ExerciseFrequency.All, 9)]
    public void The_player_decides_how_often_his_heart_gets_going(ExerciseFrequency frequency, int exercises)
    {
        Data.ExerciseFrequency = frequency;
        foreach (var menu in Menus(20))
        {
            // A normal day has three programs with three exercises each, nine places in all, so
            // All leaves no place for anything else.
            Assert.Equal(exercises, Drawn(menu).SelectMany(row => row).Count(row => row.TrainingType == TrainingType.Exercise));
            // Within one program no exercise comes twice.
            foreach (var program in Drawn(menu)) Assert.Equal(3, program.Distinct().Count());
        }
    }

    [Fact]
    public void Exercises_return_only_after_two_programs_while_there_are_others()
    {
        foreach (var menu in Menus(50))
        {
            // Only exercises for the heart are held to this; training may return sooner.
            var programs = Drawn(menu).Select(program => program.Where(row => row.TrainingType == TrainingType.Exercise)).ToArray();
            // Compares each program with the two before it, or with the single one there is when
            // it is the second.
            for (int i = 1; i < programs.Length; i++)
                Assert.Empty(programs[i].Intersect(programs.Take(i).TakeLast(2).SelectMany(rows => rows)));
        }
    }

    [Fact]
    public void The_chart_leaves_out_what_the_player_cannot_do()
    {
        Data.SmallRoomMode = TrainingChartSmallRoomMode.On;
        Data.LegDifficulty = TrainingPartDifficulty.None;
        // Legs set to None rule out each row that works them, even one that works another part
        // too, and the small room rules out rows that need a large space.
        foreach (var row in Menus(50).SelectMany(Drawn).SelectMany(rows => rows)) Assert.False(row.Leg || row.LargeSpaceRequired, $"{row}");
    }

    /// <summary>Training is drawn by the part it works, so the chart's dialog must not count on a row that works none.</summary>
    [Fact]
    public void Training_that_works_nothing_is_no_choice()
    {
        // The first row names no part and is removed, while the other two stay as long as no part
        // is left out.
        var rows = TrainingModel.RemoveNonePartTraining([new(1), new(2, Arm: true), new(3, Arm: true, Leg: true)], Data);
        Assert.Equal([2, 3], rows.Select(row => row.Id));
        Data.LegDifficulty = TrainingPartDifficulty.None;
        // Row 3 also works the arms, but a single part the player has left out is enough to remove
        // it.
        Assert.Equal([2], TrainingModel.RemoveNonePartTraining(rows, Data).Select(row => row.Id));
    }

    [Fact]
    public void Favourites_and_the_fixed_instructor_are_kept_to_when_they_can()
    {
        Data.InstructorBatchSetting = InstructorBatchSetting.Favorite;
        Data.MusicBatchSetting = MusicBatchSetting.Favorite;
        // Not owned, or no song to choose: as if there were no favourite.
        Data.FavoriteCharacter(77, true);
        Data.FavoriteMusic(1001, true);
        // Five different instructors in five programs show that the draw went on as usual.
        Assert.Equal(5, Menus(1).Single().Programs.Select(p => p.CharacterId).Distinct().Count());
        Data.FavoriteCharacter(9, true);
        Data.FavoriteMusic(3, true);
        // Usable favourites count although the unusable ones are still in the list. The instructor
        // leads the stretches as well, but these keep their own songs and are left out of the
        // check below.
        Assert.All(Menus(1).Single().Programs, program => Assert.Equal(9, program.CharacterId));
        Assert.All(Menus(1).Single().Programs.Skip(1).SkipLast(1), program => Assert.Equal(3, program.MusicId));
        Data.InstructorBatchSetting = InstructorBatchSetting.Fixed;
        Data.FixedInstructorCharacterId = 24;
        // Favourite 9 is still set, but with the Fixed setting only the fixed instructor counts.
        Assert.All(Menus(1).Single().Programs, program => Assert.Equal(24, program.CharacterId));
        // An update took him out of the game.
        Data.FixedInstructorCharacterId = 1234;
        // An id that no instructor has is passed over, and all five take their turns again.
        Assert.Equal(5, Menus(1).Single().Programs.Select(p => p.CharacterId).Distinct().Count());
    }

    [Fact]
    public void A_menu_that_cannot_be_drawn_leaves_the_old_one()
    {
        var menu = Menus(1).Single();
        // Copied into an array now, so that the comparison at the end isn't made with the menu's
        // later state.
        var before = Drawn(menu).SelectMany(rows => rows).ToArray();
        var facts = Facts().ToImmutableBuilder();
        // A single exercise is left, too few for a program of three different ones, so the draw
        // has to fail.
        facts.ReplaceAll<TrainingAnimation>([new(31, 3)]);
        Ship(facts.Build());
        Assert.Throws<InvalidOperationException>(Data.GenerateTrainingMenu);
        Assert.Same(menu, Data.TrainingMenu);
        long song = menu.Programs[1].MusicId;
        // Picks a song other than the present one, so that there is really something to change.
        // When this fails, both the song and the exercises must be as before.
        Assert.Throws<InvalidOperationException>(() => menu.SetMusic(1, song == 3 ? 17 : 3));
        Assert.Equal(song, menu.Programs[1].MusicId);
        Assert.Equal(before, Drawn(menu).SelectMany(rows => rows));
    }

    /// <summary>The sum of many small weights is rounded differently than their steps.</summary>
    [Fact]
    public void A_draw_always_finds_something_that_has_weight()
    {
        // Entries without weight stand at both ends, so a draw that slipped past the first or last
        // step through rounding would return 0 or 201.
        Weighted<int>[] choice = [new(0, 0), .. Enumerable.Range(1, 200).Select(i => new Weighted<int>(i, .1f / i)), new(201, 0)];
        for (int i = 0; i < 20_000; i++) Assert.InRange(Weighted<int>.Draw(choice), 1, 200);
        // When nothing has weight, the first entry is taken.
        Assert.Equal(5, Weighted<int>.Draw([new(5, 0), new(6, 0)]));
    }

    /// <summary>
    /// Draws each menu only when it is asked for, and by then Data.TrainingMenu has been replaced
    /// by the new one.
    /// </summary>
    static IEnumerable<TrainingMenu> Menus(int count)
    {
        for (int i = 0; i < count; i++)
        {
            Data.GenerateTrainingMenu();
            yield return Data.TrainingMenu!;
        }
    }

    /// <summary>
    /// One array of exercises for each program of the day, without the stretches at either end.
    /// </summary>
    static TrainingAnimation[][] Drawn(TrainingMenu menu) =>
        [.. menu.Programs.Skip(1).SkipLast(1).Select(program => program.TrainingModels.Select(model => model.TrainingAnimation).ToArray())];
}
