using Engine;

namespace DALU2.Live;

/// <summary>
/// Gives values to a performer of the present branch and to his props, whoever stands there: they are written in every frame, so that
/// somebody new gets them too.
/// </summary>
public sealed class CharacterRendererGroup : RendererGroup
{
    /// <summary>Below 0 nobody is meant.</summary>
    [Authored] public int CharacterIndex { get; set; }

    readonly List<(Renderer Renderer, int Slot)> slots = [];

    protected override void OnLateUpdate()
    {
        if (CharacterIndex < 0 || _propertyInfoMap.Count == 0) return;
        if (slots.Count == 0 || slots.Exists(static slot => !slot.Renderer.IsAlive)) FindCharacterRenderers();
        foreach (var (renderer, slot) in slots)
            foreach (var info in _propertyInfoMap.Values) info.WriteTo(renderer.SlotValues(slot));
    }

    void FindCharacterRenderers()
    {
        slots.Clear();
        if (!LiveApplication.Initialized || LiveTimelineManager.Instance.CurrentTimelineBranch is not { } branch) return;
        if (branch.CharacterManager.GetCharacterView(CharacterIndex) is not { } view) return;
        Add(view.CharacterRenderers);
        for (int i = 0; i < branch.PropManager.AllPropsCount; i++)
            if (branch.PropManager.GetPropViewFromAll(i) is { } prop && prop.Model.CharacterIndex == CharacterIndex)
                Add(prop.Object.FindAll<Renderer>(inactive: true));
    }

    void Add(IEnumerable<Renderer> renderers)
    {
        foreach (var renderer in renderers)
            for (int i = 0; renderer.IsAlive && i < renderer.Materials.Length; i++) slots.Add((renderer, i));
    }
}
