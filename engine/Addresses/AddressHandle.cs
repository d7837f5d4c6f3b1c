using System.Runtime.CompilerServices;

namespace Engine;

public enum AddressStatus { Loading, Succeeded, Failed }

/// <summary>A load by address, whatever it gives.</summary>
public interface IAddressHandle
{
    AddressStatus Status { get; }

    Exception? Error { get; }

    /// <summary>Ends when the load has ended, however: look at <see cref="Status"/> afterwards.</summary>
    Task WaitAsync();

    void Release();
}

/// <summary>A load by address. It keeps what was loaded until it is released.</summary>
public sealed class AddressHandle<T> : IAddressHandle, IDisposable where T : class
{
    readonly AddressSystem.Operation[] operations;
    readonly Task<IReadOnlyList<T>> task;
    bool isReleased;

    internal AddressHandle(AddressSystem.Operation[] operations, Task<IReadOnlyList<T>> task)
    {
        (this.operations, this.task) = (operations, task);
        // A caller that judges the handle after waiting reads its error; it must not count as unheard.
        task.ContinueWith(static t => t.Exception, TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously);
    }

    public bool IsValid => !isReleased;

    public AddressStatus Status => !task.IsCompleted ? AddressStatus.Loading
        : task.IsCompletedSuccessfully ? AddressStatus.Succeeded : AddressStatus.Failed;

    public Exception? Error => task.Exception?.InnerException;

    /// <summary>The one asset, or the first; null while loading and after a failure.</summary>
    public T? Result => Results.Count > 0 ? Results[0] : null;

    public IReadOnlyList<T> Results => task.IsCompletedSuccessfully ? task.Result : [];

    public float Progress => operations.Length == 0 ? 1 : operations.Average(o => o.Progress);

    public async Task WaitAsync()
    {
        await ((Task)task).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
    }

    /// <summary>Awaiting the handle itself gives the asset or throws.</summary>
    public TaskAwaiter<T> GetAwaiter() => GetFirst().GetAwaiter();

    async Task<T> GetFirst() => (await task)[0];

    public void Release()
    {
        if (isReleased) return;
        isReleased = true;
        foreach (var operation in operations) AddressSystem.Release(operation);
    }

    public void Dispose() => Release();
}
