namespace Engine;

/// <summary>The categories that a game's sounds belong to.</summary>
public sealed class SoundSetup : DataAsset
{
    [Authored] public string[] Categories { get; private set; } = [];
}
