using Tavit.LipSync;

namespace Tavit.Legacy;

/// <summary>The meshes below an object that can change their shape. Several may know a shape of one name: lids and eyeballs close together.</summary>
public sealed class BlendShapeSet(SceneObject root)
{
    readonly SkinnedRenderer[] blendShapeRenderers = [.. root.FindAll<SkinnedRenderer>(inactive: true).Where(renderer => renderer.ShapeCount > 0)];

    public int BaseObjectCount => blendShapeRenderers.Length;

    public SkinnedRenderer GetRenderer(int index) => blendShapeRenderers[index];

    /// <returns>-1 when there is no such mesh.</returns>
    public int GetBaseObjectIndex(string rendererName) => Find(blendShapeRenderers, static renderer => renderer.Object.Name, rendererName);

    public int GetTargetCount(int baseObjectIndex) => blendShapeRenderers[baseObjectIndex].ShapeCount;

    /// <returns>-1 when the mesh has no such shape.</returns>
    public int GetTargetIndex(int baseObjectIndex, string targetName)
    {
        var mesh = blendShapeRenderers[baseObjectIndex].Mesh;
        int index = Find(mesh?.BlendShapes ?? [], static shape => shape.Name, targetName);
        return index >= 0 ? index : BlendShapeBlender.FindShape(mesh, SceneObjectUtil.RemoveNamespaceFromName(targetName));
    }

    /// <summary>Letter case and a namespace count only when there is the very same name, too.</summary>
    static int Find<T>(T[] things, Func<T, string> nameOf, string name)
    {
        int exact = Array.FindIndex(things, thing => nameOf(thing) == name);
        return exact >= 0 ? exact : Array.FindIndex(things, thing => SceneObjectUtil.NameComparer.Equals(nameOf(thing), name));
    }

    /// <returns>"" when there is no such mesh or shape.</returns>
    public string GetTargetName(int baseObjectIndex, int targetIndex) =>
        blendShapeRenderers.ElementAtOrDefault(baseObjectIndex)?.Mesh?.BlendShapes.ElementAtOrDefault(targetIndex)?.Name ?? "";

    /// <summary>The face has its own shape again.</summary>
    public void ResetAllTargets()
    {
        foreach (var renderer in blendShapeRenderers)
            for (int shape = 0; shape < renderer.ShapeCount; shape++) renderer.SetShape(shape, 0);
    }

    /// <summary>Modelling programs leave each shape beside the face, as a mesh of its own that isn't meant to be seen.</summary>
    public void HideTargetRenderers(SceneObject rootObject)
    {
        foreach (var shape in blendShapeRenderers.SelectMany(renderer => renderer.Mesh!.BlendShapes))
            if (rootObject.FindChildComponentByName<Renderer>(shape.Name[(shape.Name.LastIndexOf('.') + 1)..]) is { } target) target.Enabled = false;
    }
}
