namespace Engine;

/// <summary>Who decides when a picture is shown: the screen alone, or the game's own clock, too.</summary>
/// <param name="SwapInterval">Every how many pictures of the screen there is one of the game.</param>
/// <param name="Rate">Pictures a second when nothing is late.</param>
/// <param name="Limit">The game's own clock never lets more through.</param>
public readonly record struct Pace(int SwapInterval, float Rate, float Limit)
{
    /// <summary>As a share of the rate: screens with 59.94 pictures a second are made for 60.</summary>
    const float Tolerance = .01f;

    /// <summary>
    /// Two clocks slowly run away from each other, and now and then a picture would stand twice as long. So where the screen's rate is a multiple
    /// of the wanted one, the own clock only stops drivers that don't wait for the screen.
    /// </summary>
    const float Guard = 31f / 30;

    /// <param name="screen">Pictures a second; 0 when it is unknown.</param>
    public static Pace For(float screen, int wanted)
    {
        int interval = Math.Max((int)MathF.Round(screen / wanted), 1);
        float rate = screen / interval;
        return MathF.Abs(rate / wanted - 1) <= Tolerance
            ? new(interval, rate, wanted * Guard)
            : new(1, screen > 0 ? MathF.Min(screen, wanted) : wanted, wanted);
    }
}
