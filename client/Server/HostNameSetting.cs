using System.Text;
using System.Text.Json;

namespace DALU2;

public enum ConnectionEnvironment { Local = 0, Dev = 1, Dev2 = 2, Dev3 = 3, Test = 4, Test2 = 5, Stg = 6, Prod = 7, Unknown = 8 }

/// <summary>Which game server the game talks to: one of those that its makers have built in, or one of five addresses, all empty at first.</summary>
public sealed class HostNameSetting
{
    public const int EditableAddresses = 5;
    const string Key = "HostNameSetting";

    [Saved] public int usingSettingIndex;
    [Saved] public string[] remoteAddresses = [.. Enumerable.Repeat("", EditableAddresses)];

    /// <summary>Built in, in the order of the list; none so far.</summary>
    public static OrderedDictionary<ConnectionEnvironment, string> ReadOnlyConnectionEnvironments { get; } = [];

    public static string[] readOnlyAddresses => [.. ReadOnlyConnectionEnvironments.Values];

    /// <summary>What was saved last; a new setting when that can't be read.</summary>
    public static HostNameSetting Load()
    {
        try
        {
            var setting = RecordJson.Read<HostNameSetting>(Encoding.UTF8.GetBytes(Preferences.Get(Key, "{}")));
            var addresses = setting.remoteAddresses.Concat(new HostNameSetting().remoteAddresses).Take(EditableAddresses);
            setting.remoteAddresses = [.. addresses.Select(address => address ?? "")];
            return setting;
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
        Preferences.TryFlush();
    }

    /// <summary>Changes nothing when there is no address for it.</summary>
    public void SetAndSaveAs(ConnectionEnvironment environment)
    {
        int index = ReadOnlyConnectionEnvironments.IndexOf(environment);
        if (index < 0) return;
        usingSettingIndex = index;
        Save();
    }

    public string? GetCurrentAddress() => GetAddress(usingSettingIndex);

    /// <param name="index">The built-in ones come first.</param>
    public string? GetAddress(int index) => readOnlyAddresses.Concat(remoteAddresses).ElementAtOrDefault(index);
}
