using Engine;

namespace Vemlo;

/// <summary>Keeps the record of whoever plays on this machine while somebody tries things out with it.</summary>
public static class RecordAside
{
    const string Prefix = "DebugScene:", IsThere = Prefix + "Record";
    static readonly string[] Keys = [GameData.IvSaveKey, GameData.DataSaveKey];

    /// <summary>What was set aside before and never put back is the player's own.</summary>
    public static void Keep()
    {
        if (Preferences.Has(IsThere)) return;
        foreach (string key in Keys) Copy(key, Prefix + key);
        Preferences.Set(IsThere, 1);
        Preferences.Flush();
    }

    /// <returns>False when nothing was set aside.</returns>
    public static bool PutBack()
    {
        if (!Preferences.Has(IsThere)) return false;
        foreach (string key in Keys)
        {
            Copy(Prefix + key, key);
            Preferences.Delete(Prefix + key);
        }
        Preferences.Delete(IsThere);
        Preferences.Flush();
        GameData.Reload();
        GameData.Instance.LoadCharacter();
        Keep();
        return true;
    }

    static void Copy(string from, string to)
    {
        if (Preferences.Has(from)) Preferences.Set(to, Preferences.Get(from, "")); else Preferences.Delete(to);
    }
}
