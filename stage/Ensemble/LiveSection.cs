namespace DALU2;

/// <summary>A performer as the stage gets him, with his costume loaded.</summary>
public sealed record LiveCharacterModel(int Id, int CharacterId, LiveCostumeSet? CostumeSet) : ILiveCharacterModelData;

public sealed record LiveMotionPropModel(int CharacterIndex, Template? PropTemplate, string ParentBoneName) : ILiveMotionPropModelData;

/// <summary>A part of a show with a timeline of its own, whether it takes over by itself or has to be switched on.</summary>
public sealed record LiveSection(long Id, string Title, int StartFrame, int EndFrame, Template? Template) : ILiveSppInfo, ILiveTimelineBranchInfo
{
    public Template? CommonTemplate { get; init; }

    public IReadOnlyList<ILiveMotionPropModelData?> MotionProps { get; init; } = [];

    int ILiveSppInfo.SppBeganAt => StartFrame;

    int ILiveSppInfo.SppEndedAt => EndFrame;
}
