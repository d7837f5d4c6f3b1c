namespace DALU2;

/// <summary>A component of which the stage has exactly one, found by its type.</summary>
public abstract class StageSingleton<T> : Component where T : StageSingleton<T>
{
    public static bool HasInstance => Sole<T>.Exists;

    /// <exception cref="InvalidOperationException">No stage is loaded.</exception>
    public static T Instance => Sole<T>.Instance;

    protected override void OnCreated() => Sole<T>.Instance = (T)this;
}

/// <summary>The same for a component that has another base.</summary>
static class Sole<T> where T : Component
{
    static T? instance;

    public static bool Exists => instance.Alive() != null;

    public static T Instance
    {
        get => instance.Alive() ?? (instance = Scene.FindAnywhere<T>(inactive: true))
            ?? throw new InvalidOperationException($"There is no {typeof(T).Name}: no stage is loaded.");
        set => instance = value;
    }
}
