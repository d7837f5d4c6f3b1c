/*
 * Collects shader values by property and writes them to each living renderer in the late update,
 * then empties the collection. Materials, by contrast, change at once, and the ones they replace
 * are remembered per renderer until SetMaterial gets null. Clear undoes both and drops values
 * still waiting.
 */
namespace DALU2.Live;

/// <summary>Gives values to several renderers, once a frame. They keep them until others come.</summary>
[Runs(Late = LateOrder.RendererGroups)]
public class RendererGroup : MaterialPropertySetter
{
    [Authored] protected List<Renderer> _renderers = [];
    protected readonly Dictionary<PropertyId, MaterialPropertyInfo> _propertyInfoMap = [];
    /// <summary>What renderers had before they were given another material.</summary>
    readonly Dictionary<Renderer, Material?[]> before = [];

    protected override void OnCreated()
    {
        // Only an empty authored list falls back to the renderer on the same object.
        if (_renderers.Count == 0 && Object.Get<Renderer>() is { } own) _renderers.Add(own);
    }

    public void SetRenderers(IEnumerable<Renderer> renderers) => _renderers = [.. renderers];

    public override void SetProperty(in MaterialPropertyInfo info) => _propertyInfoMap[info.PropertyId] = info;

    public override void SetMaterial(Material? material)
    {
        if (material == null)
        {
            foreach (var (renderer, materials) in before) renderer.Materials = materials;
            before.Clear();
            return;
        }
        foreach (var renderer in _renderers)
        {
            if (!renderer.IsAlive) continue;
            // TryAdd keeps the first entry, so after materials A and B in a row, null still brings
            // back what stood there before A.
            before.TryAdd(renderer, renderer.Materials);
            renderer.ShowMaterial(material);
        }
    }

    public override void Clear()
    {
        SetMaterial(null);
        _propertyInfoMap.Clear();
        foreach (var renderer in _renderers)
            if (renderer.IsAlive) renderer.Values.Clear();
    }

    protected override void OnLateUpdate()
    {
        if (_propertyInfoMap.Count == 0) return;
        foreach (var renderer in _renderers)
        {
            if (!renderer.IsAlive) continue;
            foreach (var info in _propertyInfoMap.Values) info.WriteTo(renderer.Values);
        }
        // Without this, the same values would be written again every frame.
        _propertyInfoMap.Clear();
    }
}
