namespace DALU2;

/// <summary>What developers switch on for themselves, on this machine only.</summary>
public sealed class DebugSettings
{
    public static class PrefsKeys
    {
        public const string UseDebugView = "UseDebugView", ConnectionSettingFixed = "ConnectionSettingFixed";
    }

    /// <summary>The title always leads to the developer's scene.</summary>
    public bool UseDebugView;
    /// <summary>The game server's address can't be changed by accident.</summary>
    public bool ConnectionSettingFixed;

    public static DebugSettings Instance { get; } = Load();

    static DebugSettings Load()
    {
        var settings = new DebugSettings();
        settings.LoadPreferences();
        return settings;
    }

    public void LoadPreferences()
    {
        UseDebugView = IsOn(PrefsKeys.UseDebugView, UseDebugView);
        ConnectionSettingFixed = IsOn(PrefsKeys.ConnectionSettingFixed, ConnectionSettingFixed);

        static bool IsOn(string key, bool usual) => Preferences.Get(key, usual ? 1 : 0) == 1;
    }

    public void SavePreferences()
    {
        Preferences.Set(PrefsKeys.UseDebugView, UseDebugView ? 1 : 0);
        Preferences.Set(PrefsKeys.ConnectionSettingFixed, ConnectionSettingFixed ? 1 : 0);
    }

    /// <summary>Until the next start, unless it is saved.</summary>
    public void Reset() => UseDebugView = ConnectionSettingFixed = false;
}
