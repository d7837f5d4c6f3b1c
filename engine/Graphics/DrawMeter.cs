namespace Engine;

/// <summary>
/// What each pass costs where the processor draws. While the meter is on, every call is waited for alone: frames take longer than usual, but
/// their parts can be told apart.
/// </summary>
public static class DrawMeter
{
    static readonly Dictionary<string, (int Calls, TimeSpan Work)> Noted = [];
    static TimeSpan before;

    public static bool IsOn { get; set; }

    /// <summary>By target, shader and pass: all cores' time since the start.</summary>
    public static IReadOnlyDictionary<string, (int Calls, TimeSpan Work)> Costs => Noted;

    internal static void Begin()
    {
        if (!IsOn) return;
        GraphicsDevice.Gl.Finish();
        before = Environment.CpuUsage.TotalTime;
    }

    internal static void End(string shader, string pass)
    {
        if (!IsOn) return;
        GraphicsDevice.Gl.Finish();
        string what = $"{Pipeline.Target?.Name ?? "Window"}: {shader} {pass}";
        var (calls, work) = Noted.GetValueOrDefault(what);
        Noted[what] = (calls + 1, work + Environment.CpuUsage.TotalTime - before);
    }
}
