using System.Collections.ObjectModel;

namespace DaluFramework;

/// <summary>Goes as a whole. What is added afterwards, by something that was still loading, goes at once.</summary>
sealed class DisposableList : Collection<IDisposable>, IDisposable
{
    bool isDisposed;

    protected override void InsertItem(int index, IDisposable item)
    {
        if (isDisposed) item.Dispose(); else base.InsertItem(index, item);
    }

    public void Dispose()
    {
        isDisposed = true;
        foreach (var item in this.ToArray()) item.Dispose();
        Clear();
    }
}
