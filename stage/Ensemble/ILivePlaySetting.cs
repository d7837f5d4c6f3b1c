namespace DALU2;

/// <summary>Everything that is chosen before a show begins: the performers, what they hold, and the sections that may take over.</summary>
public interface ILivePlaySetting
{
    /// <summary>Colours, films and movements that differ from show to show are chosen by it.</summary>
    int LiveMultiEffectId { get; }

    /// <summary>For each performer the label of his tracks.</summary>
    IReadOnlyList<string> LiveTrackLabels { get; }

    IReadOnlyList<ILiveCharacterModelData> LiveCharacters { get; }

    /// <summary>None leaves that place empty.</summary>
    IReadOnlyList<ILiveMotionPropModelData?> LiveMotionProps { get; }

    /// <summary>Which performers take part in the sections.</summary>
    IReadOnlyList<int> LiveSppPositions { get; }

    IReadOnlyList<ILiveSppInfo> LiveSpps { get; }

    IReadOnlyList<ILiveTimelineBranchInfo> LiveTimelineBranches { get; }
}

/// <summary>A section that takes over only after it was switched on.</summary>
public interface ILiveSppInfo
{
    long Id { get; }

    string Title { get; }

    /// <summary>In frames of the show.</summary>
    int SppBeganAt { get; }

    int SppEndedAt { get; }

    Template? Template { get; }

    /// <summary>What it shares with others of its kind.</summary>
    Template? CommonTemplate { get; }

    IReadOnlyList<ILiveMotionPropModelData?> MotionProps { get; }
}

/// <summary>A section that takes over by itself when its time comes.</summary>
public interface ILiveTimelineBranchInfo
{
    long Id { get; }

    string Title { get; }

    /// <summary>In frames of the show.</summary>
    int StartFrame { get; }

    int EndFrame { get; }

    Template? Template { get; }
}
