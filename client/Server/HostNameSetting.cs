using System.Text;
using System.Text.Json;
using DaluFramework;
using Engine;

namespace DALU2;

/// <summary>Which game server the game talks to: one of five addresses, all empty at first.</summary>
public sealed class HostNameSetting
{
    const string Key = "HostNameSetting";

    [Saved] public int usingSettingIndex;
    [Saved] public string[] remoteAddresses = ["", "", "", "", ""];

    /// <summary>What was saved last; a new setting when that can't be read.</summary>
    public static HostNameSetting Load()
    {
        try
        {
            return RecordJson.Read<HostNameSetting>(Encoding.UTF8.GetBytes(Preferences.Get(Key, "{}")));
        }
        catch (JsonException)
        {
            return new();
        }
    }

    public static void Reset() => new HostNameSetting().Save();

    public void Save()
    {
        Preferences.Set(Key, Encoding.UTF8.GetString(RecordJson.Write(this)));
        Preferences.Flush();
    }

    public string? GetCurrentAddress() => GetAddress(usingSettingIndex);

    public string? GetAddress(int index) => remoteAddresses.ElementAtOrDefault(index);
}
