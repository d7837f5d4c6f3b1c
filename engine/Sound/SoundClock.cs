using System.Diagnostics;

namespace Engine;

/// <summary>
/// Which frame is being heard. A device takes frames by the buffer; this clock runs evenly between those steps and never backwards.
/// </summary>
sealed class SoundClock
{
    readonly Lock gate = new();
    // A straight line through what was seen: at this moment this frame, and on at this many frames a tick.
    long moment;
    double frame, speed, shown, limit = double.MaxValue;
    int seen;

    const double Nominal = Sound.Rate;

    /// <summary>Frames since the start, with the part of the one that sounds now.</summary>
    public double Now
    {
        get
        {
            lock (gate) return shown = Math.Max(shown, Math.Min(At(Stopwatch.GetTimestamp()), limit));
        }
    }

    /// <summary>Stands at a frame until the next call.</summary>
    public void Hold(double at)
    {
        lock (gate) (frame, speed, seen, limit) = (at, 0, 0, double.MaxValue);
    }

    /// <summary>Runs by itself from here on, where no device tells the time.</summary>
    public void Run(double from)
    {
        lock (gate) (moment, frame, speed, seen, limit) = (Stopwatch.GetTimestamp(), from, Nominal / Stopwatch.Frequency, 0, double.MaxValue);
    }

    /// <summary>A frame was seen to begin at a moment; the more were seen, the less a single one counts.</summary>
    /// <param name="last">Nothing behind this frame can have been heard.</param>
    public void See(long at, long begins, long last)
    {
        lock (gate)
        {
            double error = begins - At(at), passed = at - moment;
            // The first sight, or the device stood still meanwhile.
            if (seen == 0 || Math.Abs(error) > Nominal * .04)
            {
                (moment, frame, speed, seen, limit) = (at, begins, Nominal / Stopwatch.Frequency, 1, last);
                return;
            }
            // A straight line through all sights at first, later through the last few dozen.
            double n = ++seen, forPlace = Math.Max(2 * (2 * n - 1) / (n * (n + 1)), .06), forSpeed = Math.Max(6 / (n * (n + 1)), .0018);
            (moment, frame, limit) = (at, begins - error * (1 - forPlace), last);
            speed += forSpeed * error / Math.Max(passed, 1);
        }
    }

    double At(long time) => frame + (time - moment) * speed;
}
