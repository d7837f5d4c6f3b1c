using System.Reflection;

namespace Engine;

/// <summary>Everything that lives: calls components in the frame's order and lets go of what was destroyed.</summary>
static class World
{
    static readonly Dictionary<Type, Duties> KnownDuties = [];
    static readonly Roster Updates = new(typeof(UpdateOrder)), Animations = new(typeof(AnimationOrder)), LateUpdates = new(typeof(LateOrder));
    static readonly List<Component> Newcomers = [];
    static readonly List<IMortal> Doomed = [];

    /// <summary>What a kind of component overrides, and where in the frame it wants to run.</summary>
    sealed record Duties(int Update, int Animation, int Late);

    public static void Create(Component component)
    {
        if (component.Created || !component.IsAlive) return;
        component.Created = true;
        Call(component, static c => c.OnCreated());
        (component as TimelineTarget)?.Remember();
    }

    public static void Enter(Component component)
    {
        if (component.Started) Enlist(component); else Newcomers.Add(component);
    }

    public static void Leave(Component component)
    {
        if (!component.Started) return;
        var duties = DutiesOf(component);
        Updates.Remove(component, duties.Update);
        Animations.Remove(component, duties.Animation);
        LateUpdates.Remove(component, duties.Late);
    }

    /// <summary>
    /// Before the updates, and once more before the animation: no component is seen before it started. What a start brings into play starts in the
    /// same frame.
    /// </summary>
    public static void Start()
    {
        for (int i = 0; i < Newcomers.Count; i++)
        {
            var component = Newcomers[i];
            // It may have been switched off since, or on twice.
            if (!component.Running || component.Started) continue;
            component.Started = true;
            Enlist(component);
            Call(component, static c => c.OnStarted());
        }
        Newcomers.Clear();
    }

    public static void Update() => Updates.Run(static c => c.OnUpdate());

    public static void Animate() => Animations.Run(static c => c.OnAnimate());

    public static void LateUpdate() => LateUpdates.Run(static c => c.OnLateUpdate());

    public static void DestroyLater(IMortal thing)
    {
        if (thing.IsAlive && !Doomed.Contains(thing)) Doomed.Add(thing);
    }

    public static void Bury()
    {
        for (int i = 0; i < Doomed.Count; i++)
        {
            if (Doomed[i] is SceneObject tree) Destroy(tree); else Destroy((Component)Doomed[i]);
        }
        Doomed.Clear();
    }

    public static void Destroy(SceneObject tree)
    {
        if (!tree.IsAlive) return;
        tree.Active = false;
        Finish(tree);
        tree.Transform.Leave();
    }

    static void Finish(SceneObject tree)
    {
        foreach (var child in tree.Transform.Children.ToArray()) Finish(child.Object);
        foreach (var component in tree.Components.ToArray()) Destroy(component);
        tree.IsAlive = false;
    }

    public static void Destroy(Component component)
    {
        if (!component.IsAlive) return;
        component.Enabled = false;
        if (component.Created) Call(component, static c => c.OnDestroyed());
        component.IsAlive = false;
        component.Object.Detach(component);
    }

    public static void Call(Component component, Action<Component> callback)
    {
        try
        {
            callback(component);
        }
        catch (Exception e)
        {
            // What fails in every frame would fill the disk.
            string fault = e.ToString();
            if (component.LastFault == fault) return;
            component.LastFault = fault;
            Log.Error($"{component} failed.", e);
        }
    }

    static void Enlist(Component component)
    {
        var duties = DutiesOf(component);
        Updates.Add(component, duties.Update);
        Animations.Add(component, duties.Animation);
        LateUpdates.Add(component, duties.Late);
    }

    static Duties DutiesOf(Component component)
    {
        var type = component.GetType();
        if (KnownDuties.TryGetValue(type, out var duties)) return duties;
        var runs = type.GetCustomAttribute<RunsAttribute>() ?? new();
        return KnownDuties[type] = new(Place("OnUpdate", (int)runs.Update), Place("OnAnimate", (int)runs.Animation),
            Place("OnLateUpdate", (int)runs.Late));

        int Place(string method, int order) =>
            type.GetMethod(method, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public)!.DeclaringType == typeof(Component)
                ? Roster.Nowhere : order;
    }
}
