namespace Engine;

/// <summary>A switch between two states. It shows one set of objects or the other, and a knob may slide.</summary>
public sealed class Toggle : Component, IPointerClick
{
    const float SlideSeconds = .12f;
    [Authored] bool isOn;
    [Authored] SceneObject[] on = [], off = [];
    [Authored] RectTransform? knob;
    /// <summary>How far the knob goes to the right.</summary>
    [Authored] float travel;
    Tween? slide;

    /// <summary>Raised when the player or <see cref="IsOn"/> changes the state.</summary>
    public event Action<bool>? Changed;

    public bool IsInteractable { get; set; } = true;

    public bool IsOn
    {
        get => isOn;
        set
        {
            if (isOn == value) return;
            SetSilently(value);
            Changed?.Invoke(value);
        }
    }

    public void SetSilently(bool value)
    {
        if (isOn == value) return;
        isOn = value;
        Show(IsActive ? SlideSeconds : 0);
    }

    protected internal override void OnCreated() => Show(0);

    public void OnPointerClick(PointerEvent e)
    {
        if (IsInteractable) IsOn = !isOn;
    }

    void Show(float seconds)
    {
        foreach (var part in on) part.Active = isOn;
        foreach (var part in off) part.Active = !isOn;
        slide?.Kill();
        if (knob == null) return;
        float from = knob.Offset.X, to = isOn ? travel : 0;
        if (seconds == 0) knob.Offset = new(to, 0);
        else slide = Tween.Run(Object, from, to, seconds, Ease.OutQuad, x => knob.Offset = new(x, 0));
    }
}
