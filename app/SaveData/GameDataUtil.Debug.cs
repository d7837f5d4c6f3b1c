namespace Vemlo;

/// <summary>Shortcuts for the makers of the game: they bring a record into the state that has to be looked at.</summary>
partial class GameDataUtil
{
    public static void DebugSetMuscleRank(int rank)
    {
        rank = Math.Min(rank, GameConsts.MaxMuscleRank);
        Data.MuscleExp = rank <= 1 ? 0 : MasterManager.Instance.Database.MuscleRankTable.FindById(rank - 1).NextRankTotalExp;
    }

    /// <summary>Fills the current card as if today were its given day.</summary>
    public static void DebugSetDayCount(int dayCount)
    {
        var now = WallClock.Now;
        var card = Cards[^1];
        if (IsTrainingCompleteToday() && GetStampCount() == 0) DebugPushDays(1, skipCurrent: true);
        int days = Math.Min(dayCount, GameConsts.MaxStampsPerCard) - 1;
        for (int i = 0; i < GameConsts.MaxStampsPerCard - 1; i++)
        {
            var stamp = card.StampDatas[i];
            stamp.TrainingDateTime = i < days ? now.AddDays(i - days) : default;
            stamp.StampIcon = i < days ? TrainingResultStampIconUtil.GetRandomStampIcon(card.TrainerId) : TrainingResultStampIcon.None;
            if (i < days) Log.Info($"stampData.TrainingDateTime {i + 1} = {stamp.TrainingDateTime}");
        }
    }

    /// <summary>Lets stamps be some days older.</summary>
    public static void DebugPushDays(int count, bool skipCurrent)
    {
        foreach (var card in Cards.SkipLast(skipCurrent ? 1 : 0))
            foreach (var stamp in card.Stamps) stamp.TrainingDateTime = stamp.TrainingDateTime.AddDays(-count);
    }

    /// <summary>Lets every award be due.</summary>
    public static void DebugAllAward()
    {
        const int More = 6;
        var trainers = MasterManager.Instance.Database.TrainerTable.All;
        // Until yesterday: days in a row count only while the streak lasts.
        var day = WallClock.Now.AddDays(-10 * GameConsts.MaxStampsPerCard * (trainers.Count + More));
        foreach (var trainer in trainers) AddTenCards(trainer.Id);
        for (int i = 0; i < More; i++) AddTenCards(i % trainers.Count + 1);

        var counts = Data.TrainingData;
        Raise(counts.InstructorTrainingCount, 100);
        Raise(counts.MusicTrainingCount, 1);
        Raise(counts.BodyPartsTrainingCount, 300);
        counts.TrainingTime += 360_000;
        Data.ShareCount += 50;

        void AddTenCards(long trainerId)
        {
            for (int i = 0; i < 10; i++)
            {
                AddStampCard(trainerId);
                foreach (var stamp in Cards[^1].StampDatas)
                {
                    (stamp.TrainingDateTime, stamp.StampIcon) = (day, TrainingResultStampIcon.Hanamaru);
                    day = day.AddDays(1);
                }
            }
        }

        static void Raise<TId>(Dictionary<TId, int> counts, int by) where TId : notnull
        {
            foreach (var id in counts.Keys.ToArray()) counts[id] += by;
        }
    }
}
