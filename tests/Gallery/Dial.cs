namespace Gallery;

/// <summary>A number that is turned by eye or written down. It counts at once.</summary>
sealed class Dial
{
    readonly Slider slider;
    readonly NumberField<float> value;
    readonly Func<float> get;
    readonly Action<float> set;

    /// <summary>A slider and, beside it, its value.</summary>
    public static string Markup(float x, float y, float width) =>
        $"<NumberSlider at='{x},{y} {width - 68}x44' /> <TextField name='Value' at='{x + width - 60},{y + 4} 60x36' fontSize='20' weight='700' />";

    /// <param name="index">Among the dials of the sheet, as they were written.</param>
    public Dial(SceneObject sheet, int index, Func<float> get, Action<float> set, float maximum)
    {
        (this.get, this.set) = (get, set);
        slider = sheet.FindAll<Slider>(inactive: true)[index];
        value = new(sheet.FindAll<TextField>(inactive: true).Where(text => text.Object.Name == "Value").ElementAt(index), 0);
        slider.Maximum = maximum;
        Show();
        slider.Changed += Turn;
        value.Changed += Turn;
    }

    void Turn(float wanted)
    {
        set(wanted);
        Show();
    }

    /// <summary>Other code may have changed it.</summary>
    public void Show()
    {
        slider.SetSilently(get());
        // There is room for four digits.
        value.Value = MathF.Round(get() + 0, get() < 10 ? 2 : get() < 100 ? 1 : 0);
    }
}
