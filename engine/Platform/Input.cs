namespace Engine;

public enum InputKind { PointerMoved, PointerDown, PointerUp, Wheel, KeyDown, KeyUp, Text, Composition }

/// <summary>Something that the player did.</summary>
/// <param name="Position">The pointer in window pixels from the upper left corner; for the wheel, how far it turned.</param>
/// <param name="Button">1 is the primary button.</param>
/// <param name="Key">The key by its name, "Escape", "Return", "A".</param>
/// <param name="Text">What was typed, or is being composed.</param>
/// <param name="Cursor">Where the cursor stands within the composition.</param>
/// <param name="IsRepeat">The key is being held; for the pointer, this is the second press of a double click.</param>
public readonly record struct InputEvent(InputKind Kind, Vector2 Position = default, int Button = 0, string Key = "", string Text = "",
    KeyModifiers Modifiers = KeyModifiers.None, int Cursor = 0, bool IsRepeat = false);

[Flags]
public enum KeyModifiers { None = 0, Shift = 1, Control = 2, Alt = 4 }

/// <summary>What arrived since the last frame, in its order.</summary>
public static class Input
{
    static List<InputEvent> arriving = [], current = [];
    static readonly HashSet<string> Held = [];
    /// <summary>Keys that go down before this time are left out.</summary>
    static double keysFrom;

    public static IReadOnlyList<InputEvent> Events => current;

    /// <summary>In window pixels from the upper left corner.</summary>
    public static Vector2 Pointer { get; private set; }

    public static bool IsPointerDown { get; private set; }

    /// <summary>The primary button went down in this frame.</summary>
    public static bool WasPressed { get; private set; }

    /// <summary>The back key, or the mouse's back button, was pressed in this frame.</summary>
    public static bool WasBackPressed { get; private set; }

    /// <summary>What was pressed had another meaning: it ended what a field was composing.</summary>
    internal static void TakeBack() => WasBackPressed = false;

    /// <summary>Keys that go down within these seconds are left out: they are meant for what the player has just seen.</summary>
    public static void DropKeys(float seconds) => keysFrom = Time.Now + seconds;

    /// <summary>A key is down, by its name.</summary>
    public static bool IsHeld(string key) => Held.Contains(key);

    /// <summary>The window reports here; so do tests.</summary>
    public static void Add(InputEvent input) => arriving.Add(input);

    /// <summary>For tests and tools: no key is held, and nothing arrives.</summary>
    public static void Release()
    {
        arriving.Clear();
        Held.Clear();
        IsPointerDown = false;
        keysFrom = 0;
    }

    internal static void BeginFrame()
    {
        (arriving, current) = (current, arriving);
        arriving.Clear();
        if (Time.Now < keysFrom) current.RemoveAll(static input => input is { Kind: InputKind.KeyDown } or { Kind: InputKind.PointerDown, Button: 4 });
        WasPressed = WasBackPressed = false;
        foreach (var input in current)
        {
            if (input.Kind == InputKind.KeyDown) Held.Add(input.Key);
            else if (input.Kind == InputKind.KeyUp) Held.Remove(input.Key);
            switch (input.Kind)
            {
                case InputKind.PointerMoved:
                    Pointer = input.Position;
                    break;
                case InputKind.PointerDown or InputKind.PointerUp when input.Button == 1:
                    Pointer = input.Position;
                    IsPointerDown = input.Kind == InputKind.PointerDown;
                    WasPressed |= IsPointerDown;
                    break;
                case InputKind.PointerDown when input.Button == 4:
                case InputKind.KeyDown when input is { Key: "Escape", IsRepeat: false }:
                    WasBackPressed = true;
                    break;
            }
        }
    }
}
