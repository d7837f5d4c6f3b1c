namespace Engine;

/// <summary>What the bytes of an asset are. The numbers stand in files: never change one.</summary>
public enum AssetType : byte
{
    Bytes = 0,
    /// <summary>UTF-8 text.</summary>
    Text = 1,
    /// <summary>Objects, components, data assets or timelines as XML: see <see cref="Markup"/>.</summary>
    Markup = 2,
    Mesh = 3,
    Clip = 4,
    /// <summary>An encoded picture (PNG or WebP).</summary>
    Picture = 5,
    /// <summary>Ogg Vorbis or WAV.</summary>
    Sound = 6,
}
