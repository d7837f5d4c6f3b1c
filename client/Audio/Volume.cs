namespace DALU2;

/// <summary>A loudness from 0 to 100 that can be silenced without being forgotten.</summary>
public sealed class Volume(int value = 0, bool isMute = false)
{
    public const int MaxValue = 100, MinValue = 0;

    public int Value { get; set; } = GetValue(value);

    public bool IsMute { get; set; } = isMute;

    public static int GetValue(int value) => Math.Clamp(value, MinValue, MaxValue);

    public float GetValueRate() => Value / 100f;

    public int GetIntIsMute() => IsMute ? 1 : 0;

    /// <summary>Keeps what it has where nothing was stored.</summary>
    public void Load(string valueKey, string muteKey)
    {
        Value = Preferences.Get(valueKey, Value);
        IsMute = Preferences.Get(muteKey, GetIntIsMute()) == 1;
    }

    public void Save(string valueKey, string muteKey)
    {
        Preferences.Set(valueKey, Value);
        Preferences.Set(muteKey, GetIntIsMute());
    }
}
