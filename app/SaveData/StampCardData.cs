using System.Text.Json.Serialization;

namespace Vemlo;

/// <summary>Ten days of training with one trainer.</summary>
public sealed class StampCardData
{
    [Saved] public StampData[] StampDatas = [.. Enumerable.Range(1, GameConsts.MaxStampsPerCard).Select(no => new StampData { No = no })];
    [Saved] public long TrainerId;
    /// <summary>Which of the trainer's signs the complete card carries, from 1 to 4.</summary>
    [Saved] public int SignNo;

    public bool IsCompleted => StampDatas.All(stamp => stamp.IsStamped);

    /// <summary>The cells with a stamp, in their order.</summary>
    public IEnumerable<StampData> Stamps => StampDatas.Where(stamp => stamp.IsStamped);
}

/// <summary>A cell of a stamp card.</summary>
public sealed class StampData : IJsonOnDeserialized
{
    /// <summary>As .NET packs a date.</summary>
    [Saved] long _trainingDateTime;
    /// <summary>From 1 to 10.</summary>
    [Saved] public int No;
    [Saved] public TrainingResultStampIcon StampIcon;

    public bool IsStamped => StampIcon != TrainingResultStampIcon.None;

    public DateTime TrainingDateTime
    {
        get => DateTime.FromBinary(_trainingDateTime);
        set => _trainingDateTime = SavedDate.Pack(value);
    }

    void IJsonOnDeserialized.OnDeserialized() => _trainingDateTime = SavedDate.Pack(SavedDate.Read(_trainingDateTime));
}
