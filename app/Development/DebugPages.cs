/*
 * Opens game pages directly with debug parameters. Each row looks up or builds what its page
 * needs, wraps it in a locator and hands it to DebugRows.Open, which marks the record as touched
 * unless the title is opened. An unknown id throws before that, and DebugScenePresenter.Run shows
 * the exception's message as the answer.
 */
namespace Vemlo;

/// <summary>Pages of the game, opened at a place of one's choice. They lead back to the developer's scene.</summary>
static class DebugPages
{
    /// <summary>
    /// Built at each access, because the suggested ids are read from the tables at that time.
    /// All[0] needs each of the three tables to have a row.
    /// </summary>
    public static DebugRow[] Rows =>
    [
        new("Talk, from a line on: its id", $"{Facts.TalkParagraphTable.All[0].Id}", typed => Talk(typed[0])),
        new("A companion's line at home: its place in home.csv", $"{Facts.HomeTalkTable.All[0].Id}", typed => HomeLine(typed[0])),
        new("A spoken line: its id", $"{Facts.VoiceTable.All[0].Id}", typed =>
            DebugRows.Open(TrainingRootPresenter.GetLocator<VoiceTestPresenter>(new() { [VoiceTestPresenter.ParameterKeys.VoiceId] = (long)typed[0] }))),
        new("One program: song, instructor, exercise", "17 15 101", typed => Program(typed[0], typed[1], typed[2])),
        new("The opening talk, with a way past it for each companion", null, _ => OpeningTalk()),
        new("The title", null, _ => DebugRows.Open(PresenterLocator.OfType<TitlePresenter>())),
    ];

    static MemoryDatabase Facts => MasterManager.Instance.Database;

    /// <summary>
    /// Goes from the line to its paragraph row and from there by TalkId to the talk. The page gets
    /// both: the talk as a model and the line's id as the place to begin.
    /// </summary>
    static Task<string> Talk(int line)
    {
        var row = Facts.TalkParagraphTable.All.FirstOrDefault(row => row.Id == line)
            ?? throw new KeyNotFoundException($"talk_paragraph_id = {line} が見つかりませんでした");
        var talk = Facts.TalkTable.All.FirstOrDefault(talk => talk.Id == row.TalkId) ?? throw new KeyNotFoundException($"talk_id = {row.TalkId} が見つかりませんでした");
        // A copy: the talk itself goes on leading where it always led.
        return DebugRows.Open(TrainingRootPresenter.GetLocator<TalkPlayPresenter>(new()
        {
            [TalkPlayPresenter.ParameterKeys.TalkModel] = new TalkModel(talk with { FinishLocator = nameof(DebugScenePresenter) }),
            [TalkPlayPresenter.ParameterKeys.DebugTalkParagraphId] = (long)line,
        }));
    }

    /// <summary>
    /// The number is compared with the rows' Id. The method isn't async, so the exception leaves it
    /// before there is a task; the caller's try covers the call as well as the await.
    /// </summary>
    static Task<string> HomeLine(int line)
    {
        if (!Facts.HomeTalkTable.All.Any(row => row.Id == line)) throw new KeyNotFoundException($"home_talk_id = {line} が見つかりませんでした");
        return DebugRows.Open(TrainingRootPresenter.GetLocator<HomePresenter>(new() { [HomePresenter.ParameterKeys.DebugHomeTalkId] = (long)line }));
    }

    /// <summary>
    /// The typed order is the order of the parameters: "17 15 101" is song 17, instructor 15,
    /// exercise 101. The menu is a new one that travels as a parameter, and GameData's own isn't
    /// replaced here.
    /// </summary>
    static Task<string> Program(int song, int instructor, int exercise)
    {
        var menu = new TrainingMenu();
        menu.GenerateForDebug(song, instructor, exercise);
        return DebugRows.Open(TrainingRootPresenter.GetLocator<TrainingPlayPresenter>(
            new() { [TrainingPlayPresenter.ParameterKeys.DebugTrainingMenu] = menu }));
    }

    /// <summary>
    /// Takes the tutorial talk of the character in GameConsts. Unlike Talk, it replaces no
    /// FinishLocator.
    /// </summary>
    static Task<string> OpeningTalk() => DebugRows.Open(TrainingRootPresenter.GetLocator<TalkPlayPresenter>(new()
    {
        [TalkPlayPresenter.ParameterKeys.TalkModel] = new TalkModel(TalkModel.Find(TalkType.Tutorial, GameConsts.TutorialCharacterId)),
        [TalkPlayPresenter.ParameterKeys.ShowTutorialDebugPresenter] = true,
    }));
}
