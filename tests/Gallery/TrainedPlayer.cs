using DALU2;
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
        using var assets = new LiveResourceHandler();
        var movements = (await LoadMovements(assets)).ToDictionary(exercise => exercise.Row.Id);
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

    /// <summary>Makes everything loadable that has an address or is spoken.</summary>
    public static async Task OpenContent()
    {
        await VemloApplication.InitOnLoad();
        await ContentLibrary.UpdateAsync();
        MasterManager.Instance.Initialize();
    }

    /// <summary>All exercises, ready to be laid onto a song.</summary>
    public static Task<ExerciseClips[]> LoadMovements(LiveResourceHandler assets) =>
        ExerciseClips.LoadAsync([.. MasterManager.Instance.Database.TrainingAnimationTable.All.Select(row => new TrainingModel(row))], assets);

    static void TrainToday(Dictionary<long, ExerciseClips> movements)
    {
        var data = GameData.Instance;
        data.GenerateTrainingMenu();
        var menu = data.TrainingMenu!;
        menu.StartTrainingProgram();
        foreach (var program in menu.Programs)
        {
            var layout = program.BeatKeyAsset.CalculateActualKeySeconds(
                [.. program.TrainingModels.Select(exercise => movements[exercise.TrainingAnimation.Id])], program.Music.Length);
            Booking.BookProgram(data, layout);
            if (!menu.IsFinalProgram) menu.ProceedProgram();
        }
        Booking.CloseDay(menu);
        data.AwardModel.CheckAllNewAchievement(isApply: true);
        if (data.StampCardDatas[^1].IsCompleted)
        {
            ChooseTrainer();
            menu.SetNextTrainerSelected();
        }
        menu.SetTrainingResultDisplayed();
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
