namespace Vemlo;

/// <summary>Brings records of earlier versions of the game up to date.</summary>
public static class GameDataUpdateUtil
{
    public static void Update()
    {
        var data = GameData.Instance;
        if (data.Version >= GameData.GameDataVersion) return;
        if (data.Version == 1) FixVersion1();
        data.Version = GameData.GameDataVersion;
        data.Save();
    }

    /// <summary>Two exercises once counted only one of their two sides.</summary>
    public static void FixVersion1()
    {
        var counts = GameData.Instance.TrainingData.TrainingAnimationCount;
        foreach (long id in (long[])[232, 224])
            if (counts.TryGetValue(id, out int count)) counts[id] = count * 2;
    }
}
