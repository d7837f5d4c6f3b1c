namespace DALU2.Live;

/// <summary>Colours that run into each other between 0 and 1; how opaque they are runs beside them, at times of its own.</summary>
public sealed class Gradient
{
    [Authored] public Color[] Colors = [Color.White];
    [Authored] public float[] ColorTimes = [0], Alphas = [1], AlphaTimes = [0];

    public Color Evaluate(float time)
    {
        var (from, to, share) = Find(ColorTimes, time);
        var (thin, thick, part) = Find(AlphaTimes, time);
        return Color.Lerp(Colors[from], Colors[to], share).WithAlpha(float.Lerp(Alphas[thin], Alphas[thick], part));
    }

    static (int From, int To, float Share) Find(float[] times, float time)
    {
        int from = 0, last = times.Length - 1;
        while (from < last && times[from + 1] < time) from++;
        int to = Math.Min(from + 1, last);
        return (from, to, times[to] > times[from] ? Math.Clamp((time - times[from]) / (times[to] - times[from]), 0, 1) : 0);
    }
}
