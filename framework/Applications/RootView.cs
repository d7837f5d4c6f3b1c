using System.Reflection;
using R3;

namespace DaluFramework;

/// <summary>The view at the top of a root screen's scene. The scene comes and goes with it.</summary>
public class RootView : View
{
    [Authored] ButtonView? _backButton;

    public Scene Scene => Object.Scene;

    public virtual Observable<Unit> BackButtonEvent => _backButton?.OnClickObservable ?? Observable.Never<Unit>();

    public static async Task<T?> InstantiateWithSceneAsync<T>() where T : RootView => await InstantiateWithSceneAsync(typeof(T)) as T;

    /// <summary>Loads the scene that the view's class names, beside the present one, and makes it the active scene.</summary>
    /// <returns>Null when the class names no scene.</returns>
    public static async Task<RootView?> InstantiateWithSceneAsync(Type type)
    {
        if (type.GetCustomAttribute<SceneNameAttribute>()?.SceneName is not { } name) return null;
        var scene = await Scene.LoadAsync(name);
        var view = scene.FindAll<RootView>().FirstOrDefault(type.IsInstanceOfType)
            ?? throw new InvalidOperationException($"The scene \"{name}\" has no {type.Name}.");
        Scene.Active = scene;
        return view;
    }

    public override Task AppearAsync()
    {
        Scene.Active = Scene;
        Object.Active = true;
        return Task.CompletedTask;
    }

    public override void Dispose()
    {
        if (!IsAlive) return;
        Object.Active = false;
        Scene.Unload();
    }
}
