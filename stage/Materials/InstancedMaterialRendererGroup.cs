namespace DALU2.Live;

/// <summary>Gives a renderer a material of its own, whose keywords can be switched.</summary>
public sealed class InstancedMaterialHandler : Component
{
    [Authored] Renderer? _renderer;
    Material? sharedMaterial, original, instance;

    public Renderer Renderer => _renderer ??= Object.Get<Renderer>() ?? throw new InvalidOperationException($"{this} has no renderer.");

    protected override void OnCreated()
    {
        ChangeSharedMaterial();
        InstantiateSharedMaterial();
    }

    protected override void OnDestroyed() => DestroyMaterialInstance();

    /// <summary>What the renderer shows now counts as the scene's own from here on.</summary>
    public void ChangeSharedMaterial() => sharedMaterial = Renderer.Materials.FirstOrDefault();

    public void InstantiateSharedMaterial() => SetMaterial(sharedMaterial);

    /// <summary>A copy of it is shown; none stands for the one that the scene gave.</summary>
    public void SetMaterial(Material? material)
    {
        material ??= sharedMaterial;
        if (material == original || material == null) return;
        original = material;
        instance = new(material, $"{material.Name} (own)");
        Renderer.ShowMaterial(instance);
    }

    /// <summary>Back to a fresh copy of what the scene gave.</summary>
    public void Clear()
    {
        DestroyMaterialInstance();
        InstantiateSharedMaterial();
    }

    public void EnableKeyword(string keyword) => Switch(keyword, on: true);

    public void DisableKeyword(string keyword) => Switch(keyword, on: false);

    void Switch(string keyword, bool on)
    {
        if (instance != null) instance.Keywords[keyword] = on;
    }

    /// <summary>The renderer shows what the scene gave.</summary>
    public void DestroyMaterialInstance()
    {
        (instance, original) = (null, null);
        if (_renderer.Alive() is { } renderer && sharedMaterial != null) renderer.ShowMaterial(sharedMaterial);
    }
}

/// <summary>Values and keywords for renderers that have materials of their own.</summary>
[Runs(Late = LateOrder.RendererGroups)]
public sealed class InstancedMaterialRendererGroup : MaterialPropertySetter
{
    [Authored] List<InstancedMaterialHandler> _materialHandlers = [];
    readonly Dictionary<PropertyId, MaterialPropertyInfo> propertyInfoMap = [];

    public override void SetProperty(in MaterialPropertyInfo info) => propertyInfoMap[info.PropertyId] = info;

    public override void SetMaterial(Material? material)
    {
        foreach (var handler in _materialHandlers) handler.SetMaterial(material);
    }

    public void EnableKeyword(string keyword)
    {
        foreach (var handler in _materialHandlers) handler.EnableKeyword(keyword);
    }

    public void DisableKeyword(string keyword)
    {
        foreach (var handler in _materialHandlers) handler.DisableKeyword(keyword);
    }

    public override void Clear()
    {
        propertyInfoMap.Clear();
        foreach (var handler in _materialHandlers)
        {
            handler.Clear();
            handler.Renderer.Values.Clear();
        }
    }

    protected override void OnLateUpdate()
    {
        if (propertyInfoMap.Count == 0) return;
        foreach (var handler in _materialHandlers)
            foreach (var info in propertyInfoMap.Values) info.WriteTo(handler.Renderer.Values);
        propertyInfoMap.Clear();
    }
}
