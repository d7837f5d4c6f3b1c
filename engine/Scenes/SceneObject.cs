namespace Engine;

/// <summary>A named thing in a scene: a place in the tree and components that give it looks and behaviour.</summary>
public sealed class SceneObject : IMortal
{
    static int count;

    readonly List<Component> components = [];
    bool active = true;

    /// <summary>Makes an object below a parent, or at the top of the active scene.</summary>
    /// <param name="transform">Its own transform, when it needs another kind than the plain one.</param>
    public SceneObject(string name, Transform? parent = null, Transform? transform = null)
    {
        Name = name;
        Transform = transform ?? new Transform();
        if (Transform.Object != null) throw new ArgumentException($"The transform already belongs to {Transform.Object}.", nameof(transform));
        Transform.Object = this;
        if (parent != null) Transform.SetParent(parent, keepWorld: false);
        else Scene.Active.Add(this);
        Layer = parent?.Object.Layer ?? 0;
    }

    public string Name { get; set; }

    /// <summary>No other object has it while the game runs: tools tell those of one name apart by it.</summary>
    public int InstanceID { get; } = Interlocked.Increment(ref count);

    /// <summary>0 to 31; cameras choose by it what they see. New objects take their parent's.</summary>
    public int Layer { get; set; }

    public Transform Transform { get; }

    /// <summary>The scene that holds the object's root.</summary>
    public Scene Scene { get; internal set; } = null!;

    public bool IsAlive { get; internal set; } = true;

    /// <summary>The object's own switch; see <see cref="IsActive"/> for whether it is in play.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value) return;
            active = value;
            Refresh();
        }
    }

    /// <summary>True when the object and all above it are switched on.</summary>
    public bool IsActive { get; private set; } = true;

    public IReadOnlyList<Component> Components => components;

    /// <summary>Names from the root to this object.</summary>
    public string Path => Transform.Parent is { } parent ? $"{parent.Object.Path}/{Name}" : Name;

    public T Add<T>() where T : Component, new() => (T)Add(new T());

    public Component Add(Type type) => Add((Component)Activator.CreateInstance(type, nonPublic: true)!);

    /// <summary>Adds a component made by its constructor; it is created and enabled before the call returns.</summary>
    public Component Add(Component component)
    {
        Attach(component);
        World.Create(component);
        component.Refresh();
        return component;
    }

    /// <summary>Adds without waking: code that assembles a whole tree calls <see cref="Awaken"/> at its end.</summary>
    internal void Attach(Component component)
    {
        if (component.Object != null) throw new ArgumentException($"{component} already has an object.");
        component.Object = this;
        component.IsAlive = true;
        components.Add(component);
    }

    /// <summary>Creates all components below, parents first, then enables those that are active.</summary>
    internal void Awaken()
    {
        var all = FindAll<Component>(inactive: true);
        foreach (var component in all) World.Create(component);
        foreach (var component in all) component.Refresh();
    }

    internal void Detach(Component component) => components.Remove(component);

    /// <summary>The first component of this kind on the object itself. Interfaces count too.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in components)
            if (component is T found) return found;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>The first component of this kind on the object or below it: parents before children, in sibling order.</summary>
    public T? Find<T>(bool inactive = false) where T : class
    {
        if (!inactive && !IsActive) return null;
        if (Get<T>() is { } own) return own;
        foreach (var child in Transform.Children)
            if (child.Object.Find<T>(inactive) is { } found) return found;
        return null;
    }

    public List<T> FindAll<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        FindAll(found, inactive);
        return found;
    }

    /// <summary>Adds to a list that the caller keeps, so that nothing is allocated.</summary>
    public void FindAll<T>(List<T> found, bool inactive = false) where T : class
    {
        if (!inactive && !IsActive) return;
        foreach (var component in components)
            if (component is T wanted) found.Add(wanted);
        foreach (var child in Transform.Children) child.Object.FindAll(found, inactive);
    }

    /// <summary>The nearest component of this kind on the object itself or above it.</summary>
    public T? FindAbove<T>() where T : class => Get<T>() ?? Transform.Parent?.Object.FindAbove<T>();

    /// <summary>At the end of this frame's updates; until then the object is still found.</summary>
    public void Destroy() => World.DestroyLater(this);

    public void DestroyNow() => World.Destroy(this);

    /// <summary>The object outlives scene changes from now on.</summary>
    public void Keep() => Scene.Lasting.Add(this);

    /// <summary>
    /// A copy of the whole tree. Components are made by their constructors and take over authored fields only; references into the tree
    /// point into the copy.
    /// </summary>
    public SceneObject Copy(Transform? parent = null) => ObjectCopier.Copy(this, parent);

    internal void Refresh()
    {
        bool now = IsAlive && active && (Transform.Parent?.Object.IsActive ?? true);
        if (now == IsActive) return;
        IsActive = now;
        for (int i = 0; i < components.Count; i++) components[i].Refresh();
        for (int i = 0; i < Transform.Children.Count; i++) Transform.Children[i].Object.Refresh();
    }

    public override string ToString() => IsAlive ? Path : $"{Name} (destroyed)";
}
