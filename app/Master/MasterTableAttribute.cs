namespace Vemlo;

/// <summary>Marks a record as the row of a master table. Its constructor's parameters are the table's fields.</summary>
/// <param name="name">The table's name in the database file.</param>
[AttributeUsage(AttributeTargets.Class)]
public sealed class MasterTableAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
