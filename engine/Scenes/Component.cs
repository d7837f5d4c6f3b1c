namespace Engine;

/// <summary>
/// A piece of behaviour on a <see cref="SceneObject"/>. Override only what is needed: components without an update cost nothing in a
/// frame.
/// </summary>
/// <remarks>
/// The order of a life: constructor, authored fields, <see cref="OnCreated"/> at once inside the call that adds or instantiates (after
/// all objects of a template exist), <see cref="OnEnabled"/>, then <see cref="OnStarted"/> once before the first frame in which the
/// component is active, updates, <see cref="OnDisabled"/>, <see cref="OnDestroyed"/>. A callback that throws is logged with the
/// object's path, and the frame goes on.
/// </remarks>
public abstract class Component : IMortal
{
    bool enabled = true;

    /// <summary>Set before <see cref="OnCreated"/>; never changes.</summary>
    public SceneObject Object { get; internal set; } = null!;

    public Transform Transform => Object.Transform;

    public bool IsAlive { get; internal set; }

    internal bool Created, Running, Started;
    internal string? LastFault;

    /// <summary>Switching it on or off calls <see cref="OnEnabled"/> or <see cref="OnDisabled"/> at once.</summary>
    [Authored]
    public bool Enabled
    {
        get => enabled;
        set
        {
            enabled = value;
            Refresh();
        }
    }

    /// <summary>True while the component and all objects above it are switched on.</summary>
    public bool IsActive => enabled && IsAlive && Object.IsActive;

    protected internal virtual void OnCreated() { }
    protected internal virtual void OnEnabled() { }
    protected internal virtual void OnStarted() { }
    protected internal virtual void OnUpdate() { }
    /// <summary>Between updates and late updates, where poses are written.</summary>
    protected internal virtual void OnAnimate() { }
    protected internal virtual void OnLateUpdate() { }
    protected internal virtual void OnDisabled() { }
    protected internal virtual void OnDestroyed() { }

    public void Destroy() => World.DestroyLater(this);

    public void DestroyNow() => World.Destroy(this);

    internal void Refresh()
    {
        if (!Created || Running == IsActive) return;
        Running = !Running;
        if (Running)
        {
            World.Enter(this);
            World.Call(this, static c => c.OnEnabled());
        }
        else
        {
            World.Leave(this);
            World.Call(this, static c => c.OnDisabled());
        }
    }

    public override string ToString() => $"{GetType().Name} on {Object}";
}
