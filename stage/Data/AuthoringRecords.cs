namespace DALU2.Live;

/// <summary>Pictures of the digits from 0 to 9.</summary>
public sealed class NumberSpriteFontAsset : DataAsset
{
    [Authored] public Texture[] Digits = new Texture[10];
}

/// <summary>Which shot of a film is seen when: authors talk about shots by their numbers.</summary>
public sealed class FrameIntervalAsset : DataAsset
{
    /// <summary>The first frame of each, and the first one after it.</summary>
    [Authored] Vector2[] _frameIntervals = [];
    [Authored] int[] _shotNumbers = [];

    public FrameIntervalAsset() { }

    /// <param name="frameIntervals">Of the first shot, the second and so on.</param>
    public FrameIntervalAsset(params IEnumerable<Vector2> frameIntervals)
    {
        _frameIntervals = [.. frameIntervals];
        _shotNumbers = [.. Enumerable.Range(1, _frameIntervals.Length)];
    }

    public IReadOnlyList<Vector2> FrameIntervals => _frameIntervals;

    public IReadOnlyList<int> ShotNumbers => _shotNumbers;

    /// <summary>0 where there is none.</summary>
    public int FindShot(int frame) =>
        Array.FindIndex(_frameIntervals, interval => frame >= interval.X && frame < interval.Y) is >= 0 and var i ? _shotNumbers[i] : 0;
}
