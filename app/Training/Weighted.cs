namespace Vemlo;

/// <summary>Something that can be drawn, and how readily.</summary>
public readonly record struct Weighted<T>(T Value, float Weight)
{
    /// <summary>Draws one of several by their weights. Without any weight the first one comes.</summary>
    public static T Draw(IReadOnlyList<Weighted<T>> choice)
    {
        float drawn = Chance.Between(0, (float)choice.Sum(c => (double)c.Weight)), sum = 0;
        int last = 0;
        for (int i = 0; i < choice.Count; i++)
        {
            if (choice[i].Weight <= 0) continue;
            sum += choice[i].Weight;
            last = i;
            if (sum >= drawn) break;
        }
        // Rounding can leave the sum a little below what was drawn: then it is the last one.
        return choice[last].Value;
    }
}
