namespace Tavit;

/// <summary>A button that lets a source speak, and silences it at the next press.</summary>
public sealed class Talker : Component, IPointerClick
{
    [Authored] public SoundSource? soundSource;
    [Authored] Text? _label;
    bool isPlaying;

    protected override void OnCreated() => Show();

    void IPointerClick.OnPointerClick(PointerEvent e)
    {
        if (soundSource?.Player.Cue == null) return;
        isPlaying = !isPlaying;
        if (isPlaying) soundSource.Play(); else soundSource.Player.Stop();
        Show();
    }

    void Show()
    {
        if (_label != null) _label.Value = isPlaying ? "止める" : "喋る";
    }
}
