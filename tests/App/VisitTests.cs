/*
 * Plays two scripted visits one after the other and checks what they leave in the saved game. The
 * second visit builds on what the first has saved in the same folder, so their order matters.
 * After each, the data is read afresh and compared with the choices made on the screens.
 */
using Vemlo;

namespace Tests.App;

/// <summary>A player finds the game, and comes back.</summary>
public sealed class VisitTests : DeviceTest
{
    [Fact]
    public async Task A_new_player_is_led_home_and_finds_every_room_when_he_returns()
    {
        ShippedContent.Open();
        MasterManager.Instance.Initialize();

        await Play("visit");
        var data = Read();
        Assert.Equal(("けん", 51, 1), (data.Name, data.CurrentCharacter!.Id, data.StampCardDatas.Count));
        Assert.Equal((TrainingDifficulty.Easy, TrainingPartDifficulty.Hard, TrainingChartSmallRoomMode.On),
            (data.TrainingDifficulty, data.LegDifficulty, data.SmallRoomMode));

        await Play("return");
        Assert.Equal("毎日10分", Read().GoalText);
        // The menu that he has begun waits for him.
        Assert.Equal(TrainingMenu.MenuState.Started, TrainingMenu.GetMenuState());
    }

    async Task Play(string plan)
    {
        var (isDone, complaints) = await PlayedGame.Play(plan, Folder);
        Assert.True(isDone, string.Join('\n', complaints));
        // A plan can reach its end and still have complained; only lines that begin with "Error"
        // fail it.
        Assert.DoesNotContain(complaints, line => line.StartsWith("Error", StringComparison.Ordinal));
    }

    static GameData Read()
    {
        // What is in memory may be older than what the played game saved, so both are reloaded
        // before the instance is taken.
        Preferences.Reload();
        GameData.Reload();
        var data = GameData.Instance;
        Assert.True(data.LoadCharacter());
        return data;
    }
}
