namespace Content.Shows;

/// <summary>Puts clips on the tracks of a show. Their times are seconds of the song.</summary>
static class ShowClips
{
    /// <summary>Seconds. No song's first beat comes later.</summary>
    const double Upbeat = .2;

    /// <param name="title">For the reader of the show.</param>
    public static TimelineClip Add(this Track track, double start, double seconds, ClipAsset asset, string title = "")
    {
        // What the song begins with stands there before the first beat.
        if (start < Upbeat && seconds > 1) (start, seconds) = (0, seconds + start);
        return track.AddExactly(start, seconds, asset, title);
    }

    public static TimelineClip AddExactly(this Track track, double start, double seconds, ClipAsset asset, string title = "")
    {
        double from = Math.Round(start, 4);
        // What follows begins just where this ends, however both are rounded.
        return track.AddClip(asset, from, Math.Round(Math.Round(start + seconds, 4) - from, 4), title);
    }

    /// <summary>Plays a recorded movement.</summary>
    /// <param name="movement">Its path among the assets.</param>
    /// <param name="from">Where in the movement.</param>
    /// <param name="speed">How much of it goes by in a second.</param>
    public static TimelineClip Play(this AnimationTrack track, double start, double seconds, string movement, double from = 0, double speed = 1)
    {
        var clip = track.AddExactly(start, seconds, new AnimationClipAsset { Clip = new() { Path = movement } });
        (clip.ClipIn, clip.TimeScale) = (from, speed);
        return clip;
    }
}
