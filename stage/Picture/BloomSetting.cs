namespace DALU2.Live;

public enum DepthModeType { None = 0, Linear = 1 }

/// <summary>How bright things glow. Colours and thresholds are as on screen.</summary>
public sealed record BloomSetting
{
    [Authored] public bool IsEnabled { get; init; } = true;
    /// <summary>0 adds nothing; 10 adds the glow as it is.</summary>
    [Authored] public float Intensity { get; init; }
    [Authored] public float Threshold { get; init; } = 1;
    /// <summary>How gently glowing begins, as a share of the threshold.</summary>
    [Authored] public float SoftKnee { get; init; } = .5f;
    [Authored] public float Clamp { get; init; } = 65472;
    /// <summary>How far the glow reaches.</summary>
    [Authored] public float Diffusion { get; init; } = 7;
    /// <summary>-1 stretches it across, 1 upwards.</summary>
    [Authored] public float AnamorphicRatio { get; init; }
    [Authored] public Color Color { get; init; } = Color.White;
    /// <summary>Share in which glow lightens the picture instead of adding to it.</summary>
    [Authored] public float ScreenBlendRate { get; init; }
    /// <summary>Things away from a depth glow more.</summary>
    [Authored] public DepthModeType DepthMode { get; init; }
    [Authored] public float DepthFactor { get; init; } = 1;
    [Authored] public float TargetDepth { get; init; } = 5;
    [Authored] public float DepthTermClamp { get; init; } = 2;
}
