namespace Tavit;

/// <summary>Something in the scene that pushes spring bones.</summary>
[Runs(Late = LateOrder.Wind)]
public abstract class ForceProvider : Component
{
    public virtual bool IsActiveThisFrame() => false;

    /// <returns>An acceleration in the world.</returns>
    public virtual Vector3 GetForceOnBone(SpringBone springBone) => default;

    protected override void OnStarted() => ForceProviderManager.GetInstance().RegisterProvider(this);

    protected override void OnDestroyed() => ForceProviderManager.GetInstance().UnregisterProvider(this);
}

/// <summary>All force providers, the disabled ones too.</summary>
public sealed class ForceProviderManager
{
    static readonly ForceProviderManager Instance = new();
    readonly List<ForceProvider> forceProviders = [];

    ForceProviderManager() { }

    public IReadOnlyList<ForceProvider> ForceProviders => forceProviders;

    public static ForceProviderManager GetInstance() => Instance;

    public void RegisterProvider(ForceProvider provider)
    {
        if (!forceProviders.Contains(provider)) forceProviders.Add(provider);
    }

    public void UnregisterProvider(ForceProvider provider) => forceProviders.Remove(provider);
}

/// <summary>Pushes all bones alike, along its forward axis.</summary>
[Runs(Late = LateOrder.Wind)]
public sealed class ForceVolume : ForceProvider
{
    [Authored] public float strength = .01f;

    Vector3 forward;

    public override bool IsActiveThisFrame() => IsActive && strength > 1e-4f;

    public override Vector3 GetForceOnBone(SpringBone springBone) => strength * forward;

    protected override void OnCreated() => forward = Transform.Forward;

    protected override void OnLateUpdate() => forward = Transform.Forward;
}
