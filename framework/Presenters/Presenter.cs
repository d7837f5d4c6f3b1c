using System.Globalization;
using R3;

namespace DaluFramework;

/// <summary>
/// Drives a view. Its freeze counter lets one action run at a time: while the presenter is busy or frozen from outside, actions are
/// dropped, and deferred ones wait for their turn.
/// </summary>
public abstract partial class Presenter : IDisposable
{
    readonly Queue<Func<Task>> pendingTasks = [];
    readonly List<Presenter> children = [];
    readonly DisposableList disposables = new();

    /// <summary>How many hold the presenter: those that froze it, and its own running action. Watched while developing: one hold too many
    /// is a dead screen.</summary>
    public int FrozenCount { get; private set; }

    protected bool IsFrozen => FrozenCount > 0;

    /// <summary>Disposed with the presenter, in this order; what comes later is disposed at once.</summary>
    protected ICollection<IDisposable> Disposables => disposables;

    protected void AddChild(Presenter child) => children.Add(child);

    protected void RemoveChild(Presenter child) => children.Remove(child);

    public virtual void Dispose()
    {
        disposables.Dispose();
        foreach (var child in children.ToArray()) child.Dispose();
        children.Clear();
        GC.SuppressFinalize(this);
    }

    public virtual void Freeze()
    {
        FrozenCount++;
        foreach (var child in children.ToArray()) child.Freeze();
    }

    public virtual void Unfreeze()
    {
        foreach (var child in children.ToArray()) child.Unfreeze();
        if (FrozenCount == 0) return;
        FrozenCount--;
        OnTaskEnd();
    }

    public virtual void OnBackKey() { }

    /// <summary>Runs the action now, or not at all when the presenter is busy or frozen.</summary>
    protected void ExecuteTask(Func<Task> action)
    {
        if (!IsFrozen) Report(ExecuteTaskInternal(action));
    }

    protected void ExecuteTask(Action action) => ExecuteTask(() =>
    {
        action();
        return Task.CompletedTask;
    });

    /// <summary>Runs the action now, or as soon as the presenter is free and those queued before have ended.</summary>
    protected void ExecuteTaskLater(Func<Task> action)
    {
        if (IsFrozen) pendingTasks.Enqueue(action); else ExecuteTask(action);
    }

    /// <summary>Runs an action under the presenter's hold without asking whether it is free.</summary>
    protected async Task ExecuteTaskInternal(Func<Task> action)
    {
        FrozenCount++;
        try
        {
            await action();
        }
        finally
        {
            FrozenCount--;
        }
        OnTaskEnd();
    }

    void OnTaskEnd()
    {
        if (!IsFrozen && pendingTasks.TryDequeue(out var next)) ExecuteTask(next);
    }

    async void Report(Task task)
    {
        try
        {
            await task;
        }
        catch (Exception e)
        {
            if (e is not OperationCanceledException) Log.Error($"An action of {GetType().Name} failed.", e);
        }
    }

    /// <summary>Waits for the task, and then until the presenter is free.</summary>
    protected async Task SelfTaskCompletion(Task task)
    {
        await task;
        while (IsFrozen) await Frames.Next();
    }

    /// <summary>Waits for the stream's end, and then until the presenter is free.</summary>
    protected async Task<T> SelfTaskCompletion<T>(Observable<T> stream)
    {
        var last = stream.LastAsync();
        await SelfTaskCompletion(last);
        return last.Result;
    }

    /// <summary>Runs an action for each value that arrives while the presenter is free. A missing stream is no mistake.</summary>
    protected void SubscribeEventToTask<T>(Observable<T>? stream, Func<T, Task> handler, ICollection<IDisposable>? owner = null)
    {
        if (stream != null) (owner ?? disposables).Add(stream.Subscribe(value => ExecuteTask(() => handler(value))));
    }

    protected void SubscribeEventToTask<T>(Observable<T>? stream, Action<T> handler, ICollection<IDisposable>? owner = null)
    {
        if (stream != null) (owner ?? disposables).Add(stream.Subscribe(value => ExecuteTask(() => handler(value))));
    }

    /// <summary>Each event switches the root screen.</summary>
    public void BindEventToNavigation(Observable<Unit>? stream, PresenterLocator locator) =>
        SubscribeEventToTask(stream, _ => (Task)Application.Instance.SwitchPresenterAsync(locator, RootTransitionType.Default, clearHistory: false));

    public static bool TryGetParameter(IReadOnlyDictionary<string, object?> parameters, string key, out int value)
    {
        bool found = parameters.TryGetValue(key, out object? stored);
        value = found ? Convert.ToInt32(stored, CultureInfo.InvariantCulture) : 0;
        return found;
    }

    public static bool TryGetParameter(IReadOnlyDictionary<string, object?> parameters, string key, out long value)
    {
        bool found = parameters.TryGetValue(key, out object? stored);
        value = found ? Convert.ToInt64(stored, CultureInfo.InvariantCulture) : 0;
        return found;
    }

    /// <summary>Takes the value itself, its name or its number.</summary>
    public static bool TryGetParameter<T>(IReadOnlyDictionary<string, object?> parameters, string key, out T value) where T : struct, Enum
    {
        value = default;
        if (!parameters.TryGetValue(key, out object? stored)) return false;
        switch (stored)
        {
            case T same:
                value = same;
                return true;
            case string name:
                return Enum.TryParse(name, out value);
            default:
                value = (T)Enum.ToObject(typeof(T), Convert.ToInt32(stored, CultureInfo.InvariantCulture));
                return true;
        }
    }
}
