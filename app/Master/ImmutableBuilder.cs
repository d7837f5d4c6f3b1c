namespace Vemlo;

/// <summary>Derives changed databases from one that stays as it is. What isn't changed is shared.</summary>
public sealed class ImmutableBuilder(MemoryDatabase memory)
{
    MemoryDatabase memory = memory;

    public MemoryDatabase Build() => memory;

    /// <summary>Gives a table other rows, in any order.</summary>
    public void ReplaceAll<TRow>(IReadOnlyList<TRow> data) where TRow : class
    {
        TRow[] rows = [.. data.OrderBy(RowSchema<TRow>.IdOf)];
        memory = new([.. memory.Tables.Select(table => table.RowType == typeof(TRow) ? table.With(rows) : table)]);
    }

    /// <summary>Takes rows out by their ids; ids without a row don't matter.</summary>
    public void Remove<TRow>(params IReadOnlyList<long> keys) where TRow : class =>
        ReplaceAll([.. Rows<TRow>().Where(row => !keys.Contains(RowSchema<TRow>.IdOf(row)))]);

    /// <summary>Adds rows, or puts them in the place of those with the same ids.</summary>
    /// <exception cref="ArgumentException">Two of the rows would replace the same one.</exception>
    public void Diff<TRow>(params IReadOnlyList<TRow> addOrReplaceData) where TRow : class
    {
        var changed = new Dictionary<long, TRow>();
        var result = new List<TRow>();
        var present = Rows<TRow>().Select(RowSchema<TRow>.IdOf).ToHashSet();
        foreach (var row in addOrReplaceData)
        {
            long id = RowSchema<TRow>.IdOf(row);
            if (present.Contains(id)) changed.Add(id, row); else result.Add(row);
        }
        ReplaceAll([.. result, .. Rows<TRow>().Select(row => changed.GetValueOrDefault(RowSchema<TRow>.IdOf(row), row))]);
    }

    TRow[] Rows<TRow>() where TRow : class => (TRow[])memory.Tables.Single(table => table.RowType == typeof(TRow)).Rows;
}
