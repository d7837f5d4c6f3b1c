using Tavit.SceneObjectExtensions;

namespace Tavit;

/// <summary>A soft spot that lies under a figure's hips and follows them; its object carries what is drawn.</summary>
[Runs(Late = LateOrder.BlobShadows)]
public sealed class BlobShadow : Component
{
    [Authored] public SceneObject? rootObject;
    [Authored] public string pivotName = "Hips";
    Transform? pivotTransform;
    Renderer? renderer;
    int lastRootChildCount;
    float originalHeight;

    protected override void OnCreated()
    {
        renderer = Object.Get<Renderer>();
        if (renderer != null) renderer.Enabled = false;
    }

    /// <summary>A figure may come later than its root.</summary>
    protected override void OnUpdate()
    {
        if (rootObject.Alive() is not { } root || root.Transform.Children.Count == lastRootChildCount && pivotTransform is not { IsAlive: false }) return;
        lastRootChildCount = root.Transform.Children.Count;
        pivotTransform = root.FindChildByName(pivotName);
        originalHeight = Transform.Position.Y;
        if (renderer != null) renderer.Enabled = pivotTransform != null;
    }

    protected override void OnLateUpdate()
    {
        if (pivotTransform is { IsAlive: true } pivot) Transform.Position = pivot.Position with { Y = originalHeight };
    }
}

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
