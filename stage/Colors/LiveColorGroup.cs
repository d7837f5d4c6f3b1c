/*
 * Hands groups of colour views to an applier, which does the changing. A single group or a row of
 * them calls ApplyColorGroup for each group present, with its place and the number of places, so
 * the applier can tell them apart.
 */
namespace DALU2.Live;

/// <summary>Gets colour groups one by one, to change them.</summary>
public interface ILiveColorGroupApplicable
{
    void ApplyColorGroup(LiveColorGroup group, int index, int count);
}

/// <summary>What a timeline of colours is bound to.</summary>
public class LiveColorGroupAnimationTarget : TimelineTarget
{
    public virtual void Apply(ILiveColorGroupApplicable applier) { }
}

public sealed class LiveColorGroup : LiveColorGroupAnimationTarget
{
    [Authored] List<LiveColorView> _colorViews = [];

    public IReadOnlyList<LiveColorView> ColorViews => _colorViews;

    public void AddColorView(LiveColorView view)
    {
        // Adding a view that is already listed changes nothing.
        if (!_colorViews.Contains(view)) _colorViews.Add(view);
    }

    public override void Rest()
    {
        foreach (var view in _colorViews) view.Rest();
    }

    /// <summary>
    /// By itself a group is the first of one.
    /// </summary>
    public override void Apply(ILiveColorGroupApplicable applier) => ApplyWithIndex(applier, 0, 1);

    public void ApplyWithIndex(ILiveColorGroupApplicable applier, int index, int count) => applier.ApplyColorGroup(this, index, count);
}

/// <summary>Several groups; empty places count, but nothing is called for them.</summary>
public sealed class LiveColorGroups : LiveColorGroupAnimationTarget
{
    [Authored] public List<LiveColorGroup?> ColorGroups { get; set; } = [];

    public override void Rest()
    {
        foreach (var group in ColorGroups) group?.Rest();
    }

    public override void Apply(ILiveColorGroupApplicable applier)
    {
        // With an empty second place of three, the calls get 0 and 2 of 3.
        for (int i = 0; i < ColorGroups.Count; i++) ColorGroups[i]?.ApplyWithIndex(applier, i, ColorGroups.Count);
    }
}
