namespace Vemlo;

/// <summary>A thing that an instructor uses in a motion or an exercise.</summary>
[MasterTable("props")]
public sealed record Prop(int Id = 0, string? Name = null, string? AssetAddress = null);
