namespace Tavit;

/// <summary>Shows and hides things together, by the names of their sets. Sets that exclude each other may share a group.</summary>
public sealed class VisibilityController : Component
{
    [Authored] public ObjectSet[] objectSets = [];

    public sealed class ObjectSet
    {
        [Authored] public string name = "", group = "";
        [Authored] public Transform[] objects = [];

        public bool IsVisible => objects.FirstOrDefault().Alive() is { Object.IsActive: true };

        public void SetVisible(bool shouldShow)
        {
            foreach (var item in objects)
                if (item.Alive() != null) item.Object.Active = shouldShow;
        }
    }

    public List<string> GetGroupList() => [.. objectSets.Select(set => set.group).Distinct()];

    public List<ObjectSet> GetSetsInGroup(string groupName) => [.. objectSets.Where(set => set.group == groupName)];

    /// <summary>Of several with one name, the last one counts.</summary>
    public void SetObjectSetVisible(string setName, bool shouldShow) => Array.FindLast(objectSets, set => set.name == setName)?.SetVisible(shouldShow);
}
