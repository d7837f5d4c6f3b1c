using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vemlo;

/// <summary>
/// What a row type consists of, read off its record: the one list behind the database file, the tables and the import of authored
/// text.
/// </summary>
public static class RowSchema<TRow> where TRow : class
{
    public static string TableName { get; } = typeof(TRow).GetCustomAttribute<MasterTableAttribute>()?.Name
        ?? throw new InvalidOperationException($"{typeof(TRow).Name} is no row of a master table.");

    /// <summary>In the order of the declaration; the first is the id.</summary>
    public static IReadOnlyList<RowField<TRow>> Fields => All;

    internal static readonly RowField<TRow>[] All =
    [
        .. typeof(TRow).GetConstructors().MaxBy(c => c.GetParameters().Length)!.GetParameters().Select(parameter =>
            (RowField<TRow>)Activator.CreateInstance(
                typeof(RowField<,>).MakeGenericType(typeof(TRow), parameter.ParameterType), typeof(TRow).GetProperty(parameter.Name!))!),
    ];

    /// <summary>Ids are 32 or 64 bits wide; this reads either.</summary>
    internal static readonly Func<TRow, long> IdOf = typeof(TRow).GetProperty("Id")!.GetMethod! is var id && id.ReturnType == typeof(long)
        ? id.CreateDelegate<Func<TRow, long>>()
        : Widen(id.CreateDelegate<Func<TRow, int>>());

    /// <summary>A row with nothing set, to be filled field by field.</summary>
    internal static TRow New() => (TRow)RuntimeHelpers.GetUninitializedObject(typeof(TRow));

    static Func<TRow, long> Widen(Func<TRow, int> id) => row => id(row);
}
