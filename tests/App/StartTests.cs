using Xunit;

namespace Tests.App;

public sealed class StartTests
{
    [Fact]
    public void The_game_opens_its_window_and_ends_in_order()
    {
        using var game = new RealGame();
        string? window = game.WaitForWindow();
        Assert.True(window != null, $"No window appeared. {game.Errors}");
        Assert.Equal(0, game.Close());
        Assert.Equal("", game.Errors);
    }
}
