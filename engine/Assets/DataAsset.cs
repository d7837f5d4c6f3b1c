namespace Engine;

/// <summary>Authored data, shared by all markup that names it. Its fields come from markup.</summary>
public abstract class DataAsset
{
    /// <summary>The path under which it was loaded.</summary>
    public string Name { get; set; } = "";
}
