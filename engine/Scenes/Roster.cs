namespace Engine;

/// <summary>Components by their place in the order of one phase. A component that joins during a run is first called in the next one.</summary>
sealed class Roster(Type order)
{
    public const int Nowhere = -1;
    readonly List<Component?>[] places = [.. Enum.GetValues(order).Cast<object>().Select(_ => new List<Component?>())];

    public void Add(Component component, int place)
    {
        if (place != Nowhere) places[place].Add(component);
    }

    /// <summary>Leaves a gap, so that a run in progress neither skips nor repeats anybody.</summary>
    public void Remove(Component component, int place)
    {
        if (place == Nowhere) return;
        int index = places[place].IndexOf(component);
        if (index >= 0) places[place][index] = null;
    }

    public void Run(Action<Component> callback)
    {
        foreach (var place in places)
        {
            bool hasGaps = false;
            for (int i = 0, count = place.Count; i < count; i++)
            {
                if (place[i] is { } component) World.Call(component, callback); else hasGaps = true;
            }
            if (hasGaps) place.RemoveAll(static c => c == null);
        }
    }
}
