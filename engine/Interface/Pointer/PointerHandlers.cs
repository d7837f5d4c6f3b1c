namespace Engine;

// A component that implements one of these hears of the pointer on its object and on everything below that has no such component itself.

/// <summary>The primary button went down here.</summary>
public interface IPointerDown { void OnPointerDown(PointerEvent e); }

/// <summary>The press that began here has ended, wherever the pointer is now. Comes before the click.</summary>
public interface IPointerUp { void OnPointerUp(PointerEvent e); }

/// <summary>Pressed and released on the same object, without a drag in between.</summary>
public interface IPointerClick
{
    void OnPointerClick(PointerEvent e);

    /// <summary>Would a click do anything now?</summary>
    bool IsInteractable => true;
}

/// <summary>The pointer came. While a press lasts, only the object where it began hears of coming and going.</summary>
public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }

public interface IPointerExit { void OnPointerExit(PointerEvent e); }

/// <summary>
/// Follows the pointer while it is held. A drag begins when the pointer has gone some way; a press on another object ends then, without a click.
/// </summary>
public interface IDrag
{
    /// <summary>The button went down; it may become a drag.</summary>
    void OnDragPossible(PointerEvent e) { }

    void OnDragBegin(PointerEvent e) { }

    void OnDrag(PointerEvent e);

    void OnDragEnd(PointerEvent e) { }
}

/// <summary>The wheel was turned above this.</summary>
public interface IWheel { void OnWheel(PointerEvent e); }
