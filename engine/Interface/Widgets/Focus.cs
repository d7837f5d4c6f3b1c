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
/// Who gets the keys. A press gives the focus to what was pressed or takes it away; Tab hands it on within the uppermost layer that has anybody
/// to give it to.
/// </summary>
public static class Focus
{
    static readonly List<IFocusable> Candidates = [];
    static IFocusable? current;

    public static IFocusable? Current
    {
        get => current.Alive() is Component { IsActive: true } ? current : null;
        set
        {
            if (value == current) return;
            var before = current;
            current = value;
            before.Alive()?.OnFocusLost();
            current?.OnFocusGained();
        }
    }

    internal static void Update()
    {
        if (current != null && Current == null) Current = null;
        for (int i = 0; i < Input.Events.Count; i++)
        {
            var input = Input.Events[i];
            switch (input.Kind)
            {
                case InputKind.KeyDown when Current?.OnKey(input) != true && input.Key == "Tab":
                    Move((input.Modifiers & KeyModifiers.Shift) == 0 ? 1 : -1);
                    break;
                case InputKind.Text or InputKind.Composition:
                    Current?.OnText(input);
                    break;
            }
        }
    }

    /// <summary>The press decides, whatever it met.</summary>
    internal static void Press(SceneObject? pressed)
    {
        var owner = pressed?.FindAbove<IFocusable>();
        Current = owner is { CanFocus: true } ? owner : null;
    }

    static void Move(int step)
    {
        for (int i = Interface.Sorted.Count - 1; i >= 0; i--)
        {
            Candidates.Clear();
            Interface.Sorted[i].Object.FindAll(Candidates);
            Candidates.RemoveAll(static c => !c.CanFocus || c is not Component { IsActive: true });
            if (Candidates.Count == 0) continue;
            int index = current == null ? -1 : Candidates.IndexOf(current);
            Current = Candidates[index < 0 ? (step > 0 ? 0 : ^1) : (index + step + Candidates.Count) % Candidates.Count];
            return;
        }
    }
}
