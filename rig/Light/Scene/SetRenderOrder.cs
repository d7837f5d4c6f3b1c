namespace Tavit;

/// <summary>Gives renderers below its object their order, from a text with a name and a number in each line.</summary>
public sealed class SetRenderOrder : Component
{
    [Authored] string sortingOrderAsset = "";

    protected override void OnCreated() => SetSortingOrder(Object, sortingOrderAsset);

    public static void SetSortingOrder(SceneObject root, string text)
    {
        var renderers = root.FindAll<Renderer>(inactive: true);
        foreach (string line in text.Split('\r', '\n'))
        {
            string[] items = line.Split(' ', '\t');
            if (items.Length < 2 || !TextRecordParsing.TryParse(items[1], out int order)) continue;
            foreach (var renderer in renderers)
                if (renderer.Object.Name.Equals(items[0], StringComparison.OrdinalIgnoreCase)) renderer.SortingOrder = order;
        }
    }
}
