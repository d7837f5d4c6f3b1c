/*
 * Gives R3 the engine's clock, so that its frame work and timers run in the frame loop. Frame work
 * gets a step before the frame waits, while timers await Frames.Delay and ring during those waits.
 * Connect changes the loop's list of steps, so it must not run within a frame.
 */
using R3;

namespace Engine;

/// <summary>Makes event streams run on the game's frames and time.</summary>
static class Streams
{
    public static void Connect()
    {
        ObservableSystem.DefaultFrameProvider = new LoopFrames();
        ObservableSystem.DefaultTimeProvider = new LoopTime();
        ObservableSystem.RegisterUnhandledExceptionHandler(static e => Log.Error("An event's listener failed.", e));
    }

    sealed class LoopFrames : FrameProvider
    {
        readonly List<IFrameRunnerWorkItem> items = [];

        public LoopFrames() => Loop.Steps.Insert(Loop.Steps.FindIndex(s => s.Name == "frame waits"), new("streams", Run));

        public override long GetFrameCount() => Time.Frame;

        public override void Register(IFrameRunnerWorkItem callback) => items.Add(callback);

        void Run()
        {
            // Live items move down over ended ones: if the second of three ends, the third goes to
            // index 1. What registers meanwhile lies beyond count and first runs next frame.
            int kept = 0, count = items.Count;
            for (int i = 0; i < count; i++)
                if (items[i].MoveNext(Time.Frame)) items[kept++] = items[i];
            items.RemoveRange(kept, count - kept);
        }
    }

    /// <summary>Timers that count game time and ring in the game's thread.</summary>
    sealed class LoopTime : TimeProvider
    {
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => (long)(Time.Now * TimeSpan.TicksPerSecond);

        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
            new LoopTimer(callback, state, dueTime, period);
    }

    sealed class LoopTimer : ITimer
    {
        readonly TimerCallback callback;
        readonly object? state;
        int version;

        public LoopTimer(TimerCallback callback, object? state, TimeSpan due, TimeSpan period)
        {
            (this.callback, this.state) = (callback, state);
            Change(due, period);
        }

        public bool Change(TimeSpan due, TimeSpan period)
        {
            // A Ring still waiting finds another number when it wakes, and returns without calling
            // back.
            version++;
            if (due >= TimeSpan.Zero) Ring(version, Time.Now + due.TotalSeconds, period.TotalSeconds).Forget();
            return true;
        }

        async Task Ring(int started, double next, double period)
        {
            while (true)
            {
                // Delay completes at once for zero or less, so the tiny minimum keeps a due timer
                // from ringing inside Change.
                await Frames.Delay(Math.Max(next - Time.Now, 1e-6));
                if (started != version) return;
                callback(state);
                if (period <= 0) return;
                // Counts from the planned time, so lateness doesn't add up: 1, 2, 3, even if the
                // first rings at 1.01.
                next += period;
            }
        }

        public void Dispose() => version++;

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
