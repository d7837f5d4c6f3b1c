using DALU2;
using DaluFramework;
using Engine;
using Vemlo;
using LiveResourceHandler = Vemlo.LiveResourceHandler;

namespace Gallery;

/// <summary>
/// A player with a past. Every day is drawn, laid out, booked and stamped as the game does it; only the waiting is left out. He rests on some
/// days, changes his trainer with every card, shares now and then and spends some of his coins.
/// </summary>
public static class TrainedPlayer
{
    const int DaysBetweenPurchases = 30, DaysBetweenShares = 9;

    /// <summary>Makes a new record that ends yesterday, and saves it in the <see cref="DataFolder"/>.</summary>
    /// <param name="days">How long ago the first training was.</param>
    public static async Task Train(int days)
    {
        await OpenContent();
        var data = GameData.Instance;
        data.Initialize();
        (data.Version, data.Name, data.GoalText) = (GameData.GameDataVersion, "ひなた", "夏までに腹筋を割る！");
        using var movements = await LoadMovements();
        // Until four in the morning the game still has the day before.
        var today = GameDataUtil.NormalizeDateTime(WallClock.Now).AddHours(19);
        Chance.Seed(days);
        try
        {
            for (int i = days; i > 0; i--)
            {
                var now = today.AddDays(-i);
                WallClock.Set(() => now);
                if (i == days) ChooseTrainer();
                else if (Chance.Between(1, 8) == 1) continue;
                TrainToday(movements);
                if (i % DaysBetweenShares == 0) data.ShareCount++;
                if (i % DaysBetweenPurchases == 0) BuySomething();
            }
        }
        finally
        {
            WallClock.Set(null);
            Chance.Seed(null);
        }
        data.Save();
        // He has read these long ago.
        Preferences.Set("TitlePresenter-TermsOfServiceConfirm", 1);
        Preferences.Set("HomePresenter-PushNotificationAttentionShown", 1);
        Preferences.Flush();
    }

    public static async Task OpenContent()
    {
        await VemloApplication.InitOnLoad();
        await CatalogInfoManager.Instance.LoadCatalogInfo();
        await OxelManager.LoadCatalogs(CatalogInfoManager.Instance.GetAssetCatalogs());
        await AudioResourceManager.Instance!.LoadCatalog(CatalogInfoManager.Instance.GetAudioCatalogVersion()!);
        MovieResourceManager.Initialize();
        await MovieResourceManager.Instance!.LoadCatalog(CatalogInfoManager.Instance.GetMovieCatalogVersion());
        MasterManager.Instance.Initialize();
    }

    static async Task<LiveResourceHandler> LoadMovements()
    {
        var movements = new LiveResourceHandler();
        foreach (var exercise in MasterManager.Instance.Database.TrainingAnimationTable.All) movements.AddTrainingAnimationModel(new(exercise));
        await movements.LoadAsync();
        return movements;
    }

    static void TrainToday(LiveResourceHandler movements)
    {
        var data = GameData.Instance;
        data.GenerateTrainingMenu();
        var menu = data.TrainingMenu!;
        menu.StartTrainingProgram();
        foreach (var program in menu.Programs)
        {
            Play(program, movements);
            program.SaveResult(menu.CurrentProgramNum, menu.Programs.Count);
            if (!menu.IsFinalProgram) menu.ProceedProgram();
        }
        new TrainingResultModel().Generate(menu);
        data.AwardModel.CheckAllNewAchievement(isApply: true);
        if (data.StampCardDatas[^1].IsCompleted)
        {
            ChooseTrainer();
            menu.SetNextTrainerSelected();
        }
        menu.SetTrainingResultDisplayed();
    }

    static void Play(TrainingProgram program, LiveResourceHandler movements)
    {
        foreach (var model in program.TrainingModels)
        {
            var clips = movements.GetTrainingAnimationModel(model.TrainingAnimation.Id)!;
            model.StretchAnimationClip = clips.StretchAnimationClip;
            (model.StartAnimationClips, model.LoopAnimationClips, model.EndAnimationClips) =
                (clips.StartAnimationClips, clips.LoopAnimationClips, clips.EndAnimationClips);
        }
        var chart = program.BeatKeyAsset;
        chart.CalculateActualKeySeconds(program.TrainingModels);
        var clock = new TrainingGameState();
        clock.Initialize(program.Music.Length, chart.InitSongTime);
        chart.FixTrainingFinishTime(clock);
    }

    static void ChooseTrainer()
    {
        var data = GameData.Instance;
        long rank = new MuscleRankModel(data).MuscleRankId;
        Trainer[] willing = [.. MasterManager.Instance.Database.TrainerTable.All.Where(trainer => trainer.UnlockMuscleRank <= rank)];
        data.UpdateTrainer(willing[data.StampCardDatas.Count % willing.Length]);
        GameDataUtil.AddStampCard(data.CurrentTrainer!.Id);
        data.PrevMuscleLoad = MuscleLoad.None;
    }

    static void BuySomething()
    {
        var database = MasterManager.Instance.Database;
        Goods[] wanted = [.. database.MusicTable.All.Select(Goods.Of).Concat(database.CharacterTable.All.Select(Goods.Of)).Where(goods => !goods.IsUnlocked)];
        if (wanted.Length > 0) new ShopModel().Exchange(wanted[Chance.Between(0, wanted.Length - 1)]);
    }
}
