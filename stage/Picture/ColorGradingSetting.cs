namespace DALU2.Live;

public enum Tonemapper { None = 0, Neutral = 1, Custom = 2 }

/// <summary>How the stage's colours are changed. The defaults change nothing.</summary>
public sealed record ColorGradingSetting
{
    [Authored] public bool IsEnabled { get; init; }
    [Authored] public Tonemapper Tonemapper { get; init; }
    [Authored] public float ToneCurveToeStrength { get; init; }
    [Authored] public float ToneCurveToeLength { get; init; } = .5f;
    [Authored] public float ToneCurveShoulderStrength { get; init; }
    [Authored] public float ToneCurveShoulderLength { get; init; } = .5f;
    [Authored] public float ToneCurveShoulderAngle { get; init; }
    [Authored] public float ToneCurveGamma { get; init; } = 1;
    /// <summary>Warmer above 0.</summary>
    [Authored] public float Temperature { get; init; }
    [Authored] public float Tint { get; init; }
    [Authored] public Color ColorFilter { get; init; } = Color.White;
    /// <summary>Degrees.</summary>
    [Authored] public float HueShift { get; init; }
    /// <summary>-100 is grey, 100 twice as colourful; contrast alike.</summary>
    [Authored] public float Saturation { get; init; }
    [Authored] public float Contrast { get; init; }
    /// <summary>Each step doubles the light.</summary>
    [Authored] public float postExposure { get; init; }
    /// <summary>What of red, green and blue goes into each of them, in percent.</summary>
    [Authored] public float MixerRedOutRedIn { get; init; } = 100;
    [Authored] public float MixerRedOutGreenIn { get; init; }
    [Authored] public float MixerRedOutBlueIn { get; init; }
    [Authored] public float MixerGreenOutRedIn { get; init; }
    [Authored] public float MixerGreenOutGreenIn { get; init; } = 100;
    [Authored] public float MixerGreenOutBlueIn { get; init; }
    [Authored] public float MixerBlueOutRedIn { get; init; }
    [Authored] public float MixerBlueOutGreenIn { get; init; }
    [Authored] public float mixerBlueOutBlueIn { get; init; } = 100;
    /// <summary>A colour and an offset for dark, middle and bright tones.</summary>
    [Authored, Trackball(TrackballAttribute.Mode.Lift)] public Vector4 Lift { get; init; } = new(1, 1, 1, 0);
    [Authored, Trackball(TrackballAttribute.Mode.Gamma)] public Vector4 Gamma { get; init; } = new(1, 1, 1, 0);
    [Authored, Trackball(TrackballAttribute.Mode.Gain)] public Vector4 Gain { get; init; } = new(1, 1, 1, 0);
}
