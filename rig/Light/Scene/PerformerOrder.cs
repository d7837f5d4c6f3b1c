namespace Tavit;

static class PerformerOrder
{
    /// <summary>Figures that are equally far keep their places.</summary>
    /// <returns>True when anybody has moved.</returns>
    public static bool SortFartherFirst<T>(List<T> all, Func<T, float> depthOf)
    {
        bool hasChanged = false;
        for (int i = 1; i < all.Count; i++)
            for (int k = i; k > 0 && depthOf(all[k - 1]) < depthOf(all[k]); k--)
            {
                (all[k - 1], all[k]) = (all[k], all[k - 1]);
                hasChanged = true;
            }
        return hasChanged;
    }
}
