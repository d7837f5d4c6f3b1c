namespace DALU2;

/// <summary>Fetches films for the stage.</summary>
public sealed class MovieResourceManager() : RawFileManager("movie", "Movies", "Movies")
{
    const string MovieExtension = ".smv";

    /// <summary>Null before <see cref="Initialize"/>.</summary>
    public static MovieResourceManager? Instance { get; private set; }

    public static void Initialize()
    {
        Instance ??= new();
        Instance.SetHost(ContentHost.BaseAddress);
        Instance.SetUseHashUri(true);
    }

    /// <summary>The file of a film that is known by its code.</summary>
    public static string FileOf(string assetCode) => $"live/{assetCode}{MovieExtension}";
}
