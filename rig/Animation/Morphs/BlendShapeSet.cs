using Tavit.LipSync;

namespace Tavit.Legacy;

/// <summary>The meshes below an object that can change their shape. Several may know a shape of one name: lids and eyeballs close together.</summary>
public sealed class BlendShapeSet(SceneObject root)
{
    readonly SkinnedRenderer[] blendShapeRenderers = [.. root.FindAll<SkinnedRenderer>(inactive: true).Where(renderer => renderer.ShapeCount > 0)];

    public int BaseObjectCount => blendShapeRenderers.Length;

    public SkinnedRenderer GetRenderer(int index) => blendShapeRenderers[index];

    /// <summary>Letter case and a namespace count only when there is the very same name, too.</summary>
    /// <returns>-1 when there is no such mesh.</returns>
    public int GetBaseObjectIndex(string rendererName)
    {
        int exact = Array.FindIndex(blendShapeRenderers, renderer => renderer.Object.Name == rendererName);
        return exact >= 0 ? exact : Array.IndexOf(blendShapeRenderers, SceneObjectUtil.FindObjectByName(blendShapeRenderers, rendererName));
    }

    public int GetTargetCount(int baseObjectIndex) => blendShapeRenderers[baseObjectIndex].ShapeCount;

    /// <returns>-1 when the mesh has no such shape.</returns>
    public int GetTargetIndex(int baseObjectIndex, string targetName) => BlendShapeBlender.FindShape(blendShapeRenderers[baseObjectIndex].Mesh, targetName);

    /// <summary>Modelling programs leave each shape beside the face, as a mesh of its own that isn't meant to be seen.</summary>
    public void HideTargetRenderers(SceneObject rootObject)
    {
        foreach (var shape in blendShapeRenderers.SelectMany(renderer => renderer.Mesh!.BlendShapes))
            if (rootObject.FindChildComponentByName<Renderer>(shape.Name[(shape.Name.LastIndexOf('.') + 1)..]) is { } target) target.Enabled = false;
    }
}
