namespace Vemlo;

/// <summary>Keeps the player's own record while a developer tries things out with it.</summary>
public static class RecordAside
{
    const string Prefix = "DebugScene:", IsThere = Prefix + "Record", IsTouched = Prefix + "RecordIsTouched";
    static readonly string[] Keys = [GameData.IvSaveKey, GameData.DataSaveKey];

    /// <summary>What was set aside before anything was tried stays; otherwise the player may have gone on playing meanwhile.</summary>
    public static void Keep()
    {
        if (Preferences.Has(IsTouched)) return;
        foreach (string key in Keys) Copy(key, Prefix + key);
        Preferences.Set(IsThere, 1);
        Preferences.TryFlush();
    }

    /// <summary>From now on the record isn't the player's own.</summary>
    public static void Touch() => Preferences.Set(IsTouched, 1);

    /// <returns>False when nothing was set aside.</returns>
    public static bool PutBack()
    {
        if (!Preferences.Has(IsThere)) return false;
        foreach (string key in Keys) Copy(Prefix + key, key);
        Preferences.Delete(IsTouched);
        Preferences.TryFlush();
        GameData.Reload();
        GameData.Instance.LoadCharacter();
        return true;
    }

    static void Copy(string from, string to)
    {
        if (Preferences.Has(from)) Preferences.Set(to, Preferences.Get(from, "")); else Preferences.Delete(to);
    }
}
