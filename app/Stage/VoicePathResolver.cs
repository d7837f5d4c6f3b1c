namespace Vemlo;

/// <summary>Where spoken lines lie.</summary>
public static class VoicePathResolver
{
    /// <param name="fileName">Parts joined by "_"; the second names the folder.</param>
    public static AudioEntity GetVoiceEntity(string fileName) =>
        new($"voices/{fileName.Split('_')[1]}/{fileName}", isRemoteResource: true, useSwb: false);

    /// <summary>Each instructor has a line in which he says nothing.</summary>
    public static string SilenceOf(string fileName) => $"v_{fileName.Split('_')[1]}_silence";
}
