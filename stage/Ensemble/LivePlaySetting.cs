/*
 * Carries the loaded choice from LiveResourceHandler.LoadResources to LiveSceneManager.Initialize;
 * its properties are set only at creation, and lists left out are empty rather than null, so
 * readers can loop without checking.
 */
namespace DALU2;

/// <summary>The choice for a show, wherever it was made.</summary>
public sealed record LivePlaySetting : ILivePlaySetting
{
    public int LiveMultiEffectId { get; init; }
    public IReadOnlyList<string> LiveTrackLabels { get; init; } = [];
    public IReadOnlyList<ILiveCharacterModelData> LiveCharacters { get; init; } = [];
    public IReadOnlyList<ILiveMotionPropModelData?> LiveMotionProps { get; init; } = [];
    public IReadOnlyList<int> LiveSppPositions { get; init; } = [];
    public IReadOnlyList<ILiveSppInfo> LiveSpps { get; init; } = [];
    public IReadOnlyList<ILiveTimelineBranchInfo> LiveTimelineBranches { get; init; } = [];
}
