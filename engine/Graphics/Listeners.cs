namespace Engine;

/// <summary>
/// Callbacks that don't disturb each other: one that fails is logged, and those that come or go meanwhile change the next call.
/// </summary>
sealed class Listeners<T>(string occasion)
{
    Action<T>[] callbacks = [];

    public void Add(Action<T> callback) => callbacks = [.. callbacks, callback];

    public void Remove(Action<T> callback)
    {
        int index = Array.LastIndexOf(callbacks, callback);
        if (index >= 0) callbacks = [.. callbacks[..index], .. callbacks[(index + 1)..]];
    }

    public void Tell(T subject)
    {
        foreach (var callback in callbacks)
        {
            try
            {
                callback(subject);
            }
            catch (Exception e)
            {
                Log.Error($"{occasion} ({subject}), {callback.Method.DeclaringType?.Name}.{callback.Method.Name} failed.", e);
            }
        }
    }
}
