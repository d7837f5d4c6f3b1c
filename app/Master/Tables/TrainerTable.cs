/*
 * Finds trainers by id, or by character through a second index that the constructor sorts.
 */
namespace Vemlo.Tables;

public sealed class TrainerTable : Table<Trainer, long>
{
    public TrainerTable(Trainer[] rows) : base(rows)
    {
        ByCharacterId = Index(static row => row.CharacterId, "CharacterId");
    }

    public KeyIndex<Trainer, long> ByCharacterId { get; }

    /// <summary>
    /// Several trainers may share a character; none gives an empty range.
    /// </summary>
    public RowRange<Trainer> FindByCharacterId(long key) => ByCharacterId.FindAll(key);
}
