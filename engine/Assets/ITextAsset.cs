namespace Engine;

/// <summary>Data that is written as text of its own kind instead of markup.</summary>
public interface ITextAsset
{
    /// <returns>False when the text is of another kind or broken; the log says more.</returns>
    bool LoadFromTextAsset(string assetName, string assetText);
}
