/*
 * Times making a training menu and saving the game data, with FullGame's content and a year of
 * stamps in a temporary folder.
 */
using Vemlo;

namespace Bench.App;

[MemoryDiagnoser]
public class RecordBenchmarks
{
    readonly string folder = Directory.CreateTempSubdirectory("vemlo").FullName;

    [GlobalSetup]
    public void Begin()
    {
        DataFolder.MoveTo(folder);
        FullGame.Ship();
        GameData.Instance.TrainingDifficulty = TrainingDifficulty.Hard;
        GameData.Instance.GenerateTrainingMenu();
        // A year of training.
        for (int i = 0; i < 365; i++)
        {
            // A card is added before stamps 0, 10, 20 and so on to 360, so 37 cards take 365
            // stamps, dated from 365 days ago to yesterday.
            if (i % 10 == 0) GameDataUtil.AddStampCard(1);
            GameDataUtil.AddStampedDateTime(WallClock.Now.AddDays(i - 365));
        }
    }

    [GlobalCleanup]
    public void End() => Directory.Delete(folder, recursive: true);

    [Benchmark]
    public void GenerateMenu() => GameData.Instance.GenerateTrainingMenu();

    /// <summary>Most of it is waiting for the disk.</summary>
    [Benchmark]
    public void Save() => GameData.Instance.Save();
}
