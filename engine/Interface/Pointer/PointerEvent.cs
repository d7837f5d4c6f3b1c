namespace Engine;

/// <summary>Where the pointer is and what it is doing. The same object is used again for the next event.</summary>
public sealed class PointerEvent
{
    /// <summary>In interface units; see <see cref="Canvas"/>.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>In window pixels from the upper left corner, for rays into the world.</summary>
    public Vector2 Pixel { get; internal set; }

    /// <summary>Where the press began.</summary>
    public Vector2 Start { get; internal set; }

    /// <summary>How far the pointer went since the last event; for the wheel, how far it turned, up being positive.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>The object where the press in progress began; none without a press.</summary>
    public SceneObject? Pressed { get; internal set; }
}
