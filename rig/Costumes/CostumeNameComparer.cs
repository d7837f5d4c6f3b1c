namespace Tavit;

/// <summary>The usual costume first, then what any character can wear, then by name.</summary>
public sealed class CostumeNameComparer : IComparer<string>
{
    static readonly string[] PriorityNames = ["default", "common"];

    public int Compare(string? x, string? y)
    {
        foreach (string name in PriorityNames)
        {
            bool isX = Equals(x, name), isY = Equals(y, name);
            if (isX || isY) return isY.CompareTo(isX);
        }
        return StringComparer.OrdinalIgnoreCase.Compare(x, y);

        static bool Equals(string? name, string other) => other.Equals(name, StringComparison.OrdinalIgnoreCase);
    }
}
