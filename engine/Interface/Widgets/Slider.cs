namespace Engine;

/// <summary>Chooses a number by a knob on a line. It follows the pointer, the wheel and, when it has the focus, the arrow keys.</summary>
public sealed class Slider : Component, IPointerDown, IDrag, IFocusable
{
    [Authored] float value, minimum, maximum = 1;
    /// <summary>Only whole numbers are chosen.</summary>
    [Authored] bool isWhole;
    /// <summary>A gauge that shows the way to the knob.</summary>
    [Authored] Image? gauge;
    [Authored] RectTransform? knob;

    /// <summary>Raised when the player or <see cref="Value"/> changes the number.</summary>
    public event Action<float>? Changed;

    public bool IsInteractable { get; set; } = true;

    public float Value
    {
        get => value;
        set
        {
            float before = this.value;
            SetSilently(value);
            if (this.value != before) Changed?.Invoke(this.value);
        }
    }

    public float Minimum
    {
        get => minimum;
        set
        {
            minimum = value;
            SetSilently(this.value);
        }
    }

    public float Maximum
    {
        get => maximum;
        set
        {
            maximum = value;
            SetSilently(this.value);
        }
    }

    /// <summary>0 at the left end, 1 at the right one.</summary>
    public float Share => maximum > minimum ? (value - minimum) / (maximum - minimum) : 0;

    public void SetSilently(float wanted)
    {
        if (isWhole) wanted = MathF.Round(wanted);
        value = Math.Clamp(wanted, minimum, Math.Max(minimum, maximum));
        Show();
    }

    protected internal override void OnCreated() => SetSilently(value);

    public void OnPointerDown(PointerEvent e) => Follow(e);

    public void OnDrag(PointerEvent e) => Follow(e);

    void Follow(PointerEvent e)
    {
        if (!IsInteractable) return;
        var line = (RectTransform)Transform;
        float share = (line.ToLocal(e.Position).X - line.Rect.X) / Math.Max(1, line.Rect.Width);
        Value = minimum + Math.Clamp(share, 0, 1) * (maximum - minimum);
    }

    bool IFocusable.CanFocus => IsInteractable;

    bool IFocusable.OnKey(in InputEvent key)
    {
        float step = isWhole ? 1 : (maximum - minimum) / 20;
        if (key.Key == "Left") Value -= step;
        else if (key.Key == "Right") Value += step;
        else return false;
        return true;
    }

    void Show()
    {
        if (gauge != null) gauge.FillAmount = Share;
        if (knob != null) (knob.AnchorMin, knob.AnchorMax) = (knob.AnchorMin with { X = Share }, knob.AnchorMax with { X = Share });
    }
}
