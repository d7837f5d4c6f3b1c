using Vemlo;

namespace Tests.App;

/// <summary>Plays the real game, in a process of its own, through a whole day. Pictures of all screens stay in "pictures/day" beside the tests.</summary>
public sealed class WholeDayTests : DeviceTest
{
    [Fact]
    public async Task A_day_leads_hands_free_from_the_start_to_its_result()
    {
        new SystemConfig { PushNotificationEnabled = true }.SavePreferences();
        PlayedGame.SaveBeginner(isHandsFree: true);

        var (isDone, complaints) = await PlayedGame.Play("day", Folder);
        Assert.True(isDone, string.Join('\n', complaints));
        Assert.DoesNotContain(complaints, line => line.StartsWith("Error", StringComparison.Ordinal));

        Preferences.Reload();
        GameData.Reload();
        var data = GameData.Instance;
        int programs = data.TrainingMenu!.Programs.Count;
        Assert.Equal(TrainingMenu.MenuState.Finished, TrainingMenu.GetMenuState());
        Assert.Equal((programs * 50, programs * 10, 1), (data.MuscleExp, data.MuscleCoin, GameDataUtil.GetStampCount()));
        Assert.Equal(1, data.ShareCount);
        Assert.Empty(Directory.GetFiles(Folder, "shared_training_result*"));
    }
}
