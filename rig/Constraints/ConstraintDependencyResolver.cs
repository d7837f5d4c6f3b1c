namespace Tavit;

/// <summary>Puts constraints into an order in which each finds its targets where they will stay in this frame.</summary>
public static class ConstraintDependencyResolver
{
    sealed record Node(ITavitConstraint Constraint, Transform Item, HashSet<Transform> Dependencies)
    {
        /// <summary>Those that depend on each other have no order between them.</summary>
        public bool RunsAfter(Node other) => Dependencies.Contains(other.Item) && !other.Dependencies.Contains(Item);
    }

    /// <summary>Where nothing depends on anything, names decide.</summary>
    public static ITavitConstraint[] ResolveConstraints(IReadOnlyList<ITavitConstraint> sourceConstraints)
    {
        var valid = new List<ITavitConstraint>();
        foreach (var constraint in sourceConstraints)
            if (constraint.IsValid) valid.Add(constraint); else Log.Error("無効なコンストレイント");

        var byItem = valid.ToLookup(c => c.GetConstrainedObject()!, c => c.FindDependencies());
        var waiting = valid.Select(c => new Node(c, c.GetConstrainedObject()!, CollectAll(c.GetConstrainedObject()!)))
            .OrderBy(node => node.Item.Name, StringComparer.OrdinalIgnoreCase).ToList();
        var order = new List<ITavitConstraint>();
        while (waiting.Count > 0)
        {
            int next = waiting.FindIndex(node => !waiting.Exists(node.RunsAfter));
            order.Add(waiting[next].Constraint);
            waiting.RemoveAt(next);
        }
        return [.. order];

        HashSet<Transform> CollectAll(Transform item)
        {
            var found = new HashSet<Transform>();
            Collect(item);
            return found;

            void Collect(Transform place)
            {
                foreach (var dependency in byItem[place].SelectMany(d => d))
                    if (found.Add(dependency)) Collect(dependency);
            }
        }
    }
}
