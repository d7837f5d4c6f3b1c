using System.Diagnostics.CodeAnalysis;

namespace Tavit;

/// <summary>All colliders of a scene. Through it, those that are meant to act on other characters' bones too.</summary>
public sealed class SpringBoneSceneColliders : Component
{
    /// <summary>Wants to know when colliders come and go.</summary>
    public interface IListener
    {
        void OnRegisterCollider();
        void OnUnregisterCollider();
    }

    static SpringBoneSceneColliders? instance;
    readonly List<SpringCollider> colliders = [];
    readonly List<IListener> listeners = [];

    public IReadOnlyList<SpringCollider> Colliders => colliders;

    internal static bool HasInstance => instance != null;

    public static bool TryGetInstance([NotNullWhen(true)] out SpringBoneSceneColliders? registry) => (registry = instance) != null;

    /// <summary>Of all that the scene's registry knows.</summary>
    internal static void CachePerFrameData()
    {
        if (instance == null) return;
        foreach (var collider in instance.colliders) collider.CachePerFrameData();
    }

    public void RegisterCollider(SpringCollider collider)
    {
        if (colliders.Contains(collider)) return;
        colliders.Add(collider);
        foreach (var listener in listeners) listener.OnRegisterCollider();
    }

    public void UnregisterCollider(SpringCollider collider)
    {
        if (!colliders.Remove(collider)) return;
        foreach (var listener in listeners) listener.OnUnregisterCollider();
    }

    public void RegisterListener(IListener listener)
    {
        if (!listeners.Contains(listener)) listeners.Add(listener);
    }

    public void UnregisterListener(IListener listener) => listeners.Remove(listener);

    protected override void OnCreated() => instance = this;

    protected override void OnStarted() => instance = this;

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
    }
}
