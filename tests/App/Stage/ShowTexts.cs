using Content.Music;
using Content.Shows;

namespace Tests.App.Stage;

/// <summary>What is known of songs without playing them.</summary>
static class ShowTexts
{
    /// <summary>Numbers of all songs that have a show.</summary>
    public static long[] Songs { get; } = [.. CueSheet.Read(TextLine.Read("content/shows/songs.txt")).Select(sheet => sheet.Song)];
}
