using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace DaluFramework;

/// <summary>
/// A record that the device keeps, one of each type. It is read on first use, changed in place and written whole with
/// <see cref="Save"/>. It lies encrypted among the preferences, beside the text that its encryption began with.
/// </summary>
/// <remarks>What the record says is the player's own: it is never logged.</remarks>
/// <typeparam name="T">The record type itself.</typeparam>
public abstract class SaveData<T> : ISaveData where T : SaveData<T>, new()
{
    public const string IvSaveKey = "SaveData_Key_V";
    public const string DataSaveKey = "GameData_Key_D";

    const int EncryptPasswordCount = 16;
    const string PasswordChars = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

    static T? instance;

    /// <summary>The record of this device; a new one when none was ever saved.</summary>
    /// <remarks>A record that can't be read fails every time and stays as it is: it is never replaced by a new one.</remarks>
    /// <exception cref="InvalidDataException">What is stored is damaged or was written with another key.</exception>
    public static T Instance => instance ??= Load();

    /// <summary>For tests and tools: the next use reads the stored record again.</summary>
    public static void Reload() => instance = null;

    /// <summary>
    /// Returns when the record lies on the disk. A disk that refuses it doesn't stop the game: the record is kept and tried again, see
    /// <see cref="Preferences.IsRefused"/>.
    /// </summary>
    public virtual void Save()
    {
        using var aes = Aes.Create();
        aes.Key = SaveKey.Bytes;
        string iv = RandomNumberGenerator.GetString(PasswordChars, EncryptPasswordCount);
        byte[] data = aes.EncryptCbc(RecordJson.Write((T)this), Encoding.UTF8.GetBytes(iv));
        Preferences.Set(IvSaveKey, iv);
        Preferences.Set(DataSaveKey, Convert.ToBase64String(data));
        Preferences.TryFlush();
    }

    /// <summary>Makes room for a new record beside one that can't be read. That one is kept in a file.</summary>
    /// <returns>The file.</returns>
    public static string SetAside()
    {
        string aside = Preferences.CopyAside();
        Preferences.Delete(IvSaveKey);
        Preferences.Delete(DataSaveKey);
        Reload();
        return aside;
    }

    /// <summary>Gives every saved field the value that a new record has.</summary>
    protected void Reset()
    {
        var fresh = new T();
        foreach (var field in RecordJson.SavedFields(typeof(T))) field.SetValue(this, field.GetValue(fresh));
    }

    static T Load()
    {
        if (!Preferences.Has(IvSaveKey) && !Preferences.Has(DataSaveKey)) return new();
        using var aes = Aes.Create();
        aes.Key = SaveKey.Bytes;
        try
        {
            byte[] data = Convert.FromBase64String(Preferences.Get(DataSaveKey, ""));
            return RecordJson.Read<T>(aes.DecryptCbc(data, Encoding.UTF8.GetBytes(Preferences.Get(IvSaveKey, ""))));
        }
        catch (Exception e) when (e is FormatException or ArgumentException or CryptographicException or JsonException)
        {
            throw new InvalidDataException("The saved record can't be read.", e);
        }
    }
}
