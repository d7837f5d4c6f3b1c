namespace DALU2.Live.ColorV2;

/// <summary>Colour objects in a row. Empty places count, but nothing is called for them.</summary>
public sealed class ColorObjectGroup : ColorObjectTarget
{
    [Authored] List<ColorObject?> _colorObjects = [];

    public IReadOnlyList<ColorObject?> ColorObjects => _colorObjects;

    /// <exception cref="NotSupportedException">Always: a group has no colour of its own.</exception>
    public override Color GetGammaColor() => throw new NotSupportedException("A group has no colour of its own.");

    public override void Rest()
    {
        foreach (var member in _colorObjects) member?.Rest();
    }

    public override void Apply(IColorObjectApplier applier)
    {
        foreach (var member in _colorObjects)
            if (member != null) applier.Apply(member);
    }

    public override void ApplyWithIndex(IColorObjectApplier applier)
    {
        for (int i = 0; i < _colorObjects.Count; i++)
            if (_colorObjects[i] is { } member) applier.ApplyWithIndex(member, i, _colorObjects.Count);
    }
}

/// <summary>Several rows. Members are counted by their row, or by their place in it.</summary>
public sealed class ColorObjectGroups : ColorObjectTarget
{
    public enum DistributionType { GroupIndex = 0, ColorObjectIndex = 1 }

    [Authored] List<ColorObjectGroup?> _colorObjectGroups = [];
    [Authored] DistributionType _distributionType;

    public IReadOnlyList<ColorObjectGroup?> Groups => _colorObjectGroups;

    /// <exception cref="NotSupportedException">Always: a group has no colour of its own.</exception>
    public override Color GetGammaColor() => throw new NotSupportedException("A group has no colour of its own.");

    public override void Rest()
    {
        foreach (var group in _colorObjectGroups) group?.Rest();
    }

    public override void Apply(IColorObjectApplier applier)
    {
        foreach (var group in _colorObjectGroups) group?.Apply(applier);
    }

    public override void ApplyWithIndex(IColorObjectApplier applier)
    {
        for (int i = 0; i < _colorObjectGroups.Count; i++)
        {
            if (_colorObjectGroups[i] is not { } group) continue;
            if (_distributionType == DistributionType.ColorObjectIndex) group.ApplyWithIndex(applier);
            else
                foreach (var member in group.ColorObjects)
                    if (member != null) applier.ApplyWithIndex(member, i, _colorObjectGroups.Count);
        }
    }
}
