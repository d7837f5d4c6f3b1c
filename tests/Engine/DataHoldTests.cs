namespace Tests.Engine;

public sealed class DataHoldTests : DeviceTest
{
    [Fact]
    public void Whoever_starts_the_game_again_calls_the_one_that_runs()
    {
        Loop.Begin();
        var heard = new List<string>();
        using (var first = DataHold.Take())
        {
            first!.Called += heard.Add;
            foreach (string words in (string[])["vemlo://さゆる", ""]) Assert.Null(Loop.Wait(Task.Run(() => DataHold.Take(words))));
        }
        Assert.Equal(["vemlo://さゆる", ""], heard);
        using var next = DataHold.Take();
        Assert.NotNull(next);
    }

    /// <summary>The system takes words on behalf of a game that hangs, too.</summary>
    /// <param name="isForeign">Another user has left the file behind, and it can only be read.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_game_that_hangs_has_not_heard_anybody(bool isForeign)
    {
        var file = new FileInfo(Path.Combine(DataFolder.Persistent, "in-use"));
        file.Create().Dispose();
        file.IsReadOnly = isForeign;
        using var hanging = DataHold.Take();
        var patience = DataHold.Patience;
        DataHold.Patience = TimeSpan.FromSeconds(.5);
        try
        {
            Assert.Throws<TimeoutException>(() => DataHold.Take());
        }
        finally
        {
            DataHold.Patience = patience;
            file.IsReadOnly = false;
        }
    }
}
