/*
 * Switches its own object on or off whenever Apply is called, by holding the given quality against
 * the authored one.
 */
namespace DALU2.Live;

/// <summary>Keeps an object for some qualities of the picture only.</summary>
public sealed class ObjectQualityFilter : Component
{
    public enum FilterType { Equal = 0, EqualOrGreater = 1 }

    [Authored] QualityType _qualityType = QualityType.Normal;
    [Authored] FilterType _filterType;

    /// <summary>
    /// EqualOrGreater compares the numbers behind QualityType, so their order matters.
    /// </summary>
    public void Apply(QualityType quality) => Object.Active = _filterType switch
    {
        FilterType.Equal => quality == _qualityType,
        FilterType.EqualOrGreater => quality >= _qualityType,
        _ => throw new ArgumentOutOfRangeException(nameof(quality), _filterType, "There is no such filter."),
    };
}
