namespace Engine;

/// <summary>
/// Everything below its object, drawn together. The layer with the higher depth is drawn later and meets the pointer first; of equal ones
/// the one that was switched on later.
/// </summary>
public sealed class InterfaceLayer : Component
{
    float depth;

    [Authored]
    public float Depth
    {
        get => depth;
        set
        {
            if (depth == value) return;
            depth = value;
            Interface.Sort();
        }
    }

    protected internal override void OnEnabled() => Interface.Add(this);

    protected internal override void OnDisabled() => Interface.Remove(this);
}
