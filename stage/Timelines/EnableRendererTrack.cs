namespace Tavit;

/// <summary>Its clips show or hide renderers. What the last clip did stays.</summary>
public sealed class EnableRendererTrack : Track
{
    /// <summary>Everything below the root, whatever it is called.</summary>
    [Authored] public bool useAllRenderers;
    [Authored] string[] rendererNames = [];

    public IReadOnlyList<string> RendererNames => rendererNames;

    IEnumerable<EnableRendererTrackAsset> Assets => Clips.Select(clip => clip.Asset).OfType<EnableRendererTrackAsset>();

    /// <summary>Looks for the renderers; call it before the timeline plays and after the figure has changed.</summary>
    public void CacheRenderers(SceneObject? rootObject)
    {
        if (rootObject.Alive() == null)
        {
            Log.Error("ルートオブジェクトが無効になっています");
            ClearCachedRenderers();
            return;
        }
        var targets = GetTargetRenderers(rootObject!);
        if (targets.Count == 0) Log.Warning($"<b>{rootObject}</b> に対象のRendererは見つかりません");
        else foreach (var asset in Assets) asset.SetRenderers(targets);
    }

    public List<Renderer> GetTargetRenderers(SceneObject rootObject)
    {
        var renderers = rootObject.FindAll<Renderer>(inactive: true);
        if (useAllRenderers) return [.. renderers];
        if (rendererNames.Length > 0) return [.. renderers.Where(renderer => rendererNames.Contains(renderer.Object.Name))];
        Log.Error("RendererNamesが空になっています");
        ClearCachedRenderers();
        return [];
    }

    public void ClearCachedRenderers()
    {
        foreach (var asset in Assets) asset.ClearRenderers();
    }
}

public sealed class EnableRendererTrackAsset : ClipAsset
{
    [Authored] public bool EnableRenderers { get; private set; } = true;

    public List<Renderer> Renderers { get; set; } = [];

    public void SetRenderers(IEnumerable<Renderer> newRenderers) => Renderers = [.. newRenderers];

    public void ClearRenderers() => Renderers.Clear();

    protected override ClipBehaviour CreateBehaviour() => new Switch(this);

    sealed class Switch(EnableRendererTrackAsset asset) : ClipBehaviour
    {
        protected override void OnFrame(in TimelineFrame frame)
        {
            foreach (var renderer in asset.Renderers)
            {
                // The parts of a figure go together.
                if (!renderer.IsAlive) break;
                renderer.Enabled = asset.EnableRenderers;
            }
        }
    }
}
