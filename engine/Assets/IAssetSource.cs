namespace Engine;

/// <summary>Where names that markup uses are looked up: the shipped resources, or a bundle and behind it the resources.</summary>
public interface IAssetSource
{
    /// <returns>The asset, or null when there is none of that name and type.</returns>
    object? Load(string name, Type type);
}
