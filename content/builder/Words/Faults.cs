namespace Content.Words;

/// <summary>Collects everything that is wrong, so that one build names it all.</summary>
public sealed class Faults
{
    readonly List<(Place Place, string What)> found = [];

    public void Add(Place place, string what) => found.Add((place, what));

    public void Unless(bool isRight, Place place, string what)
    {
        if (!isRight) Add(place, what);
    }

    /// <exception cref="InvalidDataException">Something was found. The message has a line for each fault.</exception>
    public void ThrowIfAny()
    {
        if (found.Count == 0) return;
        string[] lines = [.. found.OrderBy(f => f.Place.File, StringComparer.Ordinal).ThenBy(f => f.Place.Line).Select(f => $"{f.Place}: {f.What}").Distinct()];
        throw new InvalidDataException(string.Join('\n', lines.Prepend($"{lines.Length} faults in the words")));
    }
}
