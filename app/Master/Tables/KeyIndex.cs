using System.Diagnostics.CodeAnalysis;

namespace Vemlo.Tables;

/// <summary>The rows of a table in the order of one key, with every way to look them up by it.</summary>
/// <remarks>Numbers compare by value, texts by their code units, several columns one after the other.</remarks>
public sealed class KeyIndex<TRow, TKey> : KeyIndex where TRow : class
{
    readonly TRow[] rows;
    readonly Func<TRow, TKey> keyOf;

    /// <param name="rows">Already in the order of the key.</param>
    internal KeyIndex(TRow[] rows, Func<TRow, TKey> keyOf, bool isUnique, string[] columns) : base(isUnique, columns)
    {
        this.rows = rows;
        this.keyOf = keyOf;
    }

    /// <summary>Every row, ascending.</summary>
    public RowRange<TRow> All => new(rows, 0, rows.Length);

    /// <exception cref="KeyNotFoundException">No row has the key.</exception>
    public TRow Find(TKey key) =>
        TryFind(key, out var row) ? row : throw new KeyNotFoundException($"DataType: {typeof(TRow).FullName}, Key: {key}");

    public bool TryFind(TKey key, [MaybeNullWhen(false)] out TRow row)
    {
        int position = FirstAtLeast(key);
        bool isFound = position < rows.Length && Compare(keyOf(rows[position]), key) == 0;
        row = isFound ? rows[position] : null;
        return isFound;
    }

    /// <summary>The row with the key, else its lower or upper neighbour, if there is one.</summary>
    public TRow? FindClosest(TKey key, bool selectLower)
    {
        if (TryFind(key, out var row)) return row;
        int position = FirstAtLeast(key) - (selectLower ? 1 : 0);
        return position >= 0 && position < rows.Length ? rows[position] : null;
    }

    /// <summary>All rows with the key.</summary>
    public RowRange<TRow> FindAll(TKey key) => FindRange(key, key, ascendant: true);

    /// <summary>All rows with the key, else all that share the next lower or higher one.</summary>
    public RowRange<TRow> FindAllClosest(TKey key, bool selectLower) =>
        FindClosest(key, selectLower) is { } closest ? FindAll(keyOf(closest)) : default;

    /// <summary>All rows whose key lies between two others, both included.</summary>
    public RowRange<TRow> FindRange(TKey min, TKey max, bool ascendant) => new(rows, FirstAtLeast(min), FirstAbove(max), !ascendant);

    internal override void Validate(ValidateResult result)
    {
        var met = new HashSet<TKey>();
        foreach (var row in rows)
            if (!met.Add(keyOf(row))) result.Add(typeof(TRow), $"Unique failed: {Name}, value = {keyOf(row)}", row);
    }

    static int Compare(TKey a, TKey b) => typeof(TKey) == typeof(string)
        ? string.CompareOrdinal((string?)(object?)a, (string?)(object?)b)
        : Comparer<TKey>.Default.Compare(a, b);

    int FirstAtLeast(TKey key)
    {
        int low = 0, high = rows.Length;
        while (low < high)
        {
            int middle = (int)((uint)(low + high) / 2);
            if (Compare(keyOf(rows[middle]), key) < 0) low = middle + 1; else high = middle;
        }
        return low;
    }

    int FirstAbove(TKey key)
    {
        int low = 0, high = rows.Length;
        while (low < high)
        {
            int middle = (int)((uint)(low + high) / 2);
            if (Compare(keyOf(rows[middle]), key) <= 0) low = middle + 1; else high = middle;
        }
        return low;
    }
}

/// <summary>What an index is about, whatever its rows and keys are.</summary>
public abstract class KeyIndex(bool isUnique, string[] columns)
{
    public bool IsUnique { get; } = isUnique;

    public IReadOnlyList<string> Columns { get; } = columns;

    public string Name => Columns.Count == 1 ? Columns[0] : $"({string.Join(", ", Columns)})";

    /// <summary>Reports every row whose key an earlier row has already.</summary>
    internal abstract void Validate(ValidateResult result);
}
