namespace Engine;

public static class Tasks
{
    /// <summary>Lets a task run without waiting for it. A failure is logged, a cancellation is quiet.</summary>
    public static async void Forget(this Task task)
    {
        try
        {
            await task;
        }
        catch (OperationCanceledException) { }
        catch (Exception e)
        {
            Log.Error("Something in the background failed.", e);
        }
    }

    public static void Forget(this ValueTask task)
    {
        if (!task.IsCompletedSuccessfully) task.AsTask().Forget();
    }
}
