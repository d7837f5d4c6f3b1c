using Gallery;
using Vemlo;

namespace Tests.App.Home;

/// <summary>The page itself, with the companion on his stage.</summary>
public sealed class HomeTests : WorldTest
{
    /// <summary>A game that was closed in the middle of a day, or before its result was seen, goes on there.</summary>
    [Theory]
    [InlineData("", "talk TrainingPrepare")]
    [InlineData("begun", "TrainingStartPresenter")]
    [InlineData("begun done", "talk TrainingResult about the day")]
    public void The_large_button_leads_to_what_comes_next(string day, string next)
    {
        var data = BeginDay();
        var menu = data.TrainingMenu!;
        if (day.Contains("begun")) menu.StartTrainingProgram();
        if (day.Contains("done"))
            foreach (var program in menu.Programs) program.SaveResult(new(1, menu.Programs.Count));

        ComeHome();
        // The page answers once the companion stands there.
        PressReturnUntil(static () => Page is not (null or HomePresenter));
        Assert.Equal(next, Page is not TalkPlayPresenter { TalkModel: var talk } ? Page!.GetType().Name
            : $"talk {(TalkType)talk.Talk.TalkTypeId}{(talk.TrainingResultModel == null ? "" : " about the day")}");
    }

    [Fact]
    public void A_medal_is_announced_once_even_if_the_game_is_closed_right_after()
    {
        var medal = BeginDay().AwardModel.UnacquiredAwards.First(award => award.TypeId == (int)AwardType.ShareCount);
        GameData.Instance.ShareCount = medal.Value!.Value;
        ComeHome(new() { [HomePresenter.ParameterKeys.IsCheckNewAward] = true });
        Loop.Wait(Frames.Until(() => Scene.FindAnywhere<AwardGetDialogView>() != null).AsTask());
        PressReturnUntil(() => Scene.FindAnywhere<AwardGetDialogView>() == null);
        Preferences.Reload();
        GameData.Reload();
        Assert.Equal([medal.Id], GameData.Instance.AwardModel.AcquiredAwardIds);
    }

    static GameData BeginDay()
    {
        ShippedContent.Open();
        Loop.Wait(TrainedPlayer.OpenContent());
        var data = GameData.Instance;
        data.Initialize();
        data.UpdateTrainer(MasterManager.Instance.Database.TrainerTable.All[0]);
        GameDataUtil.AddStampCard(data.CurrentTrainer!.Id);
        data.GenerateTrainingMenu();
        // Nothing else is asked.
        Preferences.Set("HomePresenter-PushNotificationAttentionShown", 1);
        return data;
    }

    static void ComeHome(Dictionary<string, object?>? parameters = null)
    {
        Scene.Active = Loop.Wait(Scene.LoadAsync("TrainingRootScene"));
        var application = new VemloApplication { Server = null!, ResourceLoader = new ResourcesResourceLoader() };
        application.Start(TrainingRootPresenter.GetLocator<HomePresenter>(parameters), Scene.FindAnywhere<RootView>()!);
        Loop.Wait(Frames.Until(() => Scene.FindAnywhere<HomeView>() is { IsActive: true }).AsTask());
    }

    static void PressReturnUntil(Func<bool> isSo) => Loop.Wait(Frames.Until(() =>
    {
        if (isSo()) return true;
        Input.Add(new(InputKind.KeyDown, Key: "Return"));
        Input.Add(new(InputKind.KeyUp, Key: "Return"));
        return false;
    }).AsTask());

    static TrainingRootNavigatedPresenter? Page => (VemloApplication.Instance!.CurrentPresenter as TrainingRootPresenter)?.CurrentPage;
}
