namespace DaluFramework;

/// <summary>Marks a field that is saved with its record. See <see cref="RecordJson"/>.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SavedAttribute : Attribute;
