namespace DALU2;

/// <summary>Where a song changes its tempo, as an author notes it down.</summary>
public sealed class LiveBpmChange
{
    /// <summary>Of the scene; the chart begins <see cref="ChartOffset"/> frames later.</summary>
    [Authored] public float Frame, ChartOffset;
    [Authored] public float BPM;
}
