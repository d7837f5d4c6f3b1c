namespace Tavit;

/// <summary>The clock of a playing clip. Faces, parts and cameras keep step with it.</summary>
public interface IAnimationSyncSource
{
    /// <summary>Empty while nothing plays.</summary>
    string Name { get; }

    bool Enabled { get; }

    /// <summary>Seconds.</summary>
    float Time { get; set; }

    /// <summary>0 at the beginning, 1 at the end of a round.</summary>
    float NormalizedTime { get; set; }

    float Length { get; }

    float Speed { get; set; }

    CurveWrap WrapMode { get; set; }

    /// <summary>Another clock that this one follows.</summary>
    IAnimationSyncSource? SyncSource { get; set; }
}
