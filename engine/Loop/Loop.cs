using System.Diagnostics;

namespace Engine;

/// <summary>
/// One frame after the other, always on the thread that called <see cref="Begin"/>. The list of steps is the order of a frame.
/// </summary>
public static class Loop
{
    static readonly TimeSpan LongestWork = TimeSpan.FromMinutes(1);
    static readonly MainThread Thread = new();
    static bool hasBegun;

    /// <summary>Rooms of the engine that need a place of their own in the frame add it here, before the first frame.</summary>
    public static readonly List<FrameStep> Steps =
    [
        new("input", Input.BeginFrame),
        new("answers to input", Interface.Answer),
        new("continuations", Thread.Run),
        new("starts", World.Start),
        new("sound", Sound.Advance),
        new("updates", World.Update),
        new("frame waits", Frames.Advance),
        new("tweens", Tween.Advance),
        new("continuations of waits", Thread.Run),
        new("starts of what waits brought", World.Start),
        new("animation", World.Animate),
        new("late updates", World.LateUpdate),
        new("destruction", World.Bury),
        new("pictures", Rendering.DrawFrame),
        new("preferences", Preferences.EndFrame),
    ];

    /// <summary>Makes the calling thread the game's own: everything awaited here resumes here.</summary>
    public static void Begin()
    {
        SynchronizationContext.SetSynchronizationContext(Thread);
        if (hasBegun) return;
        hasBegun = true;
        Streams.Connect();
        TaskScheduler.UnobservedTaskException += static (_, e) =>
        {
            Log.Error("A task failed unheard.", e.Exception);
            e.SetObserved();
        };
    }

    /// <summary>Runs one frame. A step that fails is logged and the others still run.</summary>
    /// <param name="lost">Seconds that passed beside them, see <see cref="Time.Lost"/>.</param>
    public static void Step(float seconds = 1f / Time.FrameRate, float lost = 0)
    {
        Time.Advance(seconds, lost);
        foreach (var step in Steps)
        {
            try
            {
                step.Run();
            }
            catch (Exception e)
            {
                Log.Error($"The frame's step \"{step.Name}\" failed.", e);
            }
        }
    }

    /// <summary>Runs from another thread's hand on the game's thread, in the next frame.</summary>
    public static void Post(Action action) => Thread.Post(static state => ((Action)state!)(), action);

    /// <summary>Runs frames until the task has ended: for tests and tools.</summary>
    /// <exception cref="TimeoutException">It took more than the given number of frames, and longer than any work beside them should.</exception>
    public static T Wait<T>(Task<T> task, int frames = 6000)
    {
        Wait((Task)task, frames);
        return task.Result;
    }

    public static void Wait(Task task, int frames = 6000)
    {
        for (long i = 0, start = Stopwatch.GetTimestamp(); !task.IsCompleted; i++)
        {
            if (i >= frames && Stopwatch.GetElapsedTime(start) > LongestWork) throw new TimeoutException($"The task had not ended after {frames} frames.");
            Step();
            // Work on other threads needs real time.
            if (i > 10) System.Threading.Thread.Sleep(1);
        }
        task.GetAwaiter().GetResult();
    }
}

public sealed record FrameStep(string Name, Action Run);
