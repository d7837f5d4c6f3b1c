using System.Diagnostics.CodeAnalysis;

namespace Tavit.Legacy;

/// <summary>Leads a camera along the way that belongs to an animation, or as two objects of the figure show it: one for its place, one to look at.</summary>
[Runs(Late = LateOrder.CameraManager)]
public sealed class CharaCameraAnimator : Component
{
    [Authored] public bool enableAnimation;
    [Authored] public float positionScale = 1;
    [Authored] public Camera? targetCamera;
    [Authored] public bool useChildCamera;
    [Authored] public string childCameraName = "camera1", childCameraTargetName = "camera1_aim";

    readonly TavitAnimationTrack<CharaCameraAnimation> animationTrack = new();
    Transform? childCameraObject, childCameraTarget;

    public bool IsCurrentAnimationValid => animationTrack.animation is { IsValid: true };

    public float GetCurrentAnimationFrameRate() => animationTrack.animation?.frameRate ?? 60;

    public bool PlaySynchedAnimation(CharaCameraAnimation? animation, IAnimationSyncSource? syncSource)
    {
        if (animation == null) return false;
        animationTrack.Play(animation, syncSource);
        return true;
    }

    /// <summary>The camera stays where it is.</summary>
    public void StopAnimation() => animationTrack.Stop();

    protected override void OnLateUpdate()
    {
        if (!enableAnimation || !IsCurrentAnimationValid || AcquireCamera() is not { } camera) return;
        animationTrack.Update(Time.Delta);
        var (animation, time) = (animationTrack.animation!, animationTrack.currentTime);
        camera.FieldOfView = animation.GetFieldOfViewAtTime(time);
        if (useChildCamera && FindChildCamera())
            camera.Transform.SetPlace(childCameraObject.Position, Turn.Look(childCameraTarget.Position - childCameraObject.Position, childCameraObject.Up));
        else
            camera.Transform.SetPlace(animation.GetPositionAtTime(time) * positionScale,
                animation.GetRotationAtTime(time) * Turn.FromAngles(0, 0, -animation.GetRollAtTime(time)));
    }

    /// <summary>Without one of the two, the way counts again.</summary>
    [MemberNotNullWhen(true, nameof(childCameraObject), nameof(childCameraTarget))]
    bool FindChildCamera()
    {
        childCameraObject = childCameraObject.Alive() ?? Object.FindChildByName(childCameraName);
        childCameraTarget = childCameraTarget.Alive() ?? Object.FindChildByName(childCameraTargetName);
        return useChildCamera = childCameraObject != null && childCameraTarget != null;
    }

    Camera? AcquireCamera() => targetCamera = targetCamera.Alive() ?? Camera.All.FirstOrDefault(static camera => camera.IsOnScreen);
}
