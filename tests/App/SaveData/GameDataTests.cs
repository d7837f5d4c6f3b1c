/*
 * Checks that the player's record keeps its written form and survives restarts, changes of the
 * game's content and updates from older versions. The tests change Data, then call Restart or read
 * the stored text in Preferences to see what was really saved. Ship swaps the game's tables, by
 * which a test takes a song or a character away from a record that still refers to it.
 */
using System.Text;
using Vemlo;
using Vemlo.Tables;

namespace Tests.App.SaveData;

public sealed class GameDataTests : SmallGame
{
    [Fact]
    public void A_new_record_is_written_as_it_always_was()
    {
        const string Expected =
            """
            {"_version":1,"_name":"さゆる","_goalText":"目標を記入しよう！","_trainingDifficulty":1,"_exerciseFrequency":2,
            "_armDifficulty":2,"_legDifficulty":2,"_absDifficulty":2,"_spineDifficulty":2,"_trunkDifficulty":2,"_smallRoomMode":0,
            "_favoritedMusicIds":[],"_favoritedCharacterIds":[],"_instructorBatchSetting":0,"_musicBatchSetting":0,
            "_fixedInstructorCharacterId":15,"_isHandsFreeMode":false,"_muscleExp":0,"_muscleCoin":0,"_shareCount":0,
            "_stampCardDatas":[{"StampDatas":[{"_trainingDateTime":638398044000000000,"No":1,"StampIcon":ICON},
            {"_trainingDateTime":0,"No":2,"StampIcon":0},{"_trainingDateTime":0,"No":3,"StampIcon":0},
            {"_trainingDateTime":0,"No":4,"StampIcon":0},{"_trainingDateTime":0,"No":5,"StampIcon":0},
            {"_trainingDateTime":0,"No":6,"StampIcon":0},{"_trainingDateTime":0,"No":7,"StampIcon":0},
            {"_trainingDateTime":0,"No":8,"StampIcon":0},{"_trainingDateTime":0,"No":9,"StampIcon":0},
            {"_trainingDateTime":0,"No":10,"StampIcon":0}],"TrainerId":2,"SignNo":0}],
            "_trainingData":{"_trainingTime":0,"_bodyPartsTrainingCount":[{"Id":0,"Count":0},{"Id":1,"Count":0},{"Id":2,"Count":0},
            {"Id":3,"Count":0},{"Id":4,"Count":0},{"Id":5,"Count":0},{"Id":6,"Count":0},{"Id":7,"Count":0}],
            "_instructorTrainingCount":[{"Id":15,"Count":0}],"_musicTrainingCount":[{"Id":17,"Count":0}],
            "_trainingAnimationCount":[{"Id":1,"Count":0}]},"_awardModel":{"_acquiredAwardIds":[],"_acquiredAwardTimes":[]},
            "_unlockedMusicIds":[17,39,130,83,14,103,57,80,15,2,8,64,3,124,167,52],"_unlockedCharacterIds":[15,51,9,24,6],
            "_currentTrainerId":0,"_trainingMenu":{"_version":0,"_currentProgramIndex":0,"_programs":[],"_instructorCharacterIds":[],
            "_dateKey":"","_isStartedTrainingProgram":false,"_isTrainingResultDisplayed":false,"_isNextTrainerSelected":false},
            "_prevMuscleLoad":0}
            """;
        // With one character, one song and one exercise each of their lists of counts has a single
        // entry, which keeps the expected text short.
        Ship(new(new CharacterTable([new(15)]), new MusicTable([new(17)]), new TrainingAnimationTable([new(1)])));
        GameDataUtil.AddStampCard(2);
        GameDataUtil.AddStampedDateTime(new(2024, 1, 2, 15, 0, 0));
        // The icon of a stamp is drawn at random, so it is read from the record and put in the
        // place of ICON.
        string icon = $"{(int)Data.StampCardDatas[0].StampDatas[0].StampIcon}";
        // The line breaks of the expected text are only there for reading. The comparison covers
        // the order of the fields as well as their values, so a renamed or moved field fails here.
        Assert.Equal(Expected.Replace("\n", "").Replace("ICON", icon), Encoding.UTF8.GetString(RecordJson.Write(Data)));
    }

    [Fact]
    public void Everything_changed_comes_back_after_a_restart()
    {
        Data.UpdateTrainer(new(2));
        Data.FavoriteMusic(7, true);
        // Marking song 7 twice must not list it twice: a single removal below has to leave only 9.
        Data.FavoriteMusic(7, true);
        Data.FavoriteMusic(9, true);
        Data.FavoriteMusic(7, false);
        Data.UnlockCharacter(77);
        Data.SetBodyPartsDifficulty(TrainingProgramBodyParts.Spine, TrainingPartDifficulty.Hard);
        Data.SetBodyPartsDifficulty(TrainingProgramBodyParts.Stretch, TrainingPartDifficulty.None);
        Data.GenerateTrainingMenu();
        Data.TrainingMenu!.StartTrainingProgram();
        // Copied into an array now, so that the comparison after the restart is with the menu as
        // it was.
        var exercises = Data.TrainingMenu.Programs.SelectMany(p => p.TrainingModels).Select(m => m.TrainingAnimation.Id).ToArray();
        // The test never calls Save itself. It relies on the calls above to have written
        // everything that the restart should find.
        FinishProgram();

        Restart();
        // The record holds just the trainer's id. LoadCharacter finds the trainer and his
        // character by it, and gives false when none has been chosen, as after Initialize below.
        Assert.True(Data.LoadCharacter());
        Assert.Equal((2, 51), (Data.CurrentTrainer!.Id, Data.CurrentCharacter!.Id));
        Assert.Equal([9], Data.FavoritedMusicIds);
        Assert.Equal([15, 51, 9, 24, 6, 77], Data.UnlockedCharacterIds);
        // Unlocking 77 must change the player's list only. If the record shared the list of
        // defaults, each new player would start with 77 too.
        Assert.Equal([15, 51, 9, 24, 6], GameConsts.DefaultUnlockedCharacterIds);
        Assert.Equal((TrainingPartDifficulty.Hard, TrainingPartDifficulty.Normal), (Data.SpineDifficulty, Data.TrunkDifficulty));
        Assert.Equal(exercises, Data.TrainingMenu!.Programs.SelectMany(p => p.TrainingModels).Select(m => m.TrainingAnimation.Id));
        // The number counts from one: the first program is finished and the second is current.
        Assert.Equal((2, TrainingMenu.MenuState.Started), (Data.TrainingMenu.CurrentProgramNum, TrainingMenu.GetMenuState()));
        Assert.False(Data.TrainingMenu.AllProgramsFinished);
        // The first program was a stretch of 30 seconds.
        Assert.Equal((1, 30), (Data.TrainingData.BodyPartsTrainingCount[(int)TrainingProgramBodyParts.Stretch], Data.TrainingData.TrainingTime));

        Data.Initialize();
        // Nothing is saved by hand between the two calls, so Initialize must have cleared the
        // stored record as well as the one in memory.
        Restart();
        Assert.False(Data.LoadCharacter());
        Assert.Equal((0, null, 0), (Data.MuscleCoin, Data.TrainingMenu, Data.FavoritedMusicIds.Length));
    }

    /// <summary>An update takes a song out of the game that stands in today's menu.</summary>
    [Fact]
    public void What_the_game_no_longer_has_costs_its_program_and_nothing_else()
    {
        Data.GenerateTrainingMenu();
        var menu = Data.TrainingMenu!;
        menu.StartTrainingProgram();
        menu.SetMusic(1, 39);
        menu.SetMusic(2, 17);
        // Places count from zero. After two finished programs the current one is at place 2, with
        // song 17. Song 3 stands behind it to show up if the place isn't corrected.
        menu.SetMusic(3, 3);
        FinishProgram();
        FinishProgram();
        int programs = menu.Programs.Count;

        var facts = Facts().ToImmutableBuilder();
        facts.Remove<Music>(39);
        Ship(facts.Build());
        Restart();
        // What the two finished programs earned stays, although one of them is about to be missing
        // from the menu.
        Assert.Equal((20, 100), (Data.MuscleCoin, Data.MuscleExp));
        Assert.Equal(programs - 1, Data.TrainingMenu!.Programs.Count);
        // The lost program stood before the current one, so the current place has to move from 2
        // to 1. Left at 2 it would point to song 3.
        Assert.Equal((17, TrainingMenu.MenuState.Started), (Data.TrainingMenu.CurrentProgram.MusicId, TrainingMenu.GetMenuState()));
    }

    [Fact]
    public void Whoever_has_left_the_game_is_neither_named_nor_asked_for()
    {
        var counts = Data.TrainingData.InstructorTrainingCount;
        // Instructor 9 is the only one left without a song. As long as he is in the game, he alone
        // keeps InstructorComplete from being due.
        foreach (int instructor in counts.Keys.Where(id => id != 9).ToArray()) counts[instructor] = 1;
        var facts = Facts().ToImmutableBuilder();
        facts.Remove<Character>(9);
        Ship(facts.Build());
        // The rows go by id. One for 9 would stand between 6 and 15 and push C6 out of the last
        // four.
        Assert.Equal(["C6　1曲", "C15　1曲", "C24　1曲", "C51　1曲"], RecordStatusPresenter.Rows().Select(row => row.Value).TakeLast(4));
        Assert.True(Data.AwardModel.IsAchieved(new(1, TypeId: (int)AwardType.InstructorComplete)));
    }

    /// <summary>A game killed between two saves would book the program again, or lose the stamp of the day.</summary>
    [Fact]
    public void A_program_is_booked_and_left_behind_in_one_save()
    {
        // Without a card the stamp of the day would have nowhere to go.
        GameDataUtil.AddStampCard(1);
        Data.GenerateTrainingMenu();
        Data.Save();
        string before = Preferences.Get(GameData.DataSaveKey, "");
        Booking.BookProgram(Data, Play());
        // Booking changes the record in memory only. Were it stored here, a game killed now would
        // start with the program booked but still current, and book it a second time.
        Assert.Equal(before, Preferences.Get(GameData.DataSaveKey, ""));
        FinishAllPrograms();
        string after = Preferences.Get(GameData.DataSaveKey, "");
        Data.GenerateTrainingResultModel();
        // The result page must have nothing left to save: the stamp and the finished menu were
        // stored together before it, which the restart confirms.
        Assert.Equal(after, Preferences.Get(GameData.DataSaveKey, ""));
        Restart();
        Assert.Equal((1, TrainingMenu.MenuState.Result), (GameDataUtil.GetStampCount(), TrainingMenu.GetMenuState()));
    }

    [Theory]
    [InlineData(0, 7)]
    [InlineData(1, 14)]
    [InlineData(2, 7)]
    public void Old_records_are_brought_up_to_date_once(int version, int count)
    {
        Data.Version = version;
        Data.TrainingData.TrainingAnimationCount[232] = 7;
        GameDataUpdateUtil.Update();
        // The second call finds version 2 and must change nothing. Otherwise the 14 that version 1
        // gets from its 7 would become 28.
        GameDataUpdateUtil.Update();
        Assert.Equal((2, count), (Data.Version, Data.TrainingData.TrainingAnimationCount[232]));
        Assert.False(Data.TrainingData.TrainingAnimationCount.ContainsKey(224));
        // Only a record that was brought up to date is stored; one already at version 2 causes no
        // save.
        Assert.Equal(version < 2, Preferences.Has(GameData.DataSaveKey));
    }
}
