namespace Engine;

/// <summary>
/// Which frame is being heard. A device takes frames by the buffer; this clock runs evenly between those steps and never backwards.
/// </summary>
sealed class SoundClock
{
    readonly Lock gate = new();
    // A straight line through what was seen: at this moment this frame, and on at this many frames a tick.
    long moment;
    double frame, speed, shown;
    int seen;

    const double Nominal = Sound.Rate;

    /// <summary>Tells what time it is.</summary>
    public TimeProvider Watch { get; set; } = TimeProvider.System;

    /// <summary>Frames since the start, with the part of the one that sounds now.</summary>
    public double Now
    {
        get
        {
            lock (gate) return shown = Math.Max(shown, At(Watch.GetTimestamp()));
        }
    }

    /// <summary>Stands at a frame until the next call.</summary>
    public void Hold(double at)
    {
        lock (gate) (frame, speed, seen) = (at, 0, 0);
    }

    /// <summary>Runs by itself from here on, where no device tells the time.</summary>
    public void Run(double from)
    {
        lock (gate) (moment, frame, speed, seen) = (Watch.GetTimestamp(), from, Nominal / Watch.TimestampFrequency, 0);
    }

    /// <summary>A frame was seen to begin at a moment; the more were seen, the less a single one counts.</summary>
    public void See(long at, long begins)
    {
        lock (gate)
        {
            double error = begins - At(at), passed = at - moment;
            // The first sight, or the first after a while.
            if (seen == 0 || passed > Watch.TimestampFrequency || Math.Abs(error) > Nominal / 20)
            {
                (moment, frame, speed, seen) = (at, begins, Nominal / Watch.TimestampFrequency, 1);
                return;
            }
            // A straight line through all sights at first, later through the last few dozen.
            double n = ++seen, forPlace = Math.Max(2 * (2 * n - 1) / (n * (n + 1)), .06), forSpeed = Math.Max(6 / (n * (n + 1)), .0018);
            (moment, frame) = (at, begins - error * (1 - forPlace));
            speed += forSpeed * error / Math.Max(passed, 1);
        }
    }

    double At(long time) => frame + (time - moment) * speed;
}
