using Gallery;
using Vemlo;

namespace Bench.App;

/// <summary>A frame of a playing program with everything that happens in it, but for what the graphics card is told.</summary>
[InProcess, MemoryDiagnoser, WarmupCount(3), IterationCount(10), InvocationCount(600)]
public class PlayBench
{
    const float Start = 12;
    readonly string folder = Directory.CreateTempSubdirectory("vemlo").FullName;
    TrainingPlayPresenter training = null!;

    [GlobalSetup]
    public void Open()
    {
        DataFolder.MoveTo(folder);
        ShippedContent.Open();
        Loop.Begin();
        training = Loop.Wait(Workout.Begin(song: 17, instructor: 15, exercises: 101));
        // Without speakers sound keeps step with the frames.
        Sound.Detach();
    }

    /// <summary>Every round measures the same ten seconds.</summary>
    [IterationSetup]
    public void GoBack()
    {
        training.GameState.ResetSongTime(Start);
        // The song takes a moment to find its place.
        Loop.Wait(Frames.Until(() => training.GameState.GameTime > Start + .5f).AsTask());
    }

    [Benchmark]
    public void Frame()
    {
        Loop.Step();
        Interface.Refresh();
    }

    [GlobalCleanup]
    public void Close()
    {
        training.Dispose();
        Directory.Delete(folder, recursive: true);
    }
}
