using SkiaSharp;

namespace Engine;

/// <summary>Drawing at once, outside cameras.</summary>
public static class Drawing
{
    static readonly PropertyId MainTexture = "_MainTex", MainTextureSize = "_MainTex_Size", SourceDepth = "_SourceDepth";
    static readonly PropertyBlock Source = new();
    static Material? copy;

    /// <summary>Copies a picture, stretched to the size of the target.</summary>
    public static void Copy(Texture source, RenderTexture destination) =>
        FullScreen(source, destination, copy ??= new(Shader.Find("Copy")));

    /// <summary>
    /// Runs a pass over a whole target. The pass reads the source as _MainTex, its size as _MainTex_Size (width, height, 1 / width,
    /// 1 / height) and, where it has one, its depth as _SourceDepth.
    /// </summary>
    /// <param name="part">All else of the target stays as it is; from (0, 0) in its lower left corner to (1, 1).</param>
    public static void FullScreen(Texture? source, RenderTexture destination, Material material, int pass = 0, Rect? part = null)
    {
        Pipeline.SetTarget(destination);
        if (part is { } limits) Pipeline.Limit(limits);
        FullScreen(source, material, pass);
        if (part != null) Pipeline.Limit(null);
    }

    /// <summary>The same into whatever is the target.</summary>
    internal static void FullScreen(Texture? source, Material material, int pass)
    {
        Source.Set(MainTexture, source);
        if (source != null) Source.Set(MainTextureSize, new Vector4(source.Width, source.Height, 1f / source.Width, 1f / source.Height));
        Source.Set(SourceDepth, source is RenderTexture { HasDepth: true } target ? target.Depth : null);
        Pipeline.Begin(material.Shader.FullScreenPass(pass), material.Shader, material, null, Source, Matrix4x4.Identity);
        Pipeline.DrawFullScreen();
    }

    /// <summary>Draws a mesh in this frame only, by all cameras that see its layer.</summary>
    /// <param name="values">Go before the material's; they are copied.</param>
    public static void DrawMesh(
        Mesh mesh, in Matrix4x4 world, Material material, int layer = Layers.Default, PropertyBlock? values = null) =>
        DrawList.AddForFrame(mesh, world, material, layer, values);

    /// <param name="color">As on screen; none leaves the colours alone.</param>
    public static void Clear(RenderTexture target, Color? color, bool depth = true)
    {
        Pipeline.SetTarget(target);
        Pipeline.Clear(color, depth);
    }

    /// <summary>A PNG file in a fifth of the usual time and a fifth larger.</summary>
    public static byte[] ToPng(this SKBitmap picture)
    {
        using var pixels = picture.PeekPixels();
        using var data = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 1));
        return data!.ToArray();
    }
}
