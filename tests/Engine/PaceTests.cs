namespace Tests.Engine;

public sealed class PaceTests
{
    [Theory]
    // The screen paces the game, and the clock stays out of its way.
    [InlineData(60, 60, 1, 60, 62)]
    [InlineData(59.94, 60, 1, 59.94, 62)]
    [InlineData(60.02, 60, 1, 60.02, 62)]
    [InlineData(119.88, 60, 2, 59.94, 62)]
    [InlineData(180, 60, 3, 60, 62)]
    [InlineData(60, 30, 2, 30, 31)]
    // The clock does.
    [InlineData(75, 60, 1, 60, 60)]
    [InlineData(100, 60, 1, 60, 60)]
    [InlineData(144, 60, 1, 60, 60)]
    [InlineData(0, 60, 1, 60, 60)]
    // The screen shows fewer pictures than there could be.
    [InlineData(50, 60, 1, 50, 60)]
    [InlineData(30, 60, 1, 30, 60)]
    public void The_screen_paces_the_game_where_its_rate_fits(float screen, int wanted, int swapInterval, float rate, float limit)
    {
        var pace = Pace.For(screen, wanted);
        Assert.Equal(swapInterval, pace.SwapInterval);
        Assert.Equal((rate, limit), (pace.Rate, pace.Limit));
    }
}
