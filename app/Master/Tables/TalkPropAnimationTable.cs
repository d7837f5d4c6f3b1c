/*
 * Finds talk prop animations by id, or those of one talk animation together through a second
 * index.
 */
namespace Vemlo.Tables;

public sealed class TalkPropAnimationTable : Table<TalkPropAnimation, long>
{
    public TalkPropAnimationTable(TalkPropAnimation[] rows) : base(rows)
    {
        ByTalkAnimationId = Index(static row => row.TalkAnimationId, "TalkAnimationId");
    }

    public KeyIndex<TalkPropAnimation, long> ByTalkAnimationId { get; }

    /// <summary>
    /// Rows come in id order, and the range is empty when the animation has none.
    /// </summary>
    public RowRange<TalkPropAnimation> FindByTalkAnimationId(long key) => ByTalkAnimationId.FindAll(key);
}
