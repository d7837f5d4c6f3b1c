namespace Engine;

/// <summary>One line that the player writes. Japanese input shows what is being composed in its place.</summary>
public sealed class TextField : Text, IPointerDown, IDrag, IFocusable
{
    const float BlinkSeconds = .53f;
    /// <summary>How many UTF-16 units it takes; 0 for any number.</summary>
    [Authored] int limit;
    /// <summary>The player can write as soon as the field is there, wherever he has clicked.</summary>
    [Authored] bool takesFocus;
    /// <summary>Stands there while nothing is written.</summary>
    [Authored] string placeholder = "";
    [Authored] string selectionPaint = "selection", caretPaint = "blue", placeholderPaint = "outline";
    /// <summary>What is being composed, and what was when the player last left the field.</summary>
    string composed = "", unfinished = "";
    int composedCursor, caret, anchor;
    /// <summary>Where the press in progress began, and the frame in which the field was last entered.</summary>
    int pressed, entered;
    double lastMove;
    bool isCaretShown;

    public TextField() => (hasTags, Fit, TakesPointer) = (false, TextFit.Overflow, true);

    /// <summary>Raised with the whole text after each edit by the player, and when <see cref="Value"/> is set.</summary>
    public event Action<string>? Changed;

    /// <summary>Raised with the whole text when the player is done: by Return or by leaving the field.</summary>
    public event Action<string>? Ended;

    public bool IsInteractable
    {
        get;
        set
        {
            field = value;
            Redraw();
        }
    } = true;

    public int Limit
    {
        get => limit;
        set => limit = value;
    }

    public override string Value
    {
        get => base.Value;
        set
        {
            if (value == base.Value) return;
            SetSilently(value);
            Changed?.Invoke(base.Value);
        }
    }

    public bool IsFocused => Focus.Current == this;

    bool IsEmpty => Value == "" && composed == "";

    private protected override string Shown => IsEmpty ? placeholder : composed == "" ? Value : Value.Insert(caret, composed);

    private protected override Color Ink(Brush brush) => IsEmpty || !IsInteractable ? brush.ColorOf(placeholderPaint) : Color;

    /// <summary>Where the selection begins and ends in the value.</summary>
    (int Start, int End) Selection => (Math.Min(caret, anchor), Math.Max(caret, anchor));

    public void SetSilently(string value)
    {
        base.Value = Fitting(value, limit);
        caret = anchor = Math.Min(caret, base.Value.Length);
        composed = "";
        Reshape();
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        if (!takesFocus) return;
        Focus.Current = this;
        SelectAll();
    }

    bool IFocusable.CanFocus => IsInteractable;

    void IFocusable.OnFocusGained()
    {
        (anchor, caret, entered) = (0, Value.Length, Time.Frame);
        Touch();
        Reshape();
        PlaceInput();
    }

    void IFocusable.OnFocusLost()
    {
        (unfinished, composed) = (composed, "");
        if (unfinished != "") Replace(unfinished);
        anchor = caret;
        Reshape();
        Ended?.Invoke(Value);
    }

    void IPointerDown.OnPointerDown(PointerEvent e)
    {
        if (!IsFocused) return;
        pressed = PlaceUnder(e);
        // The press that enters the field selects all of it, so that what is written next takes its place.
        if (entered != Time.Frame) Select(anchor = pressed);
    }

    void IDrag.OnDrag(PointerEvent e)
    {
        if (!IsFocused) return;
        anchor = pressed;
        Select(PlaceUnder(e));
    }

    void IFocusable.OnText(in InputEvent input)
    {
        if (!IsInteractable) return;
        if (input.Kind == InputKind.Composition)
        {
            if (input.Text != "")
            {
                unfinished = "";
                if (caret != anchor) Replace("");
            }
            (composed, composedCursor) = (input.Text, input.Cursor);
            Touch();
            Reshape();
            PlaceInput();
        }
        else
        {
            composed = "";
            // Some input methods write by themselves what the player left unfinished; it stands there already.
            if (input.Text != unfinished) Replace(input.Text);
            unfinished = "";
        }
    }

    bool IFocusable.OnKey(in InputEvent key)
    {
        if (composed != "") return true;
        bool extends = (key.Modifiers & KeyModifiers.Shift) != 0, commands = (key.Modifiers & KeyModifiers.Control) != 0;
        var (start, end) = Selection;
        switch (key.Key)
        {
            case "Left": Move(start < end && !extends ? start : Beside(caret, -1), extends); return true;
            case "Right": Move(start < end && !extends ? end : Beside(caret, 1), extends); return true;
            case "Home" or "Up": Move(0, extends); return true;
            case "End" or "Down": Move(Value.Length, extends); return true;
            case "Backspace" or "Delete":
                if (start == end) anchor = Beside(caret, key.Key == "Delete" ? 1 : -1);
                Replace("");
                return true;
            case "Return" or "Keypad Enter":
                // The key may mean more: the decision of the dialog around.
                Focus.Current = null;
                return false;
            case "A" when commands:
                SelectAll();
                return true;
            case "C" or "X" when commands:
                if (start < end) Window.Clipboard = Value[start..end];
                if (start < end && key.Key == "X") Replace("");
                return true;
            case "V" when commands:
                Replace(Window.Clipboard);
                return true;
            default:
                return false;
        }
    }

    /// <summary>Puts a text in place of the selection, as much of it as there is room for.</summary>
    void Replace(string text)
    {
        var (start, end) = Selection;
        text = string.Concat(text.Where(c => !char.IsControl(c)));
        if (limit > 0) text = Fitting(text, Math.Max(0, limit - (Value.Length - (end - start))), isStrict: true);
        string before = Value;
        base.Value = before[..start] + text + before[end..];
        caret = anchor = start + text.Length;
        Touch();
        Reshape();
        PlaceInput();
        if (Value != before) Changed?.Invoke(Value);
    }

    void SelectAll()
    {
        anchor = 0;
        Move(Value.Length, extends: true);
    }

    void Move(int to, bool extends)
    {
        if (!extends) anchor = to;
        Select(to);
    }

    void Select(int to)
    {
        caret = to;
        Touch();
        Redraw();
        PlaceInput();
    }

    void Touch() => lastMove = Time.Now;

    /// <summary>The next place in the text that doesn't lie within a character.</summary>
    int Beside(int place, int step)
    {
        place = Math.Clamp(place + step, 0, Value.Length);
        return place > 0 && place < Value.Length && char.IsLowSurrogate(Value[place]) ? place + step : place;
    }

    int PlaceUnder(PointerEvent e)
    {
        FitLines(Rectangle.Size);
        return layout.PlaceAt(Rectangle.ToLocal(e.Position).X - Rectangle.Rect.X - LineStart, Value.Length);
    }

    float LineStart => (layout.Lines.Length > 0 ? layout.Lines[0].X : 0) + Shift;

    /// <summary>Tells the desktop where its list of candidates should appear.</summary>
    void PlaceInput()
    {
        if (!IsFocused || Game.Window == null) return;
        FitLines(Rectangle.Size);
        var rect = Rectangle.Rect;
        var corner = Rectangle.ToWorldPoint(new(rect.X + Math.Clamp(LineStart + layout.XOf(caret), 0, rect.Width), rect.Upper, 0));
        var pixel = Canvas.ToPixels(new(corner.X, corner.Y));
        Game.Window.StartTextInput((int)pixel.X, (int)pixel.Y, 1, (int)(rect.Height * Canvas.Scale));
    }

    protected internal override void OnUpdate()
    {
        if (takesFocus && Focus.Current == null)
        {
            Focus.Current = this;
            Move(Value.Length, extends: false);
        }
        bool shown = IsFocused && (Time.Now - lastMove) % (2 * BlinkSeconds) < BlinkSeconds;
        if (shown == isCaretShown) return;
        isCaretShown = shown;
        Redraw();
    }

    protected override void Draw(Brush brush)
    {
        FitLines(brush.Size);
        int cursor = caret + (composed == "" ? 0 : Math.Min(composedCursor, composed.Length));
        // The line moves no further than needed to keep the caret in sight.
        float place = layout.XOf(cursor), width = layout.XOf(int.MaxValue);
        float room = brush.Size.X - 4;
        // After its last letter there is no gap.
        Shift = width <= brush.Size.X ? 0 : Math.Max(Math.Max(-place, room - width), Math.Min(Shift, room - place));
        float top = (brush.Size.Y - FontSize * 1.25f) / 2;
        var (start, end) = Selection;
        if (IsFocused && start < end)
        {
            float from = LineStart + layout.XOf(start);
            brush.Box(new(from, top, LineStart + layout.XOf(end) - from, FontSize * 1.25f), brush.ColorOf(selectionPaint), new(4));
        }
        base.Draw(brush);
        if (composed != "")
        {
            float from = LineStart + layout.XOf(caret);
            brush.Box(new(from, top + FontSize * 1.2f, LineStart + layout.XOf(caret + composed.Length) - from, 2), brush.ColorOf(caretPaint));
        }
        if (isCaretShown) brush.Box(new(LineStart + place - 1, top, 3, FontSize * 1.25f), brush.ColorOf(caretPaint), new(1.5f));
    }

    /// <summary>Cuts a text to a number of units, but never through a character.</summary>
    static string Fitting(string text, int limit, bool isStrict = false)
    {
        if (limit <= 0 && !isStrict || text.Length <= limit) return text;
        return text[..(limit > 0 && char.IsHighSurrogate(text[limit - 1]) ? limit - 1 : limit)];
    }
}
