namespace Vemlo;

public static class IEnumerableExtensions
{
    /// <summary>The elements in random order, and in another one each time they are gone through.</summary>
    public static IEnumerable<T> Shuffle<T>(this IEnumerable<T> collection) => collection.OrderBy(static _ => Chance.Next());
}
