/*
 * Queues callbacks from whichever thread posts them, and runs them in that order when the frame
 * loop calls Run, twice a frame.
 */
namespace Engine;

/// <summary>Collects what has to go on in the game's thread.</summary>
sealed class MainThread : SynchronizationContext
{
    readonly Lock gate = new();
    List<(SendOrPostCallback Callback, object? State)> waiting = [], running = [];

    public override void Post(SendOrPostCallback callback, object? state)
    {
        lock (gate) waiting.Add((callback, state));
    }

    public override void Send(SendOrPostCallback callback, object? state)
    {
        // Queuing here would wait forever, because this thread is the one that has to call Run.
        if (Current == this)
        {
            callback(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Post(_ =>
        {
            try { callback(state); }
            finally { done.Set(); }
        }, null);
        done.Wait();
    }

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>Runs what is due, also what becomes due meanwhile.</summary>
    public void Run()
    {
        while (true)
        {
            // Callbacks run outside the lock, so they may post; that work lands in the other list
            // and the next pass takes it.
            lock (gate) (waiting, running) = (running, waiting);
            if (running.Count == 0) return;
            foreach (var (callback, state) in running)
            {
                try
                {
                    callback(state);
                }
                catch (Exception e)
                {
                    Log.Error("A continuation failed.", e);
                }
            }
            running.Clear();
        }
    }
}
