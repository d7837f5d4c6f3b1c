/*
 * Finds talk animations by id or by motion, which is compared ordinally, so upper and lower case
 * differ.
 */
using System.Diagnostics.CodeAnalysis;

namespace Vemlo.Tables;

public sealed class TalkAnimationTable : Table<TalkAnimation, long>
{
    public TalkAnimationTable(TalkAnimation[] rows) : base(rows)
    {
        // Building the index accepts duplicates, which only ValidateUnique reports; a lookup then
        // returns the one with the lowest id.
        ByMotion = UniqueIndex(static row => row.Motion, "Motion");
    }

    public KeyIndex<TalkAnimation, string?> ByMotion { get; }

    public TalkAnimation FindByMotion(string? key) => ByMotion.Find(key);

    public bool TryFindByMotion(string? key, [MaybeNullWhen(false)] out TalkAnimation row) => ByMotion.TryFind(key, out row);
}
