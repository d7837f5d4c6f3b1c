using Engine;
using Tavit;

namespace DALU2.Live;

/// <summary>Notices when the machine can't keep up with a picture that the processor draws, and makes it simpler before the next scene.</summary>
public sealed class PictureWatch : Component
{
    const float SlowSeconds = 1 / 24f;
    /// <summary>Frames. Whatever loads makes single long ones: only steady slowness counts.</summary>
    public const int Patience = 12;

    [Authored] OutlineController? _outlines;
    int slowFrames;

    public void Initialize()
    {
        var quality = new LiveQualitySetting();
        quality.Reset(QualityType.FittingRoom);
        PictureBudget.Fit(quality);
        if (_outlines != null) _outlines.outlineSize = quality.CharacterOutlineSize;
        LiveMainCameraEffect.Instance!.Initialize(quality);
    }

    /// <summary>Call it while something covers the stage.</summary>
    public void Reconsider()
    {
        if (slowFrames < Patience || PictureBudget.IsSlow || !PictureBudget.IsSmall) return;
        PictureBudget.IsSlow = true;
        Initialize();
    }

    protected override void OnUpdate() => slowFrames = Math.Clamp(slowFrames + (Time.Delta > SlowSeconds ? 1 : -1), 0, Patience);
}
