using Engine;

namespace DALU2.Live;

/// <summary>What the stage's picture may cost on this machine. Without a graphics card it is smaller and leaves out what is missed least.</summary>
public static class PictureBudget
{
    const int SmallestHeight = 540, SmallHeight = 750;
    /// <summary>For clean edges without a graphics card.</summary>
    const int EnoughProcessors = 16;

    /// <summary>The preference "StagePicture" decides; "full" or "small", otherwise the machine does.</summary>
    public static bool IsSmall => Preferences.Get("StagePicture", "") switch
    {
        "full" => false,
        "small" => true,
        _ => GraphicsDevice.IsSoftware,
    };

    /// <summary>Clean edges turned out to be too much in this session.</summary>
    public static bool IsSlow { get; set; } = Environment.ProcessorCount < EnoughProcessors;

    public static void Fit(LiveQualitySetting quality)
    {
        if (!IsSmall) return;
        int height = Math.Clamp(Screen.Area.Height, SmallestHeight, SmallHeight);
        (quality.Resolution, quality.OpaqueMsaa, quality.TransparentMsaa, quality.BloomQuality) = (height, 4, 1, BloomQualityType.Low);
        // Where a pixel has one sample, thinner lines fall apart into dots.
        if (IsSlow) (quality.OpaqueMsaa, quality.CharacterOutlineSize) = (1, 2.2f);
    }
}
