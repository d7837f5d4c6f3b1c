namespace Vemlo;

/// <summary>A talk and how far it has got. The talk page plays it; the page's caller makes it.</summary>
/// <param name="overrideFinishLocator">The page that follows, whatever the talk itself names.</param>
public sealed class TalkModel(Talk talk, PresenterLocator? overrideFinishLocator = null)
{
    public Talk Talk { get; private set; } = talk;

    /// <summary>The talk's rows, in the order in which they play.</summary>
    public IReadOnlyList<TalkParagraph> TalkParagraphs { get; private set; } = RowsOf(talk);

    public PresenterLocator? OverrideFinishLocator { get; } = overrideFinishLocator;

    /// <summary>The day that the talk is about.</summary>
    public TrainingResultModel? TrainingResultModel { get; init; }

    /// <summary>The program that the talk is about.</summary>
    public TrainingProgramResultModel? TrainingProgramResultModel { get; init; }

    /// <summary>-1 before the first row.</summary>
    public int CurrentCommandIndex { get; private set; } = -1;

    /// <summary>The row whose message is not complete yet; none when a tap leads on.</summary>
    public TalkParagraph? PlayingParagraph { get; private set; }

    /// <summary>The row that the talk has got to; none before the first and after the last.</summary>
    public TalkParagraph? CurrentParagraph { get; private set; }

    public bool IsFinished => CurrentCommandIndex >= TalkParagraphs.Count;

    /// <summary>What an instructor has to say on an occasion.</summary>
    /// <exception cref="KeyNotFoundException">Nothing.</exception>
    public static Talk Find(TalkType type, long characterId) =>
        MasterManager.Instance.Database.TalkTable.FindByTalkTypeIdAndCharacterId(((int)type, characterId)).FirstOrDefault()
        ?? throw new KeyNotFoundException($"Character {characterId} has no talk {type}.");

    /// <summary>Begins another talk in place of this one.</summary>
    public void Reload(Talk other)
    {
        (Talk, TalkParagraphs) = (other, RowsOf(other));
        (CurrentCommandIndex, CurrentParagraph, PlayingParagraph) = (-1, null, null);
    }

    public void SetCurrentCommandIndex(int index)
    {
        CurrentCommandIndex = index;
        PlayingParagraph = CurrentParagraph = TalkParagraphs.ElementAtOrDefault(index);
    }

    public void NextCurrentCommandIndex() => SetCurrentCommandIndex(CurrentCommandIndex + 1);

    /// <summary>The row's message is complete.</summary>
    public void CompleteParagraph() => PlayingParagraph = null;

    /// <summary>Lets the talk begin with a certain row, whatever hangs on the one before; from the start when it has none of that id.</summary>
    public void DebugSetCurrentCommandIndex(long paragraphId) =>
        CurrentCommandIndex = Math.Max(TalkParagraphs.ToList().FindIndex(row => row.Id == paragraphId), 0) - 1;

    static IReadOnlyList<TalkParagraph> RowsOf(Talk talk) =>
        [.. MasterManager.Instance.Database.TalkParagraphTable.FindByTalkId(talk.Id).OrderBy(row => row.Id)];
}
