namespace DALU2.Live.CameraShot;

/// <summary>Its clips are shots; where one follows another, the picture cuts.</summary>
public sealed class CameraShotTimelineTrack() : Track("Shot")
{
    /// <summary>Whose performers are filmed.</summary>
    [Authored] public TimelineBranch.TypeEnum TimelineBranchType = TimelineBranch.TypeEnum.MV;
    /// <summary>0 is the main camera.</summary>
    [Authored] public int CameraIndex;

    protected override MixerBehaviour CreateMixer() => new CameraShotTimelineMixer(CameraIndex);
}

public sealed class CameraShotTimelineClip : ClipAsset
{
    [Authored] public CameraShot CameraShot = new();
    /// <summary>Metres; the camera keeps its own where none is given.</summary>
    [Authored] public float? CameraNearClipPlane, CameraFarClipPlane;

    /// <summary>The mixer does the work.</summary>
    protected override ClipBehaviour? CreateBehaviour() => null;

    internal void Apply(float clipRate, int cameraIndex)
    {
        var state = LiveCameraManager.Instance.GetCameraShotState(cameraIndex);
        // Pictures of other cameras keep their shape in every window.
        CameraShot.ApplyCameraShotAngle(clipRate, state, followsWindow: cameraIndex == 0);
        (state.OverrideCameraNearClipPlane, state.OverrideCameraFarClipPlane) = (CameraNearClipPlane != null, CameraFarClipPlane != null);
        (state.CameraNearClipPlane, state.CameraFarClipPlane) = (CameraNearClipPlane ?? 0, CameraFarClipPlane ?? 0);
    }
}

sealed class CameraShotTimelineMixer(int cameraIndex) : MixerBehaviour
{
    TimelineClip? previous;

    protected override void OnFrame(in TimelineFrame frame)
    {
        if (!LiveApplication.Initialized) return;
        TimelineClip? current = null;
        foreach (var input in Inputs)
            if (input.Weight > 0) current = input.Clip;
        if (current?.Asset is not CameraShotTimelineClip shot) return;
        shot.Apply((float)((frame.Time - current.Start) / current.Duration), cameraIndex);
        if (current == previous || cameraIndex != 0) return;
        previous = current;
        // A performer who changes his place with the cut must not have his hair thrown about.
        var branch = LiveTimelineManager.Instance.CurrentTimelineBranch!;
        branch.CharacterManager.RemoveRootPositionMovementOneFrame();
        branch.PropManager.RemoveRootPositionMovementOneFrame();
    }
}
