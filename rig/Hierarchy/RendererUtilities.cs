namespace Tavit.RendererExtensions;

public static class RendererUtilities
{
    /// <summary>Authored shape weights are percentages; the engine's go from 0 to 1.</summary>
    const float Percent = 100;

    public static Mesh? GetSharedMesh(this Renderer? renderer) => renderer?.Mesh;

    /// <summary>A mesh that names no parts is one.</summary>
    public static int GetSubMeshCount(this Renderer? renderer) => renderer?.Mesh is { } mesh ? Math.Max(1, mesh.SubMeshes.Length) : 0;

    public static float GetShapePercent(this SkinnedRenderer renderer, int shape) => renderer.GetShape(shape) * Percent;

    public static void SetShapePercent(this SkinnedRenderer renderer, int shape, float weight) => renderer.SetShape(shape, weight / Percent);
}
