namespace DALU2;

/// <summary>
/// Where downloadable content comes from. Any static HTTPS host serves it; without a setting, the content that was built beside the game
/// does, through the same requests.
/// </summary>
public static class ContentHost
{
    const string LocalName = "content.vemlo.invalid";

    /// <summary>The setting "VEMLO_CONTENT_HOST" in the environment; always ends with "/".</summary>
    public static string BaseAddress { get; set; } = Environment.GetEnvironmentVariable("VEMLO_CONTENT_HOST") is { Length: > 0 } own
        ? own.TrimEnd('/') + "/" : $"https://{LocalName}/";

    /// <summary>Content comes from somewhere else and costs time and money; what lies beside the game is read there.</summary>
    public static bool IsFar => BaseAddress != $"https://{LocalName}/";

    /// <summary>Names the folder that stands in for a host.</summary>
    public static void UseFolder(string folder) => Web.Serve(LocalName, folder);
}
