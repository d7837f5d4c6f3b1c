namespace DALU2.Live;

/// <summary>
/// Gives values to what belongs to the present branch: they are written in every frame, so that new performers and props get them too.
/// </summary>
public abstract class BranchRendererGroup : RendererGroup
{
    readonly List<(Renderer Renderer, int Slot)> slots = [];
    (TimelineBranch? Branch, int Character) known;

    /// <summary>The performer whose renderers are meant; the same ones are only looked for once.</summary>
    protected virtual int Character => 0;

    /// <summary><see cref="Add"/>s all renderers that are meant.</summary>
    protected abstract void FindRenderers(TimelineBranch branch);

    protected virtual bool IsTargetMaterial(Renderer renderer, int slot) => true;

    protected void Add(IReadOnlyList<Renderer> renderers)
    {
        for (int i = 0; i < renderers.Count; i++)
            for (int slot = 0; renderers[i].IsAlive && slot < renderers[i].Materials.Length; slot++)
                if (IsTargetMaterial(renderers[i], slot)) slots.Add((renderers[i], slot));
    }

    protected override void OnLateUpdate()
    {
        if (_propertyInfoMap.Count == 0 || !LiveApplication.Initialized) return;
        var branch = LiveTimelineManager.Instance.CurrentTimelineBranch!;
        if (known != (branch, Character) || slots.Count == 0 || slots.Exists(static slot => !slot.Renderer.IsAlive))
        {
            TakeBack();
            known = (branch, Character);
            FindRenderers(branch);
        }
        foreach (var (renderer, slot) in slots)
            foreach (var info in _propertyInfoMap.Values) info.WriteTo(renderer.SlotValues(slot));
    }

    public override void Clear()
    {
        TakeBack();
        base.Clear();
    }

    /// <summary>Whoever isn't meant any more looks as he did before.</summary>
    void TakeBack()
    {
        foreach (var (renderer, slot) in slots)
            if (renderer.IsAlive)
                foreach (var id in _propertyInfoMap.Keys) renderer.SlotValues(slot).Remove(id);
        slots.Clear();
    }
}

/// <summary>A performer and his props.</summary>
public sealed class CharacterRendererGroup : BranchRendererGroup
{
    /// <summary>Below 0 no performer is meant.</summary>
    [Authored] public int CharacterIndex { get; set; }

    protected override int Character => CharacterIndex;

    protected override void FindRenderers(TimelineBranch branch)
    {
        if (branch.CharacterManager.GetCharacterView(CharacterIndex) is not { } view) return;
        Add(view.CharacterRenderers);
        for (int i = 0; i < branch.PropManager.GetPropsCount(CharacterIndex); i++)
            if (branch.PropManager.GetPropView(CharacterIndex, i) is { } prop) Add(prop.Renderers);
    }
}

/// <summary>One prop, or some of its materials.</summary>
public sealed class PropRendererGroup : BranchRendererGroup
{
    public sealed class TargetMaterialFilter
    {
        [Authored] public string RendererName = "";
        [Authored] public int MaterialIndex;
    }

    /// <summary>The prop belongs to a section of the song, otherwise to the whole show.</summary>
    [Authored] bool _isSPP;
    /// <summary>The performer's place in the branch, and the prop's among his.</summary>
    [Authored] int _characterIndex, _propIndex;
    [Authored] bool _filterTargetMaterials;
    [Authored] List<TargetMaterialFilter> _targetMaterialFilters = [];

    protected override void FindRenderers(TimelineBranch branch)
    {
        if (_isSPP != (branch.Type == TimelineBranch.TypeEnum.SPP)) return;
        if (branch.PropManager.GetPropView(_characterIndex, _propIndex) is { } prop) Add(prop.Renderers);
    }

    protected override bool IsTargetMaterial(Renderer renderer, int slot) => !_filterTargetMaterials
        || _targetMaterialFilters.Exists(filter => filter.RendererName == renderer.Object.Name && filter.MaterialIndex == slot);
}
