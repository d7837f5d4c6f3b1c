using Engine;

namespace Tavit;

/// <summary>All that may be seen as a silhouette, which every character is, and the things behind which it is seen so.</summary>
public sealed class SceneSilhouetteRenderers : Component, ICharacterRegistry
{
    [Authored] List<Renderer> maskRenderers = [];
    [Authored] List<Renderer> silhouetteRenderers = [];

    /// <summary>They cover others.</summary>
    public IReadOnlyList<Renderer> MaskRenderers => maskRenderers;

    public IReadOnlyList<Renderer> SilhouetteRenderers => silhouetteRenderers;

    public void AddMaskRenderer(Renderer renderer) => Add(maskRenderers, renderer);

    public void AddSilhouetteRenderer(Renderer renderer) => Add(silhouetteRenderers, renderer);

    static void Add(List<Renderer> list, Renderer renderer)
    {
        if (!list.Contains(renderer)) list.Add(renderer);
    }

    public void RemoveRenderer(Renderer renderer)
    {
        maskRenderers.Remove(renderer);
        silhouetteRenderers.Remove(renderer);
    }

    void ICharacterRegistry.RegisterCharacter(SceneObject rootObject, IReadOnlyList<Renderer> renderers, float headRadius)
    {
        foreach (var renderer in renderers) AddSilhouetteRenderer(renderer);
    }

    void ICharacterRegistry.UnregisterCharacter(SceneObject rootObject, IReadOnlyList<Renderer> renderers)
    {
        foreach (var renderer in renderers) RemoveRenderer(renderer);
    }

    protected override void OnCreated() => CharaAnimator.Registries.Add(this);

    protected override void OnDestroyed() => CharaAnimator.Registries.Remove(this);
}
