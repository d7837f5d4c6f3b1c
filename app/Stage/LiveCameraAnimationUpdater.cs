namespace Vemlo;

/// <summary>Plays a camera motion from wherever the camera stands. The motion moves this component's own object.</summary>
[Runs(Late = LateOrder.CameraFollowers)]
public sealed class LiveCameraAnimationUpdater : Component
{
    const string Motion = "TrainingStart";

    [Authored] LiveSceneManager _liveSceneManager = null!;
    [Authored] Animator _animator = null!;

    bool isFollowing;
    Vector3 startPosition;
    Quaternion startRotation;

    public void Play()
    {
        (startPosition, startRotation) = (_liveSceneManager.CameraPosition, _liveSceneManager.CameraTransform.Rotation);
        isFollowing = true;
        _animator.Play(Motion);
    }

    /// <summary>The camera stays where it is.</summary>
    public void Reset()
    {
        isFollowing = false;
        _animator.Stop();
    }

    protected override void OnLateUpdate()
    {
        if (!isFollowing) return;
        _liveSceneManager.SetCameraSetting(startPosition + Transform.LocalPosition, Transform.LocalRotation * startRotation);
    }
}
