namespace Engine;

/// <summary>A component that the keyboard can write to or work.</summary>
public interface IFocusable : IMortal
{
    bool CanFocus { get; }

    void OnFocusGained() { }

    void OnFocusLost() { }

    /// <returns>False when the key means nothing here.</returns>
    bool OnKey(in InputEvent key);

    /// <summary>Written or half-written text.</summary>
    void OnText(in InputEvent input) { }
}

/// <summary>
/// Who gets the keys. A press gives the focus to what was pressed or takes it away. Tab hands it round among everything in the uppermost layer that
/// the pointer could reach, and a ring shows where it is; Return and the space bar then do what a click would.
/// </summary>
public static class Focus
{
    static readonly List<Component> Candidates = [];
    static Component? current;

    /// <summary>The component that has the focus; it may be one that only knows clicks.</summary>
    public static Component? Current
    {
        get => current is { IsActive: true } ? current : null;
        set
        {
            if (value == current) return;
            var before = current;
            current = value;
            // Also when the field is gone: the desktop's input method would go on taking keys that are meant for the game.
            Game.Window?.StopTextInput();
            if (before is IFocusable { IsAlive: true } loser) loser.OnFocusLost();
            if (current is IFocusable winner) winner.OnFocusGained();
        }
    }

    /// <summary>What has gone in the meantime loses the focus.</summary>
    internal static void Refresh()
    {
        if (current != null && Current == null) Current = null;
    }

    /// <summary>Hands one event of the keyboard to what has the focus.</summary>
    internal static void Answer(in InputEvent input)
    {
        if (input.Kind is InputKind.Text or InputKind.Composition) (Current as IFocusable)?.OnText(input);
        else if (input.Kind == InputKind.KeyDown) Press(input);
    }

    static void Press(in InputEvent input)
    {
        if (Current is IFocusable focusable && focusable.OnKey(input))
        {
            if (input.Key == "Escape") Input.TakeBack();
            return;
        }
        if (input.Key == "Tab") Move((input.Modifiers & KeyModifiers.Shift) == 0 ? 1 : -1);
        else if (ScrollArea.Press(input.Key) || input.IsRepeat) return;
        else if (input.Key is "Return" or "Space" && Current is IPointerClick && CanFocus(Current)) Pointer.Click(Current.Object);
        else KeyPress.Press(input.Key);
    }

    /// <summary>The press decides, whatever it met.</summary>
    internal static void Follow(SceneObject? pressed)
    {
        FocusRing.Hide();
        Current = pressed?.FindAbove<IFocusable>() is { CanFocus: true } owner ? (Component)owner : null;
    }

    static void Move(int step)
    {
        for (int i = Interface.Sorted.Count - 1; i >= 0; i--)
        {
            Candidates.Clear();
            Interface.Sorted[i].Object.FindAll(Candidates);
            Candidates.RemoveAll(static c => !CanFocus(c));
            if (Candidates.Count == 0) continue;
            int index = current == null ? -1 : Candidates.IndexOf(current);
            Current = Candidates[index < 0 ? (step > 0 ? 0 : Candidates.Count - 1) : (index + step + Candidates.Count) % Candidates.Count];
            // A field shows by its caret that it has the focus.
            if (Current is TextField) FocusRing.Hide(); else FocusRing.Show(Current!.Object);
            return;
        }
    }

    static bool CanFocus(Component component) => component.IsActive && component is IFocusable { CanFocus: true } or IPointerClick and not IFocusable
        && component.Transform is RectTransform place && Pointer.Reaches(place);
}
