/*
 * Short scripts are turned into talk tables, shipped in place of the game's talks and run by a
 * real TalkPlayPresenter. Follow does this for most tests and returns the message that the
 * commands lead to. Commands read and write the player's Data, so tests set it before calling
 * Follow and compare it afterwards. The question test ships its own rows, because it has to tap an
 * answer while the function is still waiting, and the last test drives a TalkPlayView alone, frame
 * by frame.
 */
using R3;
using Vemlo;
using Vemlo.Tables;

namespace Tests.App.Talks;

/// <summary>Talks written in a few words: rows "*label /Command argument argument : text", parted by "|".</summary>
public sealed class TalkTests : TappedGame
{
    /// <summary>Follows the commands from the first row on.</summary>
    /// <returns>What is said next; null when nothing is.</returns>
    static string? Follow(string script)
    {
        var rows = script.Split('|').Select((text, i) =>
        {
            // Only the first colon parts the command from the message, so a message may hold
            // colons itself. A row without one has no message.
            string[] parts = text.Split(':', 2, StringSplitOptions.TrimEntries), words = parts[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
            // A first word beginning with "*" is the row's label and moves the command one place
            // on: "*b /Jump *a" gives label *b, command Jump and argument *a. An empty row matches
            // nothing and stays at 0.
            int command = words is [['*', ..], ..] ? 1 : 0;
            // Gives null past the last word, so commands with fewer arguments leave the rest
            // unset.
            string? Word(int index) => words.ElementAtOrDefault(command + index);
            return new TalkParagraph(
                i + 1, 1, command == 1 ? words[0] : null, Word(0)?.TrimStart('/'),
                Word(1), Word(2), Word(3), Message: parts.ElementAtOrDefault(1));
        });
        // The rows are numbered from 1 in the order written, and all belong to talk 1, the only
        // one shipped.
        Ship(new(new TalkTable([new(1, 4, 15)]), new TalkParagraphTable([.. rows])));
        var talk = new TalkPlayPresenter { TalkModel = new(MasterManager.Instance.Database.TalkTable.All[0]) };
        // The talk has to be moved onto its first row before commands can be executed.
        talk.TalkModel.NextCurrentCommandIndex();
        // Any result but Continue means that the talk came to no message.
        return Loop.Wait(talk.ExecuteCommandAsync()) == CommandResult.Continue ? talk.TalkModel.PlayingParagraph!.Message : null;
    }

    /// <summary>
    /// In the first script the jump to *b lands on a row that itself jumps to *a, and the row
    /// behind that says "one". In the second, *a lies only before the random jump and isn't found.
    /// An unknown command such as Jumpp ends without a message too.
    /// </summary>
    [Theory]
    // A label may stand before the jump; choices by chance or by the record only look ahead.
    [InlineData("/Jump *b | *a | : one | *b /Jump *a | : two", "one")]
    [InlineData("*a | /JumpRandom *a | : one", null)]
    [InlineData("/JumpRandom *b | /JumpRandom *b | : one | *b | : two", "two")]
    // Both bounds count; a number without a taker leads nowhere, and neither does a choice without anything behind it.
    [InlineData("/JumpStampCount *few 0 2 | /JumpStampCount *many 3 10 | *few | : few | *many | : many", "many")]
    [InlineData("/JumpStampCount *few 0 2 | *few | : few", null)]
    [InlineData("/JumpStampCount *few 0 10", null)]
    [InlineData("/JumpMuscleLoad *easy 1 | /JumpMuscleLoad *hard 3 | *easy | : easy | *hard | : hard", "hard")]
    [InlineData("/Jumpp *b | *b | : one", null)]
    public void Commands_lead_to_what_is_said_next(string script, string? said)
    {
        GameDataUtil.AddStampCard(1);
        // Three stamps, dated three, two and one days ago, so a count from 3 to 10 fits and one
        // from 0 to 2 doesn't.
        for (int i = 0; i < 3; i++) GameDataUtil.AddStampedDateTime(Now.AddDays(i - 3));
        Data.PrevMuscleLoad = MuscleLoad.Hard;
        Assert.Equal(said, Follow(script));
    }

    /// <summary>A companion only offers what he can do.</summary>
    [Theory]
    [InlineData(TrainingDifficulty.Normal, MuscleLoad.Easy, "more?")]
    [InlineData(TrainingDifficulty.Hard, MuscleLoad.Easy, "usual")]
    [InlineData(TrainingDifficulty.Easy, MuscleLoad.Hard, "usual")]
    [InlineData(TrainingDifficulty.Normal, MuscleLoad.Hard, "less?")]
    public void The_last_training_is_answered_as_far_as_the_chart_goes(TrainingDifficulty level, MuscleLoad load, string said)
    {
        (Data.TrainingDifficulty, Data.PrevMuscleLoad) = (level, load);
        // An easy training leads to "more?" only while a harder level is left, and a hard one to
        // "less?" only while an easier one is. At the end of the scale both take the row for 2,
        // the usual answer.
        Assert.Equal(said, Follow(
            "/JumpMuscleLoad *easy 1 | /JumpMuscleLoad *usual 2 | /JumpMuscleLoad *hard 3 | *easy | : more? | *usual | : usual | *hard | : less?"));
    }

    /// <summary>Every day ends with it.</summary>
    [Theory]
    [InlineData("はい", "また明日！")]
    [InlineData("いいえ", "ゆっくり休んで。")]
    public void Whether_he_comes_again_is_answered_as_it_was_meant(string tapped, string answer)
    {
        // The first row carries the question and both labels; each label row is followed by its
        // answer.
        Ship(new(new TalkTable([new(1, 4, 15)]), new TalkParagraphTable(
            [new(1, 1, Arg1: "*yes", Arg2: "*no", Message: "明日も来る？"), new(2, 1, "*yes"), new(3, 1, Message: "また明日！"), new(4, 1, "*no"), new(5, 1, Message: "ゆっくり休んで。")])));
        var talk = new TalkPlayPresenter { TalkModel = new(MasterManager.Instance.Database.TalkTable.All[0]) };
        talk.TalkModel.NextCurrentCommandIndex();
        // The task isn't waited for yet, because it ends only after the tap below.
        var asked = talk.ExecuteParagraphFunction("training_result_continue_question");
        Pass();
        Tap(tapped);
        Assert.True(Loop.Wait(asked));
        // One step leads from the chosen label to the row with the answer.
        talk.TalkModel.NextCurrentCommandIndex();
        Assert.Equal(answer, talk.TalkModel.CurrentParagraph!.Message);
    }

    /// <summary>
    /// The level stops at its ends: -1 from the lowest stays Easy, and 5 from the middle ends at
    /// Hard. In the first case the frequency ends at High, while the other two leave it at Middle.
    /// </summary>
    [Theory]
    [InlineData("/AddTrainingChartLevel -1", 0, TrainingDifficulty.Easy, ExerciseFrequency.High)]
    [InlineData("/AddTrainingChartLevel 5", 1, TrainingDifficulty.Hard, ExerciseFrequency.Middle)]
    [InlineData("/SetTrainingChartLevel 1", 2, TrainingDifficulty.Easy, ExerciseFrequency.Middle)]
    public void Answers_set_the_level_of_the_training(string command, int before, TrainingDifficulty after, ExerciseFrequency frequency)
    {
        Data.TrainingDifficulty = (TrainingDifficulty)before;
        // The last row gives the talk a message to stop at; only the change in Data matters here.
        Follow(command + " | : done");
        Assert.Equal((after, frequency), (Data.TrainingDifficulty, Data.ExerciseFrequency));
    }

    /// <summary>Arms, legs, belly, back and trunk: 1 light, 2 usual, 3 hard.</summary>
    [Theory]
    [InlineData("22222", "/SetTrainingChartBodyPartsPriority 2 2", "13111")]
    [InlineData("32222", "/SetTrainingChartBodyPartsPriority 2 2", "33222")]
    [InlineData("22222", "/SetTrainingChartBodyPartsPriority 3 1 | /SetTrainingChartBodyPartsPriority 4 1", "22332")]
    public void Answers_set_what_is_trained_most(string before, string commands, string after)
    {
        // The five parts in the order of their numbers, so that each digit of the strings belongs
        // to the part at the same index.
        var parts = Enumerable.Range((int)TrainingProgramBodyParts.Arm, 5).Cast<TrainingProgramBodyParts>().ToArray();
        for (int i = 0; i < 5; i++) Data.SetBodyPartsDifficulty(parts[i], (TrainingPartDifficulty)(before[i] - '0'));
        Follow(commands + " | : done");
        // From an even 22222, a second argument of 2 lifts the legs to 3 and lowers the other four
        // to 1, but with the arms already at 3 the others stay. An argument of 1 lifts the named
        // part alone, so two commands lift belly and back.
        Assert.Equal(after, string.Concat(parts.Select(part => (int)Data.GetBodyPartsDifficulty(part))));
    }

    [Fact]
    public void Words_appear_one_letter_a_frame_until_a_tap_shows_them_all()
    {
        var view = Loop.Wait(TalkPlayView.LoadAsync());
        var text = view.Object.FindAll<Text>().First(t => t.Object.Name == "text");
        var finished = new List<long>();
        view.MessageFinishEvent.Subscribe(finished.Add);

        // The first letter shows at once and the line break counts as one, so three more frames
        // show all four. The finish is reported one frame after the last letter.
        view.PlayText(new(7, Message: "やあ\n！"));
        Assert.Equal(("やあ\n！", 1), (text.Value, text.VisibleLength));
        for (int i = 0; i < 3; i++) Loop.Step();
        Assert.Equal(4, text.VisibleLength);
        Assert.Empty(finished);
        Loop.Step();
        Assert.Equal([7], finished);

        view.PlayText(new(8, Message: "はじめまして"));
        Loop.Step();
        // The id belongs to the message before, so this is ignored and only the two letters shown
        // so far remain.
        view.ShowAllText(7);
        Assert.Equal(2, text.VisibleLength);
        view.ShowAllText(8);
        for (int i = 0; i < 9; i++) Loop.Step();
        // Showing everything sets the length to its largest value, and later frames don't count it
        // back down.
        Assert.Equal(int.MaxValue, text.VisibleLength);
        // A player who taps knows it already.
        Assert.Equal([7], finished);
        view.Dispose();
    }
}
