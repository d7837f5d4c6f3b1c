namespace Engine;

/// <summary>Targets that are needed for a moment only. Given back, they serve the next request for the same kind.</summary>
public static class RenderTexturePool
{
    /// <summary>Frames without a request after which a target is given up.</summary>
    const int Patience = 120;

    static readonly List<(RenderTexture Texture, int Since)> Idle = [];

    /// <summary>A target with undefined content, which is read smoothly and ends at its edges.</summary>
    public static RenderTexture Rent(int width, int height, TextureFormat format = TextureFormat.Rgba16F, bool depth = false,
        int samples = 1, bool mipmaps = false)
    {
        for (int i = Idle.Count - 1; i >= 0; i--)
        {
            var texture = Idle[i].Texture;
            if (texture.Width != width || texture.Height != height || texture.Format != format || texture.HasDepth != depth
                || texture.Samples != samples || texture.HasMipmaps != mipmaps) continue;
            Idle.RemoveAt(i);
            return texture;
        }
        return new(width, height, format, depth, samples, mipmaps) { Name = "Temporary" };
    }

    public static void Return(RenderTexture texture)
    {
        texture.Filter = texture.HasMipmaps ? TextureFilter.Trilinear : TextureFilter.Linear;
        texture.Wrap = TextureWrap.Clamp;
        Idle.Add((texture, Time.Frame));
    }

    internal static void Trim()
    {
        for (int i = Idle.Count - 1; i >= 0; i--)
        {
            if (Time.Frame - Idle[i].Since < Patience) continue;
            Idle[i].Texture.Dispose();
            Idle.RemoveAt(i);
        }
    }
}
