namespace Tavit;

/// <summary>Gives figures numbers for the stencil, the farthest one the lowest, whenever their order before the camera changes.</summary>
public sealed class CharacterStencilSorterBehaviour : Component
{
    static readonly PropertyId StencilProperty = "_StencilValue";

    /// <param name="Groups">His material slots, those of one number together.</param>
    sealed record Entry(Transform Hips, List<RendererWithMaterialIndex>[] Groups)
    {
        public float Depth;
    }

    readonly List<Entry> entries = [];
    readonly List<Entry> order = [];
    Camera? camera;

    protected override void OnEnabled()
    {
        camera = Object.Get<Camera>();
        Camera.Culling += OnCulling;
    }

    protected override void OnDisabled() => Camera.Culling -= OnCulling;

    /// <summary>Call it when performers have come or gone.</summary>
    public void FindAllStencilCharacters()
    {
        ClearEntries();
        foreach (var animator in Scene.All.SelectMany(scene => scene.FindAll<Animator>()))
        {
            if (animator.Object.FindChildByName("Hips") is not { } hips) continue;
            var slots = RendererWithMaterialIndex.FindWhere(
                animator.Object.FindAll<Renderer>(inactive: true), material => material.Shader.Declares(StencilProperty));
            var groups = slots.GroupBy(slot => slot.renderer!.Materials[slot.materialIndex]!.GetInt(StencilProperty)).OrderBy(group => group.Key);
            if (slots.Count > 0) entries.Add(new(hips, [.. groups.Select(group => group.ToList())]));
        }
    }

    public void ClearEntries()
    {
        entries.Clear();
        order.Clear();
    }

    void OnCulling(Camera culling)
    {
        if (culling != camera || entries.Count == 0) return;
        if (entries.Exists(static entry => !entry.Hips.IsAlive))
        {
            ClearEntries();
            return;
        }
        bool hasChanged = order.Count != entries.Count;
        if (hasChanged) order.AddRange(entries);
        foreach (var entry in order) entry.Depth = Transform.ToLocalPoint(entry.Hips.Position).Z;
        hasChanged |= PerformerOrder.SortFartherFirst(order, static entry => entry.Depth);
        if (!hasChanged) return;
        int value = 1;
        foreach (var entry in order)
            foreach (var group in entry.Groups)
            {
                foreach (var slot in group) slot.Values?.Set(StencilProperty, value);
                value++;
            }
    }
}
