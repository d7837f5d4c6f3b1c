namespace Tavit.ListUtilExtensions;

public static class ListUtil
{
    /// <summary>A new array with the same items; an empty one for no list.</summary>
    public static T[] CopyToArray<T>(this IEnumerable<T>? source) => [.. source ?? []];
}
