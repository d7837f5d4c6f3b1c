using Engine;

namespace DALU2;

/// <summary>A component of which the stage has exactly one, found by its type.</summary>
public abstract class StageSingleton<T> : Component where T : StageSingleton<T>
{
    static T? instance;

    public static bool HasInstance => instance.Alive() != null;

    /// <exception cref="InvalidOperationException">No stage is loaded.</exception>
    public static T Instance => instance.Alive() ?? (instance = Scene.FindAnywhere<T>(inactive: true))
        ?? throw new InvalidOperationException($"There is no {typeof(T).Name}: no stage is loaded.");

    protected override void OnCreated() => instance = (T)this;
}
