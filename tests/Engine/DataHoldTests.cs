using Engine;
using Xunit;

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
            foreach (string words in (string[])["vemlo://さゆる", ""])
            {
                Assert.Null(DataHold.Take(words));
                for (int i = 0; i < 300 && !heard.Contains(words); i++)
                {
                    Loop.Step();
                    Thread.Sleep(10);
                }
            }
        }
        Assert.Equal(["vemlo://さゆる", ""], heard);
        using var next = DataHold.Take();
        Assert.NotNull(next);
    }
}
