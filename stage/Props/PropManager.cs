using DALU2.Live.Character;
using Engine;

namespace DALU2.Live;

/// <summary>The props that motions move, in the order in which they were asked for.</summary>
public sealed class PropManager
{
    readonly List<PropView> views = [];

    public IReadOnlyList<PropView> Views => views;

    public void Clear()
    {
        foreach (var view in views) view.Object.Destroy();
        views.Clear();
    }

    /// <summary>Replaces all props.</summary>
    public void Create(IReadOnlyList<ILiveMotionPropModelData> props, IReadOnlyList<CharacterView> performers, Transform parent)
    {
        Clear();
        foreach (var prop in props)
        {
            if (prop.PropTemplate == null) continue;
            var owner = prop.CharacterIndex >= 0 && prop.CharacterIndex < performers.Count ? performers[prop.CharacterIndex] : null;
            views.Add(PropView.Create(prop, owner, parent));
        }
    }

    public void Place()
    {
        foreach (var view in views) view.Place();
    }
}
