using System.Diagnostics.CodeAnalysis;

namespace Vemlo.Tables;

/// <summary>The rows of one master table by their ids. The tables derived from it add the other keys of their rows.</summary>
public abstract class Table<TRow, TId> : Table where TRow : class
{
    readonly KeyIndex<TRow, TId> ids;
    readonly TRow[] rows;

    /// <param name="rows">In ascending order of their ids; they are neither sorted nor copied.</param>
    protected Table(TRow[] rows)
    {
        this.rows = rows;
        ids = new(rows, PrimaryKeySelector, isUnique: true, ["Id"]);
        AllIndexes.Add(ids);
    }

    public static Func<TRow, TId> PrimaryKeySelector { get; } =
        typeof(TRow).GetProperty("Id")!.GetMethod!.CreateDelegate<Func<TRow, TId>>();

    public override string Name => RowSchema<TRow>.TableName;

    public override Type RowType => typeof(TRow);

    public override IEnumerable<(string Name, Type Type)> Fields => RowSchema<TRow>.Fields.Select(f => (f.Name, f.Type));

    public override int Count => rows.Length;

    /// <summary>Every row in ascending order of the ids.</summary>
    public RowRange<TRow> All => ids.All;

    public RowRange<TRow> AllReverse => All.Reverse();

    /// <exception cref="KeyNotFoundException">There is no such row.</exception>
    public TRow FindById(TId key) => ids.Find(key);

    public bool TryFindById(TId key, [MaybeNullWhen(false)] out TRow row) => ids.TryFind(key, out row);

    /// <summary>The row with the id, else its lower or upper neighbour, if there is one.</summary>
    public TRow? FindClosestById(TId key, bool selectLower = true) => ids.FindClosest(key, selectLower);

    public RowRange<TRow> FindRangeById(TId min, TId max, bool ascendant = true) => ids.FindRange(min, max, ascendant);

    /// <summary>Sorts the rows by a further key; rows that share it stay in the order of their ids.</summary>
    protected KeyIndex<TRow, TKey> Index<TKey>(Func<TRow, TKey> key, params string[] columns) => AddIndex(key, isUnique: false, columns);

    protected KeyIndex<TRow, TKey> UniqueIndex<TKey>(Func<TRow, TKey> key, params string[] columns) => AddIndex(key, isUnique: true, columns);

    internal override void AppendTo(DatabaseBuilder builder) => builder.Append(rows);

    internal override Array Rows => rows;

    internal override Table With(Array rows) => (Table)Activator.CreateInstance(GetType(), rows)!;

    KeyIndex<TRow, TKey> AddIndex<TKey>(Func<TRow, TKey> key, bool isUnique, string[] columns)
    {
        var order = typeof(TKey) == typeof(string) ? (IComparer<TKey>)StringComparer.Ordinal : Comparer<TKey>.Default;
        var index = new KeyIndex<TRow, TKey>([.. rows.OrderBy(key, order)], key, isUnique, columns);
        AllIndexes.Add(index);
        return index;
    }
}

/// <summary>A master table, whatever its rows are.</summary>
public abstract class Table
{
    protected readonly List<KeyIndex> AllIndexes = [];

    /// <summary>By what rows are found, for tools that describe the tables. The first one is the primary key.</summary>
    public IReadOnlyList<KeyIndex> Indexes => AllIndexes;

    /// <summary>The table's name in the database file.</summary>
    public abstract string Name { get; }

    public abstract Type RowType { get; }

    /// <summary>The fields of a row, in the order of their declaration.</summary>
    public abstract IEnumerable<(string Name, Type Type)> Fields { get; }

    public abstract int Count { get; }

    /// <summary>Reports every repeated value of a key that should be unique.</summary>
    public void ValidateUnique(ValidateResult result)
    {
        foreach (var index in AllIndexes)
            if (index.IsUnique) index.Validate(result);
    }

    internal abstract void AppendTo(DatabaseBuilder builder);

    internal abstract Array Rows { get; }

    /// <summary>A table of the same kind with other rows.</summary>
    internal abstract Table With(Array rows);
}
