namespace DALU2.Live;

/// <summary>What the stage does to a song. The content's builder writes one for each, from its score and its cue sheet.</summary>
public sealed class SongShow : DataAsset
{
    /// <summary>Beats in a minute.</summary>
    [Authored] public float Tempo = 120;
    /// <summary>Seconds of the song before its first beat.</summary>
    [Authored] public float LeadIn;
    /// <summary>The song paints the whole stage; after the work it keeps its evening light.</summary>
    [Authored] public bool IsConcert;
    /// <summary>In seconds of the song. The track "Sections" tells where verses and choruses are.</summary>
    [Authored] public TimelineAsset? Timeline;

    public static string ResourcesPath(long song) => $"Shows/{song}";
}
