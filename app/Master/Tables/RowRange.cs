using System.Collections;

namespace Vemlo.Tables;

/// <summary>Rows that lie side by side in one order of a table, seen from either end. Nothing is copied, nothing can be changed.</summary>
public readonly struct RowRange<TRow> : IList<TRow>, IReadOnlyList<TRow> where TRow : class
{
    readonly TRow[]? rows;
    readonly int start;
    readonly bool isDescending;

    /// <param name="start">Position of the first row in the order of the table.</param>
    /// <param name="end">Position after the last one. A range that ends before it starts is empty.</param>
    internal RowRange(TRow[] rows, int start, int end, bool isDescending = false)
    {
        this.rows = rows;
        this.start = start;
        this.isDescending = isDescending;
        Count = Math.Max(end - start, 0);
    }

    public int Count { get; }

    public TRow this[int index]
    {
        get
        {
            ArgumentOutOfRangeException.ThrowIfNegative(index);
            ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(index, Count);
            return rows![isDescending ? start + Count - 1 - index : start + index];
        }
    }

    public TRow First() => this[0];

    public TRow Last() => this[Count - 1];

    public bool Any() => Count > 0;

    /// <summary>The same rows from the other end.</summary>
    public RowRange<TRow> Reverse() => Count == 0 ? this : new(rows!, start, start + Count, !isDescending);

    public int IndexOf(TRow row)
    {
        for (int i = 0; i < Count; i++)
            if (ReferenceEquals(this[i], row)) return i;
        return -1;
    }

    public bool Contains(TRow row) => IndexOf(row) >= 0;

    public void CopyTo(TRow[] array, int arrayIndex)
    {
        for (int i = 0; i < Count; i++) array[arrayIndex + i] = this[i];
    }

    public Enumerator GetEnumerator() => new(this);

    IEnumerator<TRow> IEnumerable<TRow>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    bool ICollection<TRow>.IsReadOnly => true;

    TRow IList<TRow>.this[int index] { get => this[index]; set => throw new NotSupportedException(); }

    void IList<TRow>.Insert(int index, TRow item) => throw new NotSupportedException();

    void IList<TRow>.RemoveAt(int index) => throw new NotSupportedException();

    void ICollection<TRow>.Add(TRow item) => throw new NotSupportedException();

    void ICollection<TRow>.Clear() => throw new NotSupportedException();

    bool ICollection<TRow>.Remove(TRow item) => throw new NotSupportedException();

    public struct Enumerator(RowRange<TRow> range) : IEnumerator<TRow>
    {
        int position = -1;

        public readonly TRow Current => range[position];

        readonly object IEnumerator.Current => Current;

        public bool MoveNext() => ++position < range.Count;

        public void Reset() => position = -1;

        public readonly void Dispose() { }
    }
}
