namespace Engine;

/// <summary>Fades everything below its object, and can take all of it out of the pointer's reach.</summary>
public sealed class Group : Component
{
    float alpha = 1;

    [Authored]
    public float Alpha
    {
        get => alpha;
        set
        {
            if (alpha == value) return;
            alpha = value;
            Interface.Change();
        }
    }

    /// <summary>False lets the pointer through to what lies behind.</summary>
    [Authored] public bool TakesPointer { get; set; } = true;

    protected internal override void OnEnabled() => Interface.Change();

    protected internal override void OnDisabled() => Interface.Change();
}
