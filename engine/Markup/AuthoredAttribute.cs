namespace Engine;

/// <summary>
/// Marks a field or property that content sets by its exact name and that a copy of an object takes over. Everything else is made by
/// the constructor.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute;
