namespace Engine;

/// <summary>A set of objects that come and go together. Several may be loaded, even two of one name; one takes new objects.</summary>
public sealed class Scene
{
    static readonly List<Scene> Loaded = [];
    static Scene? active;
    readonly List<SceneObject> roots = [];

    Scene(string name) => Name = name;

    /// <summary>Holds what outlives scene changes.</summary>
    public static Scene Lasting { get; } = new("Lasting");

    /// <summary>New objects without a parent land here.</summary>
    public static Scene Active
    {
        get => active ??= Create("Main");
        set => active = Loaded.Contains(value) ? value : throw new ArgumentException($"The scene \"{value.Name}\" is not loaded.");
    }

    /// <summary>All loaded scenes, oldest first, without <see cref="Lasting"/>.</summary>
    public static IReadOnlyList<Scene> All => Loaded;

    public string Name { get; }

    public IReadOnlyList<SceneObject> Roots => roots;

    public static Scene Create(string name)
    {
        var scene = new Scene(name);
        Loaded.Add(scene);
        return scene;
    }

    /// <summary>Loads the scene that the shipped resource "Scenes/{name}" describes, beside those already open.</summary>
    public static async Task<Scene> LoadAsync(string name)
    {
        var template = await Resources.LoadAsync<Template>($"Scenes/{name}")
            ?? throw new FileNotFoundException($"There is no scene named \"{name}\".");
        var scene = Create(name);
        template.Fill(scene);
        return scene;
    }

    /// <summary>Loads a scene, makes it the active one and unloads all others.</summary>
    public static async Task<Scene> LoadAloneAsync(string name)
    {
        Scene[] others = [.. Loaded];
        var scene = await LoadAsync(name);
        Active = scene;
        foreach (var other in others) other.Unload();
        return scene;
    }

    /// <summary>Destroys everything in the scene at the end of this frame's updates.</summary>
    public void Unload()
    {
        foreach (var root in roots) root.Destroy();
        Loaded.Remove(this);
        if (active == this) active = Loaded.LastOrDefault();
    }

    /// <summary>The first component of this kind in the scene.</summary>
    public T? Find<T>(bool inactive = false) where T : class
    {
        foreach (var root in roots)
            if (root.Find<T>(inactive) is { } found) return found;
        return null;
    }

    public List<T> FindAll<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var root in roots) root.FindAll(found, inactive);
        return found;
    }

    /// <summary>The first component of this kind in all loaded scenes.</summary>
    public static T? FindAnywhere<T>(bool inactive = false) where T : class
    {
        foreach (var scene in Loaded)
            if (scene.Find<T>(inactive) is { } found) return found;
        return Lasting.Find<T>(inactive);
    }

    internal void Add(SceneObject root)
    {
        if (root.Transform.Parent != null) root.Transform.SetParent(null, keepWorld: true);
        root.Scene?.roots.Remove(root);
        roots.Add(root);
        SetScene(root);
    }

    internal void Remove(SceneObject root) => roots.Remove(root);

    internal void SetScene(SceneObject tree)
    {
        tree.Scene = this;
        foreach (var child in tree.Transform.Children) SetScene(child.Object);
    }

    public override string ToString() => Name;
}
