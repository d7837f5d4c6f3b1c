namespace Engine;

/// <summary>Sounds whose volume is set together: the music, the voices.</summary>
public sealed class SoundCategory(string name)
{
    public string Name { get; } = name;

    /// <summary>1 leaves the sounds as they are; more is allowed, the limiter keeps the sum in bounds.</summary>
    public float Volume
    {
        get;
        set
        {
            field = value;
            Sound.Mixer.Touch();
        }
    } = 1;
}
