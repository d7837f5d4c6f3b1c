using System.Reflection;

namespace DaluFramework;

/// <summary>What the player sees of a presenter: a component on an object that a template describes.</summary>
public abstract class View : Component, IDisposable
{
    /// <summary>Destroys the view's object with all that hangs below it.</summary>
    public virtual void Dispose()
    {
        if (IsAlive) Object.Destroy();
    }

    public virtual Task AppearAsync() => Task.CompletedTask;

    public virtual Task DisappearAsync() => Task.CompletedTask;

    public static Task<Template?> LoadTemplateAsync(string path) => Resources.LoadAsync<Template>(path);

    /// <summary>The path that the class, or its nearest base that has one, declares.</summary>
    public static string? GetTemplatePath<T>() where T : View => typeof(T).GetCustomAttribute<TemplatePathAttribute>()?.TemplatePath;

    public static Task<Template?> LoadTemplateAsync<T>() where T : View =>
        LoadTemplateAsync(GetTemplatePath<T>() ?? throw new InvalidOperationException($"{typeof(T).Name} has no template path."));

    /// <summary>A new copy of the template; its view, or null when it carries none of that class.</summary>
    public static T? InstantiateWithTemplate<T>(Template template, Transform? parent = null) where T : View =>
        template.Instantiate(parent).Get<T>();

    public static async Task<T?> InstantiateWithTemplateAsync<T>(Transform? parent = null) where T : View =>
        await LoadTemplateAsync<T>() is { } template ? InstantiateWithTemplate<T>(template, parent) : null;

    /// <summary>Makes the copies one by one as the sequence is gone through, anew each time.</summary>
    public static async Task<IEnumerable<T?>> InstantiateManyWithTemplateAsync<T>(int count) where T : View
    {
        var template = await LoadTemplateAsync<T>();
        return Enumerable.Range(0, count).Select(_ => InstantiateWithTemplate<T>(template!));
    }
}

/// <summary>Where a view's template lies among the shipped resources.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TemplatePathAttribute(string path) : Attribute
{
    public string TemplatePath { get; } = path;
}

/// <summary>The scene that holds a root view.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class SceneNameAttribute(string name) : Attribute
{
    public string SceneName { get; } = name;
}

/// <summary>The presenter that drives a root view.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RootPresenterAttribute(Type presenterType) : Attribute
{
    public Type PresenterType { get; } = presenterType;
}
