namespace Engine;

/// <summary>The categories that a game's sounds belong to.</summary>
public sealed class SoundSetup : DataAsset
{
    [Authored] public string[] Categories { get; private set; } = [];

    /// <summary>The category that steps back while one of <see cref="Speech"/> sounds; null when none does.</summary>
    [Authored] public string? Music { get; private set; }

    [Authored] public string? Speech { get; private set; }
}
