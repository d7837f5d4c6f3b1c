using System.Threading.Tasks.Sources;

namespace Engine;

/// <summary>Waits that end in the game's own thread, after the updates of a frame.</summary>
public static class Frames
{
    static readonly Stack<Wait> Idle = [];
    static List<Wait> waits = [], current = [];

    /// <summary>Until the next frame's updates have run. Allocates nothing.</summary>
    public static ValueTask Next(CancellationToken cancellation = default) => Begin(null, Time.Now, Time.Frame + 1, cancellation);

    /// <summary>Goes on at once when the condition holds already, else asks it once a frame.</summary>
    public static ValueTask Until(Func<bool> condition, CancellationToken cancellation = default)
    {
        cancellation.ThrowIfCancellationRequested();
        return condition() ? ValueTask.CompletedTask : Begin(condition, Time.Now, 0, cancellation);
    }

    /// <summary>A span of game time; nothing is waited for when it is not above zero.</summary>
    public static ValueTask Delay(double seconds, CancellationToken cancellation = default) =>
        seconds <= 0 ? ValueTask.CompletedTask : Begin(null, Time.Now + seconds, 0, cancellation);

    static ValueTask Begin(Func<bool>? condition, double time, int frame, CancellationToken cancellation)
    {
        if (cancellation.IsCancellationRequested) return ValueTask.FromCanceled(cancellation);
        if (!Idle.TryPop(out var wait)) wait = new();
        wait.Set(condition, time, frame, cancellation);
        waits.Add(wait);
        return new(wait, wait.Version);
    }

    internal static void Advance()
    {
        (waits, current) = (current, waits);
        foreach (var wait in current)
            if (!wait.TryEnd()) waits.Add(wait);
        current.Clear();
    }

    sealed class Wait : IValueTaskSource
    {
        ManualResetValueTaskSourceCore<bool> core;
        Func<bool>? condition;
        double time;
        int frame;
        CancellationToken cancellation;

        public short Version => core.Version;

        public void Set(Func<bool>? condition, double time, int frame, CancellationToken cancellation) =>
            (this.condition, this.time, this.frame, this.cancellation) = (condition, time, frame, cancellation);

        public bool TryEnd()
        {
            if (cancellation.IsCancellationRequested)
            {
                core.SetException(new OperationCanceledException(cancellation));
                return true;
            }
            try
            {
                if (Time.Now < time || Time.Frame < frame || condition != null && !condition()) return false;
            }
            catch (Exception e)
            {
                core.SetException(e);
                return true;
            }
            core.SetResult(true);
            return true;
        }

        public void GetResult(short token)
        {
            try
            {
                core.GetResult(token);
            }
            finally
            {
                core.Reset();
                (condition, cancellation) = (null, default);
                Idle.Push(this);
            }
        }

        public ValueTaskSourceStatus GetStatus(short token) => core.GetStatus(token);

        /// <summary>Waits end in the game's thread anyway, so no caller has to be sent there, which would allocate.</summary>
        public void OnCompleted(Action<object?> continuation, object? state, short token, ValueTaskSourceOnCompletedFlags flags) =>
            core.OnCompleted(continuation, state, token, flags & ~ValueTaskSourceOnCompletedFlags.UseSchedulingContext);
    }
}
