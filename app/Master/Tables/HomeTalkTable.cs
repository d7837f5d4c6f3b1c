/*
 * Finds home talks by id, or by character through a second index that the constructor sorts.
 */
namespace Vemlo.Tables;

public sealed class HomeTalkTable : Table<HomeTalk, long>
{
    public HomeTalkTable(HomeTalk[] rows) : base(rows)
    {
        ByCharacterId = Index(static row => row.CharacterId, "CharacterId");
    }

    public KeyIndex<HomeTalk, long> ByCharacterId { get; }

    /// <summary>
    /// An unknown character gives an empty range.
    /// </summary>
    public RowRange<HomeTalk> FindByCharacterId(long key) => ByCharacterId.FindAll(key);
}
