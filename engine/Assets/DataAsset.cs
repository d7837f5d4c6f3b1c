namespace Engine;

/// <summary>Authored data that is shared by everybody who names it. Its fields come from markup.</summary>
public abstract class DataAsset
{
    /// <summary>The path under which it was loaded.</summary>
    public string Name { get; set; } = "";
}
