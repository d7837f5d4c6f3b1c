using Vemlo;

namespace Tests.App.Talks;

/// <summary>The page itself, with the speaker on his stage.</summary>
public sealed class TalkPageTests : RealDay
{
    /// <summary>The line before it would ask for a name, and write it into the record.</summary>
    [Fact]
    public void A_line_that_a_writer_tries_out_comes_first()
    {
        Begin();
        var facts = MasterManager.Instance.Database;
        var line = facts.TalkParagraphTable.All.SkipWhile(row => row.AfterFunctionKey != "tutorial_enter_name").ElementAt(1);
        var talk = new TalkModel(facts.TalkTable.FindById(line.TalkId));
        using var root = Enter<TalkPlayPresenter>(new()
        {
            [TalkPlayPresenter.ParameterKeys.TalkModel] = talk, [TalkPlayPresenter.ParameterKeys.DebugTalkParagraphId] = line.Id,
        });
        Loop.Wait(Frames.Until(() => talk.PlayingParagraph != null || Scene.FindAnywhere<TutorialDialogView>() != null).AsTask());
        Assert.Equal(line, talk.PlayingParagraph);
    }
}
