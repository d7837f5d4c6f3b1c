namespace DaluFramework;

/// <summary>Marks a field that is saved with its record, under its own name.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SavedAttribute : Attribute;
