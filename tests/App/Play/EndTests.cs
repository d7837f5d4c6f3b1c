using Tavit.SceneObjectExtensions;
using Vemlo;

namespace Tests.App.Play;

public sealed class EndTests : RealDay
{
    /// <summary>Some close the game as soon as they read that they are done.</summary>
    [Fact]
    public void A_program_counts_as_soon_as_it_is_over()
    {
        WallClock.Set(() => new(2024, 1, 10, 17, 0, 0));
        Preferences.Set(SystemConfig.PrefsKeys.PushNotificationEnabled, 1);
        using var root = EnterProgram(song: 17, instructor: 15, 101, 102, 103, 104);
        PushNotificationManager.Refresh();
        Assert.Equal(new(2024, 1, 10, 18, 0, 0), PushNotificationManager.Instance.Reminders[0].Time);
        Loop.Wait(Frames.Until(() => root.CurrentPage is TrainingPlayPresenter { GameState.CurrentState: TrainingGameState.State.Playing }).AsTask());
        var page = (TrainingPlayPresenter)root.CurrentPage!;
        page.GameState.ResetSongTime(page.Layout.TrainingFinishSeconds[^1]);
        // He has just opened the settings, and everything else has to wait.
        page.Freeze();
        Loop.Wait(Frames.Until(static () => GameData.Instance.TrainingMenu!.AllProgramsFinished).AsTask());
        Assert.Equal(TrainingGameState.State.Playing, page.GameState.CurrentState);
        GameData.Reload();
        Assert.True(GameData.Instance.TrainingMenu!.AllProgramsFinished);
        Loop.Wait(Frames.Until(() => page.GameState.CurrentState == TrainingGameState.State.Finished).AsTask());
        Assert.Equal(1, GameDataUtil.GetAllStampCount());
        // Nobody calls him in the evening to what he has done.
        Assert.Equal(new(2024, 1, 11, 18, 0, 0), PushNotificationManager.Instance.Reminders[0].Time);
        page.Unfreeze();
        Run(1);
        Assert.Contains("FINISH!", page.View!.Object.FindAll<Text>().Select(text => text.Value));

        // Nobody touches mouse or keys in hands-free mode, and the screen must not go dark between two programs.
        Loop.Wait(Frames.Until(() => root.CurrentPage is TalkPlayPresenter).AsTask());
        Run(1);
        Assert.True(Window.KeepsScreenOn);
    }

    /// <summary>His disk is away for a moment, and only the record is prepared for that.</summary>
    [Fact]
    public void A_program_counts_once_whatever_fails_at_its_goal()
    {
        using var root = EnterProgram(song: 17, instructor: 15, 101, 102, 103, 104);
        Loop.Wait(Frames.Until(() => root.CurrentPage is TrainingPlayPresenter { GameState.CurrentState: TrainingGameState.State.Playing }).AsTask());
        var page = (TrainingPlayPresenter)root.CurrentPage!;
        float goal = page.Layout.TrainingFinishSeconds[^1];
        page.GameState.ResetSongTime(goal - 1);
        Loop.Wait(Frames.Until(() => page.GameState.GameTime > goal - .1f).AsTask());
        string disk = DataFolder.Root;
        DataFolder.MoveTo("/dev/null/away");
        Run(.5);
        DataFolder.MoveTo(disk);
        Assert.Equal(GameConsts.MuscleCoinPerProgram, GameData.Instance.MuscleCoin);
        // He isn't left there, nor behind the cover. A page that still loads would complain to the next test.
        var cover = root.View!.Object.FindChildByName("fade")!.Object;
        Loop.Wait(Frames.Until(() => root.CurrentPage != page && !cover.Active).AsTask());
    }
}
