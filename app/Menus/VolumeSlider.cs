/*
 * Couples a slider and a switch over one private Volume, so that loudness 0 and mute go together.
 * The player's input and Show both come in through the setters of Value and IsMute; these use
 * SetValue and SetMute, which store, draw and then raise the event.
 */
namespace Vemlo;

/// <summary>One row of the sound settings: how loud, and whether at all.</summary>
public sealed class VolumeSlider : Component
{
    static readonly TimeSpan SliderEffectInterval = TimeSpan.FromMilliseconds(20);

    [Authored] Slider _volumeSlider = null!;
    [Authored] Text _volumeText = null!;
    /// <summary>On while the row is heard.</summary>
    [Authored] Toggle _muteToggle = null!;
    [Authored] SceneObject[] _muteActives = [];
    [Authored] SceneObject[] _unmuteActives = [];
    readonly Subject<int> onValueChangedSubject = new();
    readonly Subject<bool> onMuteChangedSubject = new();
    readonly Subject<Unit> sliderMoved = new();
    readonly Volume volume = new();
    int defaultValue;

    public Observable<int> OnValueChanged => onValueChangedSubject;

    public Observable<bool> OnMuteChanged => onMuteChangedSubject;

    /// <summary>While the player moves the slider, not more often than the ear can follow.</summary>
    public Observable<Unit> OnSliderEffect => sliderMoved.Skip(1).ThrottleFirst(SliderEffectInterval);

    /// <param name="defaultValue">What switching the sound on again brings back.</param>
    public void Initialize(int defaultValue)
    {
        this.defaultValue = defaultValue;
        _volumeSlider.Changed += value =>
        {
            Value = (int)value;
            sliderMoved.OnNext(Unit.Default);
        };
        _muteToggle.Changed += isOn => IsMute = !isOn;
        Draw();
    }

    public int Value
    {
        get => volume.Value;
        set
        {
            value = Volume.GetValue(value);
            if (value == volume.Value) return;
            SetValue(value);
            // Reaching 0 mutes, leaving 0 unmutes. The helper is called because the IsMute setter
            // would replace the value by the default.
            SetMute(value == 0);
        }
    }

    public bool IsMute
    {
        get => volume.IsMute;
        set
        {
            if (value == volume.IsMute) return;
            SetMute(value);
            // Muting gives up the loudness: from 40 it goes to 0, and switching on again brings
            // defaultValue, not 40.
            SetValue(value ? 0 : defaultValue);
        }
    }

    /// <summary>
    /// Loudness first, mute second, so mute has the last word: on a heard row, a muted source of 40
    /// ends at 0.
    /// </summary>
    public void Show(Volume source) => (Value, IsMute) = (source.Value, source.IsMute);

    void SetValue(int value)
    {
        volume.Value = value;
        Draw();
        onValueChangedSubject.OnNext(value);
    }

    void SetMute(bool isMute)
    {
        if (volume.IsMute == isMute) return;
        volume.IsMute = isMute;
        Draw();
        onMuteChangedSubject.OnNext(isMute);
    }

    void Draw()
    {
        _volumeText.Value = NumberFormatter.Percent(volume.Value);
        // Silently, or drawing would count as a move by the player and set off the slider's sound.
        _volumeSlider.SetSilently(volume.Value);
        _muteToggle.SetSilently(!volume.IsMute);
        foreach (var shown in _muteActives) shown.Active = volume.IsMute;
        foreach (var shown in _unmuteActives) shown.Active = !volume.IsMute;
    }
}
