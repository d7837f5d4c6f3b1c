using System.Text.Json.Serialization;

namespace Vemlo;

/// <summary>The awards that the player has earned, and the conditions of all others. An award is never taken back.</summary>
public sealed class AwardModel : IJsonOnSerializing, IJsonOnDeserialized
{
    [Saved] long[] _acquiredAwardIds = [];
    [Saved] AcquiredAwardTime[] _acquiredAwardTimes = [];

    /// <summary>In the order in which they were earned.</summary>
    public List<long> AcquiredAwardIds { get; private set; } = [];

    public Dictionary<long, DateTime> AcquiredAwardTimes { get; private set; } = [];

    /// <summary>What can still be earned, in the order of the ids.</summary>
    public IEnumerable<Award> UnacquiredAwards =>
        MasterManager.Instance.Database.AwardTable.All.Where(award => !AcquiredAwardTimes.ContainsKey(award.Id));

    /// <summary>Looks for awards that are due now. The caller announces and saves them.</summary>
    /// <param name="isApply">Whether they count as earned from now on.</param>
    public List<Award> CheckAllNewAchievement(bool isApply)
    {
        var due = new List<Award>();
        foreach (var award in UnacquiredAwards.ToArray())
        {
            if (!IsAchieved(award)) continue;
            due.Add(award);
            if (!isApply) continue;
            AcquiredAwardIds.Add(award.Id);
            AcquiredAwardTimes.Add(award.Id, WallClock.Now);
        }
        return due;
    }

    /// <summary>Whether the award's condition holds now. One that lacks a number it needs can't be met.</summary>
    public bool IsAchieved(Award award)
    {
        var (data, database) = (GameData.Instance, MasterManager.Instance.Database);
        var counts = data.TrainingData;
        return (AwardType)award.TypeId switch
        {
            AwardType.TrainingDays => GameDataUtil.GetAllStampCount() >= award.Value,
            AwardType.TrainingContinuous => GameDataUtil.GetAllTrainingContinuedCount() >= award.Value,
            AwardType.TrainingTime => counts.TrainingTime / 60 / 60 >= award.Value,
            // What has left the game can't be asked for.
            AwardType.InstructorComplete =>
                counts.InstructorTrainingCount.All(entry => entry.Value != 0 || !database.CharacterTable.TryFindById(entry.Key, out _)),
            AwardType.SongComplete => counts.MusicTrainingCount.All(entry => entry.Value != 0 || !database.MusicTable.TryFindById(entry.Key, out _)),
            AwardType.TrainerStampCardCount =>
                data.StampCardDatas.Count(card => card.TrainerId == award.TargetId && card.IsCompleted) >= award.Value,
            AwardType.BodyPartTrainingCount => HasTrained(counts.BodyPartsTrainingCount, award),
            AwardType.ShareCount => data.ShareCount >= award.Value,
            AwardType.InstructorTrainingCount => HasTrained(counts.InstructorTrainingCount, award),
            _ => Unknown(award),
        };
    }

    void IJsonOnSerializing.OnSerializing()
    {
        _acquiredAwardIds = [.. AcquiredAwardIds];
        _acquiredAwardTimes = [.. AcquiredAwardTimes.Select(entry => new AcquiredAwardTime(entry.Key, SavedDate.Pack(entry.Value)))];
    }

    void IJsonOnDeserialized.OnDeserialized()
    {
        AcquiredAwardIds = [.. _acquiredAwardIds];
        AcquiredAwardTimes = _acquiredAwardTimes.ToDictionary(entry => entry.Id, entry => SavedDate.Read(entry.DateTime));
    }

    static bool HasTrained(Dictionary<int, int> counts, Award award) =>
        award.TargetId is { } target && counts.TryGetValue(target, out int count) && count >= award.Value;

    static bool Unknown(Award award)
    {
        Log.Warning($"Nobody can earn award {award.Id}: there is no kind {award.TypeId}.");
        return false;
    }

    readonly record struct AcquiredAwardTime(long Id, long DateTime);
}
