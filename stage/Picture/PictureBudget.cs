using Engine;

namespace DALU2.Live;

/// <summary>What edges without stairs may cost, from dear to cheap.</summary>
public enum EdgeQuality { Everything, Performers, Guessed }

/// <summary>What the stage's picture may cost on this machine. Without a graphics card it is smaller and leaves out what is missed least.</summary>
public static class PictureBudget
{
    const int SmallestHeight = 540, SmallHeight = 620;

    /// <summary>The preference "StagePicture" decides; "full" or "small", otherwise the machine does.</summary>
    public static bool IsSmall => Preferences.Get("StagePicture", "") switch
    {
        "full" => false,
        "small" => true,
        _ => GraphicsDevice.IsSoftware,
    };

    /// <summary>What small pictures can have in this session. It only goes down.</summary>
    public static EdgeQuality Edges { get; set; } = Environment.ProcessorCount switch
    {
        >= 16 => EdgeQuality.Everything,
        >= 6 => EdgeQuality.Performers,
        _ => EdgeQuality.Guessed,
    };

    public static void Fit(LiveQualitySetting quality)
    {
        if (!IsSmall) return;
        int height = Math.Clamp(Screen.Area.Height, SmallestHeight, SmallHeight);
        (quality.Resolution, quality.TransparentMsaa, quality.BloomQuality) = (height, 1, BloomQualityType.Low);
        (quality.OpaqueMsaa, quality.CharacterMsaa) = Edges switch
        {
            EdgeQuality.Everything => (4, 0),
            EdgeQuality.Performers => (1, 4),
            _ => (1, 0),
        };
        // Where a pixel has one sample, thinner lines fall apart into dots.
        if (Edges == EdgeQuality.Guessed) quality.CharacterOutlineSize = 2.2f;
    }
}
