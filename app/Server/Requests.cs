using MessagePack;

namespace Vemlo;

/// <summary>What the game server has to offer to this version of the game; needs no account.</summary>
public sealed class TitleRequest : ServerRequest<TitleResponse>
{
    const int Android = 2;

    public override MethodType Method => MethodType.Get;
    public override string Url => "/title";

    public override void SetRequestParams(IRequestParameter requestParams)
    {
        requestParams.Set("os_type", Android);
        requestParams.Set("version", AppMetaInfoUtil.GetBundleVersion());
    }
}

[MessagePackObject]
public sealed class TitleResponse : ServerResponse
{
    [Key("asset_catalogs")] public List<AssetCatalog>? AssetCatalogs;
    [Key("audio_catalog_version")] public RawAssetCatalogVersion? AudioCatalogVersion;
    [Key("movie_catalog_version")] public RawAssetCatalogVersion? MovieCatalogVersion;
}

/// <summary>Makes this installation known, and gets the token that proves it from now on.</summary>
public sealed class AuthTokenRequest(string clientId) : ServerRequest<AuthTokenResponse>
{
    public override string Url => "/auth_token";
    public override void SetRequestParams(IRequestParameter requestParams) => requestParams.Set("client_id", clientId);
}

/// <summary>Gets what all other requests are signed with.</summary>
public sealed class AccessTokenRequest : ServerRequest<AccessTokenResponse>
{
    public override string Url => "/access_token";
}

[MessagePackObject]
public sealed class AccessTokenResponse : ServerResponse
{
    [Key("access_token")] public string? AccessToken;
}

public sealed class UserShowRequest(string clientId) : ServerRequest<UserShowResponse>
{
    public override MethodType Method => MethodType.Get;
    public override string Url => "/users/show";
    public override void SetRequestParams(IRequestParameter requestParams) => requestParams.Set("client_id", clientId);
}
