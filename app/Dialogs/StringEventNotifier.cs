namespace Vemlo;

/// <summary>Hands the named events of an animation to the owner of the view.</summary>
public sealed class StringEventNotifier : Component
{
    Action<string>? onAction;

    public void Initialize(Action<string> onAction) => this.onAction = onAction;

    /// <summary>Logged, because an event without a sound is silent otherwise.</summary>
    public void StringEvent(string name)
    {
        Log.Info($"string event: {name}");
        onAction?.Invoke(name);
    }
}
