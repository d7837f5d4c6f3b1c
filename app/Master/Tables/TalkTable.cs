/*
 * Finds talks by id, or by talk type and character together.
 */
namespace Vemlo.Tables;

public sealed class TalkTable : Table<Talk, long>
{
    public TalkTable(Talk[] rows) : base(rows)
    {
        // Tuples compare their first part first, so (1, 9) stands before (2, 3); equal pairs stay
        // in id order.
        ByTalkTypeIdAndCharacterId = Index(static row => (row.TalkTypeId, row.CharacterId), "TalkTypeId", "CharacterId");
    }

    public KeyIndex<Talk, (int, long)> ByTalkTypeIdAndCharacterId { get; }

    public RowRange<Talk> FindByTalkTypeIdAndCharacterId((int TalkTypeId, long CharacterId) key) =>
        ByTalkTypeIdAndCharacterId.FindAll(key);
}
