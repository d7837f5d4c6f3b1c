using Engine;

namespace DALU2.Live.CameraShot;

/// <summary>Its clips are shots; where one follows another, the picture cuts.</summary>
public sealed class CameraShotTimelineTrack : Track
{
    /// <summary>Whose performers are filmed.</summary>
    [Authored] public TimelineBranch.TypeEnum TimelineBranchType = TimelineBranch.TypeEnum.MV;
    /// <summary>0 is the main camera; the stage has no others yet.</summary>
    [Authored] public int CameraIndex;

    protected override string ClipName => "Shot";

    protected override MixerBehaviour CreateMixer() => CameraIndex == 0 ? new CameraShotTimelineMixer() : new MixerBehaviour();
}

public sealed class CameraShotTimelineClip : ClipAsset
{
    [Authored] public CameraShot CameraShot = new();
    /// <summary>Metres; the camera keeps its own where none is given.</summary>
    [Authored] public float? CameraNearClipPlane, CameraFarClipPlane;

    /// <summary>The mixer does the work.</summary>
    protected override ClipBehaviour? CreateBehaviour() => null;
}

sealed class CameraShotTimelineMixer : MixerBehaviour
{
    TimelineClip? previous;

    protected override void OnFrame(in TimelineFrame frame)
    {
        if (!LiveApplication.Initialized) return;
        TimelineClip? current = null;
        foreach (var input in Inputs)
            if (input.Weight > 0) current = input.Clip;
        if (current?.Asset is not CameraShotTimelineClip shot) return;
        var camera = LiveApplication.Instance.MainCamera;
        shot.CameraShot.ApplyCameraShotAngle((float)((frame.Time - current.Start) / current.Duration), camera);
        (camera.Near, camera.Far) = (shot.CameraNearClipPlane ?? camera.Near, shot.CameraFarClipPlane ?? camera.Far);
        if (current == previous) return;
        previous = current;
        // Whoever changes his place with the cut must not have his hair thrown about.
        var branch = LiveTimelineManager.Instance.CurrentTimelineBranch!;
        branch.CharacterManager.RemoveRootPositionMovementOneFrame();
        branch.PropManager.RemoveRootPositionMovementOneFrame();
    }
}
