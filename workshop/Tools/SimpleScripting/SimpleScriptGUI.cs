namespace Tavit.SimpleScripting;

/// <summary>
/// The box at the lower edge in which a script's people speak, and the screen at its end. Return, Control or a click on the box goes on; the first
/// moments of a line only hear that the reader is in a hurry.
/// </summary>
public sealed class SimpleScriptGUI
{
    const float WaitThreshold = 1e-4f;
    /// <summary>While one of them is down, the script races on. On a Mac, GUI keys are called Command.</summary>
    static readonly string[] HurryKeys = ["Left Ctrl", "Right Ctrl", "Left GUI", "Right GUI", "Left Command", "Right Command"];

    /// <summary>Seconds.</summary>
    [Authored] public float newTextInputDelay = .3f, cursorBlinkDuration = .8f;
    /// <summary>Lengths on a screen of the base height.</summary>
    [Authored] public float sideMargin = 160, bottomMargin = 32, textMargin = 16, cursorSize = 32,
        boxHeight = 200, speakerBoxWidth = 300, speakerBoxHeight = 80, baseScreenHeight = 1080;
    [Authored] public int fontSize = 32;

    /// <summary>These lie directly on the screen.</summary>
    [Authored] RectTransform? _dialogFrame, _speakerFrame;
    [Authored] Text? _dialogText, _speakerText, _cursor, _endText;
    [Authored] SceneObject? _end;

    readonly CursorBlinker cursorBlinker = new();
    float textInputDelayRemaining;

    public sealed class CursorBlinker
    {
        float blinkTimeRemaining;

        public bool IsVisible { get; private set; } = true;

        public void Restart(float blinkDuration) => (IsVisible, blinkTimeRemaining) = (true, blinkDuration);

        public void Update(float blinkDuration, float deltaTime)
        {
            if (blinkTimeRemaining <= 0) (IsVisible, blinkTimeRemaining) = (!IsVisible, blinkTimeRemaining + blinkDuration);
            blinkTimeRemaining -= deltaTime;
        }
    }

    public bool IsVisible { get; set; }

    public bool IsWaiting { get; private set; }

    public string SpeakerName { get; set; } = "";

    public string Text { get; private set; } = "";

    /// <summary>Why the script can't go on.</summary>
    public string Error { get; set; } = "";

    /// <summary>From the upper left corner of the screen, as everything here.</summary>
    Rect DialogFrame => Place(
        sideMargin, baseScreenHeight - bottomMargin - boxHeight,
        Canvas.Width * baseScreenHeight / Canvas.Height - 2 * sideMargin, boxHeight);

    Rect SpeakerFrame => Place(sideMargin, baseScreenHeight - bottomMargin - boxHeight - speakerBoxHeight, speakerBoxWidth, speakerBoxHeight);

    Rect Place(float x, float y, float width, float height) => new(Scaled(x), Scaled(y), Scaled(width), Scaled(height));

    float Scaled(float length) => MathF.Round(length * Canvas.Height / baseScreenHeight);

    public void SetText(string text)
    {
        Text = text;
        SetWaiting(true);
        (IsVisible, textInputDelayRemaining) = (true, newTextInputDelay);
    }

    public void SetWaiting(bool shouldWait)
    {
        if (IsWaiting == shouldWait) return;
        IsWaiting = shouldWait;
        cursorBlinker.Restart(cursorBlinkDuration);
    }

    public void Update(float deltaTime)
    {
        if (!IsWaiting) return;
        bool isReady = textInputDelayRemaining <= WaitThreshold;
        if (isReady) cursorBlinker.Update(cursorBlinkDuration, deltaTime);
        if (WantsToGoOn())
        {
            if (isReady) SetWaiting(false); else textInputDelayRemaining = 0;
        }
        textInputDelayRemaining -= deltaTime;
    }

    bool WantsToGoOn()
    {
        foreach (var input in Input.Events)
            if (input is { Kind: InputKind.KeyDown, Key: "Return" or "Keypad Enter", IsRepeat: false }) return true;
        if (HurryKeys.Any(Input.IsHeld)) return true;
        var pointer = Canvas.FromPixels(Input.Pointer);
        return Input.WasPressed && DialogFrame.Contains(new(pointer.X + Canvas.Width / 2, Canvas.Height / 2 - pointer.Y));
    }

    /// <summary>Shows how things stand, as far as there is something to show it with.</summary>
    internal void Draw(SimpleScriptPlayer owner)
    {
        bool isOver = owner.IsComplete || owner.HasError, isSpeaking = IsVisible && !isOver;
        Rect dialog = DialogFrame, text = GUIUtilities.ExpandRect(dialog, -Scaled(textMargin)), speaker = SpeakerFrame;
        float cursor = Scaled(cursorSize);
        Show(_dialogFrame, isSpeaking, dialog);
        Show(_speakerFrame, isSpeaking, speaker);
        Write(_dialogText, isSpeaking, text, Text);
        Write(_speakerText, isSpeaking, GUIUtilities.ExpandRect(speaker, -Scaled(textMargin)), SpeakerName);
        Write(_cursor, isSpeaking && IsWaiting && textInputDelayRemaining <= WaitThreshold && cursorBlinker.IsVisible,
            new(text.Right - cursor, text.Upper - cursor, cursor, cursor), "▼");
        if (_end != null) _end.Active = isOver;
        if (isOver && _endText != null) _endText.Value = owner.HasError ? $"スクリプトエラー\n{Error}" : "スクリプト完了";
    }

    void Write(Text? element, bool isShown, Rect place, string text)
    {
        Show(element?.Rectangle, isShown, place);
        if (isShown && element != null) (element.Value, element.FontSize) = (text, Scaled(fontSize));
    }

    static void Show(RectTransform? element, bool isShown, Rect place)
    {
        if (element == null) return;
        element.Object.Active = isShown;
        if (!isShown) return;
        element.Resize(place.Size);
        element.LocalPosition = new(place.Center.X - Canvas.Width / 2, Canvas.Height / 2 - place.Center.Y, 0);
    }
}
