using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>Notes of those who make a show.</summary>
public sealed class LiveCommentTimelineTrack() : Track("Comment");

public sealed class LiveCommentTimelineClip : ClipAsset
{
    [Authored] public string Comment = "";

    protected override ClipBehaviour? CreateBehaviour() => null;
}

/// <summary>Gives a section's timeline its length.</summary>
public sealed class LiveEndMarkTimelineTrack() : Track("End Mark For Sub Timeline (Do Not Delete)");

public sealed class LiveEndMarkTimelineClip : ClipAsset
{
    protected override ClipBehaviour? CreateBehaviour() => null;
}

/// <summary>Says whether all stand on one floor.</summary>
public sealed class LiveGlobalStageObjectTimelineTrack() : Track("GlobalStageObject");

public sealed class LiveGlobalStageObjectTimelineClip : TellingClip
{
    [Authored] FloorHeightType _floorHeightType;

    protected override void Tell(in TimelineFrame frame)
    {
        if (LiveApplication.Initialized) LiveStageObjectManager.Instance.SetFloorHeightType(_floorHeightType);
    }
}

/// <summary>Leaves limbs and heads to the animation, whatever other tracks want.</summary>
public sealed class LiveCharacterIKDisableTimelineTrack() : Track("Disable Character IK");

public sealed class LiveCharacterIKDisableTimelineClip : TellingClip
{
    [Authored] public bool ForceDisable = true;

    protected override void Tell(in TimelineFrame frame) => LiveCharacterManager.Instance.IsReachOff |= ForceDisable;
}
