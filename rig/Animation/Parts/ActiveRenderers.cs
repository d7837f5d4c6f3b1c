namespace Tavit;

/// <summary>The parts of a figure that may be seen, and the shaders with which they came.</summary>
public sealed class ActiveRenderers : Component
{
    sealed record RendererInfo(Renderer Renderer, Shader?[] OriginalShaders);

    /// <summary>Unless it says which, those that can be seen at first. A part that begins hidden has to be named here.</summary>
    [Authored] Renderer[] renderers = [];
    RendererInfo[] activeRenderers = [];

    protected override void OnCreated()
    {
        if (renderers.Length > 0) Remember(renderers); else ReacquireRenderers();
    }

    /// <summary>What is seen now is what counts from here on.</summary>
    public void ReacquireRenderers() =>
        Remember(Object.FindAll<Renderer>(inactive: true).Where(renderer => renderer.Enabled && IsShown(renderer.Transform)));

    /// <summary>Whether the whole figure is hidden says nothing about its parts.</summary>
    bool IsShown(Transform part) => part == Transform || part.Object.Active && IsShown(part.Parent!);

    void Remember(IEnumerable<Renderer> renderers) =>
        activeRenderers = [.. renderers.Select(renderer => new RendererInfo(renderer, [.. renderer.Materials.Select(m => m?.Shader)]))];

    public Renderer? FindRendererByName(string rendererName) => Array.Find(activeRenderers, info => info.Renderer.Object.Name == rendererName)?.Renderer;

    public void SetVisible(bool visible)
    {
        foreach (var info in activeRenderers) info.Renderer.Enabled = visible;
    }

    public void ResetToInitialState()
    {
        foreach (var renderer in Object.FindAll<Renderer>()) renderer.Enabled = false;
        SetVisible(true);
    }

    /// <summary>Draws everything but the eyes in another way; null brings back the shaders that were there at first.</summary>
    public void SetOverrideShader(Shader? overrideShader)
    {
        foreach (var (renderer, originals) in activeRenderers)
            for (int slot = 0; slot < originals.Length; slot++)
                if (originals[slot] is { } original && renderer.Materials[slot] != null && !original.Name.Contains("eye", StringComparison.OrdinalIgnoreCase))
                    renderer.OwnMaterial(slot).Shader = overrideShader ?? original;
    }
}
