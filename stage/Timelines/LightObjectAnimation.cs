namespace DALU2.Live;

/// <summary>What moves a list of values on.</summary>
public enum LightObjectAnimationAdjustType { None = -1, Beat = 0, Clip = 1, Seconds = 2, Manual = 3 }

/// <summary>How one value passes to the next. An emission flashes up and fades.</summary>
public enum LightObjectAnimationBlendType
{
    None = 0, Linear = 10, QuadIn = 20, QuadOut = 21, QuadInOut = 22, QuartIn = 30, QuartOut = 31, QuartInOut = 32,
    SineIn = 40, SineOut = 41, SineInOut = 42, Emission = 50, Emission2 = 51, Emission3 = 52, Custom = 100,
}

/// <summary>How a clip runs through its list of values: by measures, seconds or its own length, and one lamp after the other.</summary>
public sealed record LightObjectAnimation
{
    [Authored] public LightObjectAnimationAdjustType AdjustType;
    [Authored] public LightObjectAnimationBlendType BlendType = LightObjectAnimationBlendType.Linear;
    [Authored] public Curve? CustomBlendCurve;
    /// <summary>Values in a measure or a second. Over a clip only its sign counts: below 0 the list runs backwards.</summary>
    [Authored] public float Speed = 1;
    /// <summary>The whole row runs so many values behind the song.</summary>
    [Authored] public float Lag;
    /// <summary>From the last value straight back to the first, without a way between them.</summary>
    [Authored] public bool ResetLoopEnd;
    /// <summary>Each member is later than the one before it.</summary>
    [Authored] public bool IsScroll;
    [Authored] public float ScrollLag = 1;
    /// <summary>All colours are shown at once, side by side, and move.</summary>
    [Authored] public bool IsLineGradation;
    [Authored] public float LineGradationUVRateScale = 1;
    [Authored] public bool LineGradationFlowColor = true, LineGradationUseLightnessAsAlphaCut;
    /// <summary>Up the list and back down within one measure or second, one after the other.</summary>
    [Authored] public bool IsPingPong;
    [Authored] public float PingPongLag = 1;
    [Authored] public bool LineGradationUseBrightnessAsAlphaCut;

    /// <summary>Whether members differ; otherwise one computation does for all.</summary>
    public bool IndexHasMeaning => IsScroll || IsPingPong;

    public bool IsLoop => AdjustType is LightObjectAnimationAdjustType.Beat or LightObjectAnimationAdjustType.Seconds;
}

/// <param name="DataCount">How long the list is.</param>
/// <param name="LightObjectIndex">The member whose value is asked for, among <paramref name="LightObjectCount"/>.</param>
/// <param name="ClipRate">How much of the clip is over, from 0 to 1.</param>
/// <param name="Time">The scene's; with "Manual" the place in the list.</param>
public readonly record struct LightObjectAnimationInput(int DataCount, int LightObjectIndex, int LightObjectCount, float ClipRate, float Time,
    RhythmManager? RhythmManager);

/// <summary>A place in a list: between an entry and the next, or the first after the last.</summary>
public readonly record struct LightObjectAnimationOutput(float RhythmTime, int DataIndex, float DataRate)
{
    public float Share => Math.Clamp(DataRate, 0, 1);

    public float Of(List<float> list) => Around(list) is var (a, b) ? float.Lerp(a, b, Share) : 0;

    public Color Of(List<Color> list) => Around(list) is var (a, b) ? Color.Lerp(a, b, Share) : default;

    /// <summary>The entry and the next.</summary>
    public (T, T) Around<T>(List<T> list) => (list[DataIndex], list[DataIndex < list.Count - 1 ? DataIndex + 1 : 0]);
}
