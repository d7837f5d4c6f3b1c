using Engine;

namespace DALU2;

/// <summary>Keeps what proves to the game server who the player is.</summary>
public static class TokenLoader
{
    const string TokenKey = "token", AccessTokenKey = "accessToken";

    /// <summary>Good for new access tokens.</summary>
    public static string Token => Preferences.Get(TokenKey, "");

    /// <summary>Good for everything, until the server wants a new one.</summary>
    public static string AccessToken => Preferences.Get(AccessTokenKey, "");

    public static void StoreToken(AuthToken authToken) => Store(TokenKey, authToken.Id);

    public static void StoreAccessToken(string? accessToken) => Store(AccessTokenKey, accessToken);

    public static void ClearAccessToken() => Store(AccessTokenKey, null);

    static void Store(string key, string? value)
    {
        if (string.IsNullOrEmpty(value)) Preferences.Delete(key); else Preferences.Set(key, value);
        Preferences.Flush();
    }
}
