/*
 * Finds talk paragraphs by id, or those of one talk together through a second index.
 */
namespace Vemlo.Tables;

public sealed class TalkParagraphTable : Table<TalkParagraph, long>
{
    public TalkParagraphTable(TalkParagraph[] rows) : base(rows)
    {
        ByTalkId = Index(static row => row.TalkId, "TalkId");
    }

    public KeyIndex<TalkParagraph, long> ByTalkId { get; }

    /// <summary>
    /// Paragraphs come in id order; an unknown talk gives an empty range.
    /// </summary>
    public RowRange<TalkParagraph> FindByTalkId(long key) => ByTalkId.FindAll(key);
}
