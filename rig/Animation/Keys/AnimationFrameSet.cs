namespace Tavit;

/// <summary>A value over seconds, in straight lines from one to the next.</summary>
public class AnimationFrameSet(params (float Time, float Value)[] frameValues)
{
    readonly Curve lines = new(frameValues.Select((point, i) => new CurveKey(point.Time, point.Value, Slope(frameValues, i - 1), Slope(frameValues, i))));

    /// <summary>Before the first and after the last value nothing changes.</summary>
    public float GetValueAt(float time) => lines.Evaluate(time);

    static float Slope((float Time, float Value)[] points, int i) => i >= 0 && i + 1 < points.Length && points[i + 1].Time > points[i].Time
        ? (points[i + 1].Value - points[i].Value) / (points[i + 1].Time - points[i].Time) : 0;
}
