using System.Runtime.ExceptionServices;

namespace Engine;

/// <summary>Does the pieces of some work side by side, on every processor that is free, and allocates nothing.</summary>
/// <param name="work">Gets the piece's number. No piece may touch what another one changes.</param>
public sealed class Crew(Action<int> work) : IThreadPoolWorkItem
{
    int remaining, unfinished;
    Exception? fault;

    /// <summary>Comes back when everything is done. A fault in one piece is thrown here, after the others.</summary>
    public void Run(int pieces)
    {
        unfinished = pieces;
        // From here on helpers that were called for the last run and come only now find work, too.
        Interlocked.Exchange(ref remaining, pieces);
        for (int i = Math.Min(pieces, Environment.ProcessorCount) - 1; i > 0; i--) ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
        Work();
        var wait = new SpinWait();
        while (Volatile.Read(ref unfinished) > 0) wait.SpinOnce(sleep1Threshold: -1);
        if (Interlocked.Exchange(ref fault, null) is { } thrown) ExceptionDispatchInfo.Throw(thrown);
    }

    void IThreadPoolWorkItem.Execute() => Work();

    void Work()
    {
        while (Interlocked.Decrement(ref remaining) is >= 0 and var piece)
        {
            try
            {
                work(piece);
            }
            catch (Exception e)
            {
                fault = e;
            }
            Interlocked.Decrement(ref unfinished);
        }
    }
}
