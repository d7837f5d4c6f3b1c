namespace Vemlo.Tables;

/// <summary>What is wrong with the rows of a database.</summary>
public sealed class ValidateResult
{
    readonly List<(Type RowType, string Message, object Row)> failures = [];

    public IReadOnlyList<(Type RowType, string Message, object Row)> Failures => failures;

    internal void Add(Type rowType, string message, object row) => failures.Add((rowType, message, row));
}
