namespace Engine;

/// <summary>Cuts everything below its object to the object's rectangle. It knows upright rectangles only.</summary>
public sealed class Clip : Component
{
    /// <summary>How far below and above, in units, things stay visible: the shadow of the last row, a badge that stands out.</summary>
    [Authored] public float Margin { get; set; }

    protected internal override void OnEnabled() => Interface.Change();

    protected internal override void OnDisabled() => Interface.Change();
}
