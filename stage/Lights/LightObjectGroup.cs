namespace DALU2.Live.LightObject;

/// <summary>Gets lamps one by one, to change them.</summary>
public interface ILightObjectApplicable
{
    /// <param name="flip">The lamp is a mirror image: what leans to the left leans to the right here.</param>
    void ApplyLightObject(LightObjectView view, int index, int count, bool flip);
}

/// <summary>What a timeline of lamps is bound to.</summary>
public class LightObjectAnimationTarget : TimelineTarget
{
    public virtual void Apply(ILightObjectApplicable applier) { }
}

/// <summary>Lamps in a row. Empty places count, but nothing is called for them.</summary>
public sealed class LightObjectGroup : LightObjectAnimationTarget
{
    /// <summary>The row lists pairs: left, right, left, right. Both of a pair have one number, and the second is a mirror image.</summary>
    [Authored] bool _symmetric;
    [Authored] List<LightObjectView?> _lightObjectViews = [];

    public int LightObjectViewCount => _lightObjectViews.Count;

    public LightObjectView? GetLightObjectView(int index) => _lightObjectViews[index];

    public override void Rest()
    {
        foreach (var lamp in _lightObjectViews) lamp?.Rest();
    }

    public override void Apply(ILightObjectApplicable applier) => ApplyWithParentFlip(applier, flip: false);

    public void ApplyWithParentFlip(ILightObjectApplicable applier, bool flip)
    {
        int count = _lightObjectViews.Count;
        for (int i = 0; i < count; i++)
        {
            if (_lightObjectViews[i] is not { } lamp) continue;
            if (_symmetric) applier.ApplyLightObject(lamp, i / 2, count / 2, flip ^ i % 2 != 0);
            else applier.ApplyLightObject(lamp, i, count, flip);
        }
    }

    /// <summary>All of them have the same number.</summary>
    public void ApplyWithIndex(ILightObjectApplicable applier, int index, int count, bool flip)
    {
        for (int i = 0; i < _lightObjectViews.Count; i++)
            if (_lightObjectViews[i] is { } lamp) applier.ApplyLightObject(lamp, index, count, flip);
    }
}

/// <summary>Several rows, which may be pairs as well.</summary>
public sealed class LightObjectGroups : LightObjectAnimationTarget
{
    /// <summary>Lamps are counted by their row, not by their place in it.</summary>
    [Authored] bool _applyGroupIndex = true;
    [Authored] bool _symmetric;
    [Authored] List<LightObjectGroup?> _lightObjectGroups = [];

    public IReadOnlyList<LightObjectGroup?> Groups => _lightObjectGroups;

    public override void Rest()
    {
        foreach (var group in _lightObjectGroups) group?.Rest();
    }

    public override void Apply(ILightObjectApplicable applier)
    {
        int count = _lightObjectGroups.Count;
        for (int i = 0; i < count; i++)
        {
            if (_lightObjectGroups[i] is not { } group) continue;
            bool flip = _symmetric && i % 2 != 0;
            if (!_applyGroupIndex) group.ApplyWithParentFlip(applier, flip);
            else if (_symmetric) group.ApplyWithIndex(applier, i / 2, count / 2, flip);
            else group.ApplyWithIndex(applier, i, count, flip: false);
        }
    }
}
