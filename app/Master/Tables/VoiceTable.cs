/*
 * Finds voices by id or by ever longer keys: character, then category, then one or two category
 * values. The constructor sorts a separate index for each of these keys once the base class has
 * stored the rows. The three shorter keys return ranges, which are empty when nothing matches, and
 * the full key returns a single voice.
 */
using System.Diagnostics.CodeAnalysis;

namespace Vemlo.Tables;

public sealed class VoiceTable : Table<Voice, long>
{
    public VoiceTable(Voice[] rows) : base(rows)
    {
        ByCharacterId = Index(static row => row.CharacterId, "CharacterId");
        // Tuples compare from left to right, so (1, 9) stands before (2, 3). The column names only
        // label the index, for tools and validation messages, and must be kept in step with the
        // lambda by hand.
        ByCharacterIdAndCategoryId = Index(static row => (row.CharacterId, row.CategoryId), "CharacterId", "CategoryId");
        ByCharacterIdAndCategoryIdAndCategoryValue1 = Index(static row => (row.CharacterId, row.CategoryId, row.CategoryValue1),
            "CharacterId", "CategoryId", "CategoryValue1");
        // Duplicates are reported by validation, not refused here; a lookup then returns the one
        // with the lowest id.
        ByCharacterIdAndCategoryIdAndCategoryValue1AndCategoryValue2 = UniqueIndex(
            static row => (row.CharacterId, row.CategoryId, row.CategoryValue1, row.CategoryValue2),
            "CharacterId", "CategoryId", "CategoryValue1", "CategoryValue2");
    }

    public KeyIndex<Voice, long> ByCharacterId { get; }

    public KeyIndex<Voice, (long, int)> ByCharacterIdAndCategoryId { get; }

    public KeyIndex<Voice, (long, int, int)> ByCharacterIdAndCategoryIdAndCategoryValue1 { get; }

    public KeyIndex<Voice, (long, int, int, int)> ByCharacterIdAndCategoryIdAndCategoryValue1AndCategoryValue2 { get; }

    public RowRange<Voice> FindByCharacterId(long key) => ByCharacterId.FindAll(key);

    public RowRange<Voice> FindByCharacterIdAndCategoryId((long CharacterId, int CategoryId) key) =>
        ByCharacterIdAndCategoryId.FindAll(key);

    public RowRange<Voice> FindByCharacterIdAndCategoryIdAndCategoryValue1((long CharacterId, int CategoryId, int CategoryValue1) key) =>
        ByCharacterIdAndCategoryIdAndCategoryValue1.FindAll(key);

    /// <summary>
    /// Throws KeyNotFoundException when no voice has all four values; the Try variant returns false
    /// instead.
    /// </summary>
    public Voice FindByCharacterIdAndCategoryIdAndCategoryValue1AndCategoryValue2(
        (long CharacterId, int CategoryId, int CategoryValue1, int CategoryValue2) key) =>
        ByCharacterIdAndCategoryIdAndCategoryValue1AndCategoryValue2.Find(key);

    public bool TryFindByCharacterIdAndCategoryIdAndCategoryValue1AndCategoryValue2(
        (long CharacterId, int CategoryId, int CategoryValue1, int CategoryValue2) key, [MaybeNullWhen(false)] out Voice row) =>
        ByCharacterIdAndCategoryIdAndCategoryValue1AndCategoryValue2.TryFind(key, out row);
}
