/*
 * Keeps a bounded list of steps and an index to the current one, for going back and forward.
 * Moving only shifts the index; steps taken back stay in the list until something new is added
 * after the current step. Adding drops them, appends, cuts the oldest if the bound is passed and
 * moves to the end. The index stays within the list and is 0 when it is empty.
 */
using System.Collections;

namespace Tavit.Collections;

/// <summary>The last steps of some work, and how far it was taken back. Whatever is new takes the place of what was taken back.</summary>
public sealed class History<T> : IEnumerable<T>
{
    readonly List<T> items;
    int currentIndex;

    public History(int maxCount) : this([], maxCount) { }

    public History(IEnumerable<T> initialItems, int maxCount)
    {
        // Comes before the check, which reads Count. The first item is current at the start, so
        // adding before MoveToLast drops the other initial items.
        items = [.. initialItems];
        CheckBound(maxCount, nameof(maxCount));
        MaxCount = maxCount;
    }

    public int MaxCount { get; private set; }

    public int Count => items.Count;

    public int CurrentIndex { get => currentIndex; set => currentIndex = Math.Clamp(value, 0, Math.Max(Count - 1, 0)); }

    /// <summary>
    /// Throws while the history is empty, since index 0 then points at nothing.
    /// </summary>
    public T CurrentItem => items[currentIndex];

    public T? Last => items.LastOrDefault();

    public T this[int index] => items[index];

    /// <summary>
    /// Never trims: a bound below the present count throws and leaves the old one in force.
    /// </summary>
    public void SetMaxCount(int newMax)
    {
        CheckBound(newMax, nameof(newMax));
        MaxCount = newMax;
    }

    void CheckBound(int bound, string name)
    {
        if (Count > bound) throw new ArgumentException($"Number of items {Count} exceeds maxCount {bound}", name);
    }

    public void ReplaceAfterCurrent(T item) => ReplaceRangeAfterCurrent([item]);

    /// <summary>As many of the oldest make room; of more than fit, the newest stay.</summary>
    public void ReplaceRangeAfterCurrent(IReadOnlyCollection<T>? newItems)
    {
        RemoveAfterCurrent();
        int old = Count;
        items.AddRange(newItems ?? []);
        // Room is made for as many as were added, not just for the excess. With a bound of 5, four
        // old items and three new ones, the excess is 2 but min(4, 3) = 3 go, which leaves 4. With
        // a bound of 3, two old and five new, the excess of 4 wins and the newest 3 stay.
        if (Count > MaxCount) RemoveFirst(Math.Max(Count - MaxCount, Math.Min(old, Count - old)));
        MoveToLast();
    }

    public void RemoveAfterCurrent()
    {
        if (currentIndex + 1 < Count) items.RemoveRange(currentIndex + 1, Count - currentIndex - 1);
    }

    public void RemoveFirst(int count)
    {
        items.RemoveRange(0, count);
        // Shifts the index along with the items, so the same item stays current; if it was among
        // those removed, the clamp makes the first one left current.
        CurrentIndex = currentIndex - count;
    }

    public void MoveBack() => CurrentIndex--;

    public void MoveForward() => CurrentIndex++;

    public void MoveToFirst() => CurrentIndex = 0;

    public void MoveToLast() => CurrentIndex = Count - 1;

    public void Clear()
    {
        items.Clear();
        currentIndex = 0;
    }

    /// <summary>
    /// Also runs over the steps that were taken back.
    /// </summary>
    public IEnumerator<T> GetEnumerator() => items.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
