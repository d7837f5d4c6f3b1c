using System.Text.Json;

namespace DALU2;

/// <summary>
/// What proves to a game server who the player is. Each address has its own, and no other ever gets it. Only the file's owner can read it.
/// </summary>
public sealed class TokenLoader
{
    const string FileName = "accounts.json";
    /// <summary>Accounts that the disk didn't take. They serve as long as the game runs.</summary>
    static readonly Dictionary<string, Account> Unkept = [];
    readonly Uri server;
    Account account;

    /// <param name="server">Any address of the server.</param>
    public TokenLoader(Uri server)
    {
        this.server = server;
        account = Unkept.GetValueOrDefault(Origin) ?? ReadAll().GetValueOrDefault(Origin, new());
    }

    /// <summary>Which installation this is. Made when it is first asked for.</summary>
    public string ClientId
    {
        get
        {
            if (account.ClientId == "") SaveClientId(GenerateNewClientId());
            return account.ClientId;
        }
    }

    /// <summary>Good for new access tokens.</summary>
    public string Token => account.Token;

    /// <summary>Good for everything, until the server wants a new one.</summary>
    public string AccessToken => account.AccessToken;

    string Origin => server.GetLeftPart(UriPartial.Authority);

    static string FilePath => Path.Combine(DataFolder.Persistent, FileName);

    public static string GenerateNewClientId() => Guid.NewGuid().ToString();

    public void SaveClientId(string clientId) => Save(account with { ClientId = clientId });

    public void StoreToken(AuthToken authToken) => Save(account with { Token = authToken.Id ?? "" });

    public void StoreAccessToken(string? accessToken) => Save(account with { AccessToken = accessToken ?? "" });

    public void ClearToken() => Save(account with { Token = "" });

    public void ClearAccessToken() => Save(account with { AccessToken = "" });

    public void ClearTokenAndClientId() => Save(new());

    void Save(Account changed)
    {
        account = changed;
        var all = ReadAll();
        if (changed == new Account()) all.Remove(Origin); else all[Origin] = changed;
        try
        {
            SafeFile.Write(FilePath, JsonSerializer.SerializeToUtf8Bytes(all), isSecret: true);
            Unkept.Remove(Origin);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Unkept[Origin] = changed;
            Log.Warning($"The account on the game server can't be kept: {e.Message}");
        }
    }

    /// <summary>What can't be read is as good as gone: the server gives new tokens.</summary>
    static Dictionary<string, Account> ReadAll()
    {
        try
        {
            return File.Exists(FilePath) ? JsonSerializer.Deserialize<Dictionary<string, Account>>(File.ReadAllBytes(FilePath)) ?? [] : [];
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The accounts on game servers can't be read ({e.GetType().Name}).");
            return [];
        }
    }

    sealed record Account(string ClientId = "", string Token = "", string AccessToken = "");
}
